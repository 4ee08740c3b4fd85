import { markFollowed } from '@/account/follow'
import type { GameOverRes, SeatList, TakenSeat, UserOutcome } from '@/records'
import type { Camp, OwnSide, ResultKind } from './resultKind'

export type OwnOutcome = 'success' | 'fail' | ''

/** What the game brought the player himself; nothing while the record doesn't tell. */
export const ownOutcome = (
  { winner, isSelfEvil }: Pick<ResultKind, 'winner' | 'isSelfEvil'>,
  result: OwnSide,
): OwnOutcome => {
  const won = winner(result.gameResult)
  const evil = isSelfEvil(result)
  if (!won || (evil ?? '') === '') return ''
  return (won === 'good' && evil === 0) || (won === 'evil' && evil === 1) ? 'success' : 'fail'
}

/** Share of the way from the last level to the next one, 0 to 1. */
export const levelProgress = ({
  experience,
  experienceFromLast: from,
  experienceToNext: to,
}: Partial<UserOutcome> = {}) => {
  if (experience === undefined || typeof from !== 'number' || typeof to !== 'number') return 0
  return to > from ? Math.min(1, Math.max(0, (experience - from) / (to - from))) : 0
}

/** Was the player the best of his own camp? */
export const isOwnMvp = ({ bolSelfEvil, niceMvpSeqId, badMvpSeqId, user }: GameOverRes) => {
  const seat = user?.userGame?.seqId
  if (seat === undefined || seat < 0 || bolSelfEvil === undefined) return false
  return (bolSelfEvil ? badMvpSeqId : niceMvpSeqId) === seat
}

export interface CampResult {
  readonly camp: Camp
  /** Nothing when the record names no winner. */
  readonly heading: string
  readonly hasWon: boolean
  readonly players: readonly TakenSeat[]
  readonly mvpSeat?: number
}

type Camps = Pick<
  GameOverRes,
  'gameResult' | 'niceUser' | 'badUser' | 'niceMvpSeqId' | 'badMvpSeqId'
>

/** Both camps in the order of the result table. */
export const campResults = (
  { winner }: Pick<ResultKind, 'winner'>,
  result: Camps,
): readonly [evil: CampResult, good: CampResult] => {
  const won = winner(result.gameResult)
  const camp = (
    name: Camp,
    title: string,
    list: GameOverRes['badUser'],
    mvpSeat?: number,
  ): CampResult => ({
    camp: name,
    heading: won && won !== 'nobody' ? `${title} ${won === name ? '胜利' : '失败'}` : '',
    hasWon: won === name,
    players: Array.isArray(list?.user) ? (list.user as TakenSeat[]) : [],
    mvpSeat,
  })
  return [
    camp('evil', '坏人阵营', result.badUser, result.badMvpSeqId),
    camp('good', '好人阵营', result.niceUser, result.niceMvpSeqId),
  ]
}

/** The record after the player followed somebody in it. */
export const withFollowed = <Result extends Pick<GameOverRes, 'niceUser' | 'badUser' | 'allUser'>>(
  result: Result,
  tolvaneId: number,
): Result => {
  const follow = (list?: SeatList) => list && { ...list, user: markFollowed(list.user, tolvaneId) }
  const { badUser, niceUser, allUser } = result
  return {
    ...result,
    badUser: follow(badUser),
    niceUser: follow(niceUser),
    allUser: follow(allUser),
  }
}
