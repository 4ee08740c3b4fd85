import { markFollowed } from '@/account/follow'
import type { GameOverRes, SeatList, TakenSeat, UserOutcome } from '@/records'
import type { Camp, OwnSide, ResultKind } from './resultKind'

export type OwnOutcome = 'success' | 'fail' | ''

/** Returns "success" or "fail" for the player's camp; "" if the winner or the camp is unknown. */
export const ownOutcome = (
  { winner, isSelfEvil }: Pick<ResultKind, 'winner' | 'isSelfEvil'>,
  result: OwnSide,
): OwnOutcome => {
  const won = winner(result.gameResult)
  const evil = isSelfEvil(result)
  if (!won || (evil ?? '') === '') return ''
  return (won === 'good' && evil === 0) || (won === 'evil' && evil === 1) ? 'success' : 'fail'
}

/** Returns the player's progress from the last level to the next one, from 0 to 1. */
export const levelProgress = ({
  experience,
  experienceFromLast: from,
  experienceToNext: to,
}: Partial<UserOutcome> = {}) => {
  if (experience === undefined || typeof from !== 'number' || typeof to !== 'number') return 0
  return to > from ? Math.min(1, Math.max(0, (experience - from) / (to - from))) : 0
}

/** Whether the player was the best one of the player's camp. */
export const isOwnMvp = ({ bolSelfEvil, niceMvpSeqId, badMvpSeqId, user }: GameOverRes) => {
  const seat = user?.userGame?.seqId
  if (seat === undefined || seat < 0 || bolSelfEvil === undefined) return false
  return (bolSelfEvil ? badMvpSeqId : niceMvpSeqId) === seat
}

export interface CampResult {
  readonly camp: Camp
  /** Empty if the game has no winner, or if the winner is unknown. */
  readonly heading: string
  readonly hasWon: boolean
  readonly players: readonly TakenSeat[]
  readonly mvpSeat?: number
}

type Camps = Pick<
  GameOverRes,
  'gameResult' | 'niceUser' | 'badUser' | 'niceMvpSeqId' | 'badMvpSeqId'
>

/** Returns the results of both camps, in the order of the result table. */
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

/** Returns the result of a game, with a player marked as followed. */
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
