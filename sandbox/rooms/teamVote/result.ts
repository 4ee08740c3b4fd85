import type { SeatList, TakenSeat } from '../../../src/records'
import { flag } from '../zroom'
import type { Game } from './game'
import { isEvil } from './lineUp'
import { endingTexts, mvps } from './outcome'

export const resultFor = (game: Game, seat: number | undefined, players: readonly TakenSeat[]) => {
  const { isGoodWin, ending } = game.outcome!
  const best = mvps(game.missions, game.roles)
  const side = (evil: boolean): SeatList => {
    const user = players
      .filter(({ userGame }) => isEvil(userGame!.showRole) === evil)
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
    bolSelfEvil: flag(seat !== undefined && isEvil(game.roleOf(seat))),
    addExperience: seat === undefined ? 0 : game.scoreOf(seat).experience,
    niceMvpSeqId: best.good,
    badMvpSeqId: best.evil,
    niceUser: side(false),
    badUser: side(true),
  }
}
