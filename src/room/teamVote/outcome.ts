import { isSet, type GameOverRes, type TakenSeat, type UserOutcome } from '@/records'

export type OwnOutcome = 'success' | 'fail' | ''

/** What the game brought the player himself; nothing while the record doesn't tell. */
export const ownOutcome = ({ gameResult, bolSelfEvil }: GameOverRes): OwnOutcome => {
  if ((gameResult ?? '') === '' || (bolSelfEvil ?? '') === '') return ''
  return (gameResult === 1 && bolSelfEvil === 0) || (gameResult === 0 && bolSelfEvil === 1)
    ? 'success'
    : 'fail'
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
  return Number(isSet(bolSelfEvil) ? badMvpSeqId : niceMvpSeqId) === seat
}

export interface CampResult {
  readonly camp: 'evil' | 'good'
  /** Nothing when the record names no winner. */
  readonly heading: string
  readonly hasWon: boolean
  readonly players: readonly TakenSeat[]
  readonly mvpSeat?: number
}

/** Both camps in the order of the result table. */
export const campResults = (result: GameOverRes): readonly [evil: CampResult, good: CampResult] => {
  const camp = (
    name: CampResult['camp'],
    title: string,
    wins: number,
    list: GameOverRes['badUser'],
    mvpSeat?: number,
  ): CampResult => {
    const hasWon = result.gameResult === wins
    const isKnown = result.gameResult === 0 || result.gameResult === 1
    return {
      camp: name,
      heading: isKnown ? `${title} ${hasWon ? '胜利' : '失败'}` : '',
      hasWon,
      players: Array.isArray(list?.user) ? (list.user as TakenSeat[]) : [],
      mvpSeat,
    }
  }
  return [
    camp('evil', '坏人阵营', 0, result.badUser, result.badMvpSeqId),
    camp('good', '好人阵营', 1, result.niceUser, result.niceMvpSeqId),
  ]
}

/** The record after the player followed somebody in it. */
export const withFollowed = (result: GameOverRes, tolvaneId: number): GameOverRes => {
  const follow = (list: GameOverRes['badUser']) =>
    list && {
      ...list,
      user: list.user.map((seat) =>
        seat.userBase.tolvaneId === tolvaneId && seat.userFollow
          ? ({ ...seat, userFollow: { ...seat.userFollow, hasFollow: 1 } } as TakenSeat)
          : seat,
      ),
    }
  return { ...result, badUser: follow(result.badUser), niceUser: follow(result.niceUser) }
}
