/*
 * Checks who may choose which seat in a phase, what a choice changes in the store, and when a seat
 * glows. Each test sets phase, own seat and variant in a new store, then asks for the rule that
 * applies to the player. The rules read the store at the moment of the call, so the setters must
 * run before the rule is asked.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { $API } from '@/api'
import { type SeatList, type TakenSeat, TeamVotePhase as Phase } from '@/records'
import { useGame } from '@/store'
import { ownPickRule, seatGlow, withTargetMark } from './seatRules'
import { typed } from './typed/variant'
import { flagship, setVariant } from './variant'

/**
 * `own` is spread last, so a test can replace any default of `userGame`. Player ids are seat
 * numbers plus 100, so an assertion shows which of the two was stored.
 */
const seat = (seqId: number, own: object = {}) =>
  ({
    isSelf: 0,
    isEmpty: 0,
    isHost: 0,
    userBase: { tolvaneId: 100 + seqId },
    userGame: { seqId, showRole: 0, selfRole: 0, ...own },
  }) as TakenSeat

// The variant isn't reset by a new store: without this, the typed variant of the last test could
// reach others.
beforeEach(() => {
  setActivePinia(createPinia())
  setVariant(flagship)
})

it('a captain adds players to the team up to its size, and removes them again', () => {
  const game = useGame()
  game.setGameStatus(Phase.captainConfirms)
  expect(ownPickRule()).toBeUndefined()
  game.setIsCaptain(1)
  game.setChooseTeamerLimit(2)
  const rule = ownPickRule()!
  // With a limit of 2, seats 3 and 1 fill the team, and the tap on 2 changes nothing.
  for (const seqId of [3, 1, 2]) rule.pick(seat(seqId))
  expect(game.chooseTeamer.map(({ index }) => index)).toEqual([3, 1])
  // Tapping a member removes it even when the team is full. `isChangeTeam` becomes true because
  // the rule of `captainConfirms` treats the team as already proposed.
  rule.pick(seat(3))
  expect([game.chooseTeamerId, game.isChangeTeam]).toEqual([[101], true])
})

it("the goddess can't be used on the player who holds it or has held it", () => {
  const game = useGame()
  game.setGameSelf(seat(4, { isGoddess: 1 }))
  game.setStatusData({ historyGoddessSeqList: [0, 4] })
  game.setGameStatus(Phase.goddessPick)
  const { offers } = ownPickRule()!
  // Seat 0 is refused as an earlier holder, seat 4 as the player's own seat; only 1 remains.
  expect([0, 1, 4].filter((seqId) => offers(seat(seqId)))).toEqual([1])
})

describe('an assassination target', () => {
  beforeEach(() => {
    useGame().setGameStatus(Phase.assassinationPick)
    useGame().setGameSelf(seat(4, { selfRole: 5 }))
  })

  it("is chosen by evil players among all players whom they don't know as evil", () => {
    const { offers } = ownPickRule()!
    expect([offers(seat(1)), offers(seat(2, { showRole: 4 }))]).toEqual([true, false])
    useGame().setGameSelf(seat(4, { selfRole: 8 }))
    expect(ownPickRule()).toBeUndefined()
  })

  it('is sent only when it changes', () => {
    // The promise never settles, so no mark is drawn and the test sees the requests alone. The
    // second tap on 1 stops at the comparison with the stored target.
    const send = vi.spyOn($API.game, 'preAttack').mockReturnValue(new Promise(() => {}))
    const { pick } = ownPickRule()!
    for (const seqId of [1, 1, 2]) pick(seat(seqId))
    expect(send.mock.calls.map(([{ seqId }]) => seqId)).toEqual([1, 2])
  })

  it('moves without changing the targets of other players', () => {
    const mark = (launchAttackSeqId: number) => ({ launchAttackSeqId }) as never
    const seats: SeatList = {
      userNum: 2,
      user: [seat(0, { attackData: [mark(4), mark(5)] }), seat(1)],
    }
    const attacks = ({ user }: SeatList) =>
      user.map(({ userGame }) => userGame?.attackData?.map((one) => one.launchAttackSeqId) ?? [])
    expect(attacks(withTargetMark(seats, { seqId: 4, selfRole: 5 }, 1))).toEqual([[5], [4]])
    // A target without a seat returns the same object, so the old mark isn't lost.
    expect(withTargetMark(seats, { seqId: 4, selfRole: 5 }, 9)).toBe(seats)
  })
})

it("only the speaker sees the glow around the speaker's seat", () => {
  const game = useGame()
  game.setStart(true)
  game.setGameStatus(Phase.speeches)
  game.setVideoSeqId(0)
  const glow = (index: number, isBanned: boolean) =>
    !!seatGlow(seat(index), { index, isBanned, volume: 0 })
  expect([glow(0, false), glow(0, true), glow(1, false)]).toEqual([true, false, false])
})

it('in a typed room, all players see whose turn it is; spectators only in the last discussion', () => {
  const game = useGame()
  setVariant(typed)
  game.setStart(true)
  game.setVideoSeqId(0)
  const lights = ([Phase.speeches, Phase.evilDiscussion] as const).flatMap((phase) =>
    [false, true].map((isSpectator) => {
      game.setGameStatus(phase)
      game.setBolSpectator(isSpectator)
      return !!seatGlow(seat(0), { index: 0, isBanned: true, volume: 0 })
    }),
  )
  expect(lights).toEqual([true, false, true, true])
})
