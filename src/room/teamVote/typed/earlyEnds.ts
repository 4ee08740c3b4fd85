import type { SeatList, UserGame } from '@/records'

const declarations = ['overSpeech', 'badOverSpeech'] as const

/** Returns the number of players who have ended their speech early since the last status. */
export const countEarlyEnds = (before: SeatList, now: SeatList) => {
  const playerOf = (seats: SeatList, seqId: number): UserGame | undefined =>
    seats.user.find(({ userGame }) => userGame?.seqId === seqId)?.userGame
  return now.user.filter(({ userGame }) => {
    const last = userGame && playerOf(before, userGame.seqId)
    return last && declarations.some((name) => last[name] === 0 && userGame[name])
  }).length
}
