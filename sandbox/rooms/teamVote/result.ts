/*
 * Builds the result of a finished game for one recipient, where an undefined `seat` means a
 * spectator. Ending, best players and camps come from the whole game; only `bolSelfEvil` and
 * `addExperience` depend on the seat.
 */
import type { SeatList, TakenSeat } from '../../../src/records'
import { flag } from '../zroom'
import type { Game } from './game'
import { endingTexts, mvps } from './outcome'

export const resultFor = (game: Game, seat: number | undefined, players: readonly TakenSeat[]) => {
  // Call this only once the game has an outcome.
  const { isGoodWin, ending } = game.outcome!
  const best = mvps(
    game.missions,
    game.seats,
    (seat) => game.isEvil(seat),
    (seat) => game.hasFoundMerlin(seat),
  )
  // Shows each player's `showRole` as `selfRole`, on copies, so the entries in `players` keep
  // their own value.
  const side = (evil: boolean): SeatList => {
    const user = players
      .filter(({ userGame }) => game.isEvil(userGame!.seqId) === evil)
      .map((user) => ({
        ...user,
        userGame: { ...user.userGame!, selfRole: user.userGame!.showRole },
      }))
    return { userNum: user.length, user }
  }
  return {
    gameResult: flag(isGoodWin),
    resType: ending,
    resultText: endingTexts[ending],
    bolSelfEvil: flag(seat !== undefined && game.isEvil(seat)),
    addExperience: seat === undefined ? 0 : game.scoreOf(seat).experience,
    niceMvpSeqId: best.good,
    badMvpSeqId: best.evil,
    niceUser: side(false),
    badUser: side(true),
  }
}
