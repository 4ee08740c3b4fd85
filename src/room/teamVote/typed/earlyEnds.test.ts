/*
 * Checks that a player counts only when a flag goes from 0 to set between two statuses.
 */
import { expect, it } from 'vitest'
import type { SeatList, UserGame } from '@/records'
import { countEarlyEnds } from './earlyEnds'

const seats = (...players: (Partial<UserGame> | undefined)[]) =>
  ({
    user: players.map((player, seqId) => ({ userGame: player && { seqId, ...player } })),
  }) as unknown as SeatList

it('counts each player who has ended the speech early once', () => {
  const open = { overSpeech: 0, badOverSpeech: 0 } as const
  const before = seats(open, open, { ...open, overSpeech: 1 }, undefined, open)
  const now = seats(
    { ...open, overSpeech: 1 },
    { ...open, badOverSpeech: 1 },
    { ...open, overSpeech: 1 },
    { ...open, overSpeech: 1 },
    {},
  )
  // Seats 0 and 1 count. Seat 2 had already ended, seat 3 had no player before, and seat 4 has no
  // flags now.
  expect(countEarlyEnds(before, now)).toBe(2)
  expect(countEarlyEnds(now, now)).toBe(0)
  expect(countEarlyEnds(now, before)).toBe(0)
})
