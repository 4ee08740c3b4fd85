import type { GameOverRes, SeatList, TakenSeat } from '../../src/records'
import type { Player } from '../world'
import { isEvil } from './lineUp'
import type { Lobby, Place } from './lobby'
import { endingTexts, mvps } from './outcome'
import { experienceOf } from './room'
import { seatList, spectatorRecord } from './seats'
import { flag } from './zroom'

export const resultFor = (lobby: Lobby, place: Place, viewer: Player): GameOverRes | 'ping' => {
  const { table } = place
  const { game } = table
  if (!game?.outcome) return 'ping'
  const seat = table.seatOf(viewer)
  const { isGoodWin, ending } = game.outcome
  const best = mvps(game.missions, game.roles)
  const players = seatList(lobby, place, viewer).user.filter((user) => !user.isEmpty)
  const side = (evil: boolean): SeatList => {
    const user = players
      .filter(({ userGame }) => isEvil(userGame!.showRole) === evil)
      .map((user) => ({
        ...user,
        userGame: { ...user.userGame!, selfRole: user.userGame!.showRole },
      }))
    return { userNum: user.length, user: user as TakenSeat[] }
  }
  return {
    gameResult: flag(isGoodWin),
    resType: ending,
    resultText: endingTexts[ending],
    bolSelfEvil: flag(seat !== undefined && isEvil(game.roleOf(seat))),
    addExperience: seat === undefined ? 0 : experienceOf(game),
    medalCompleteList: [],
    niceMvpSeqId: best.good,
    badMvpSeqId: best.evil,
    user:
      seat === undefined
        ? spectatorRecord(lobby, table.gId, viewer, viewer)
        : (players.find(({ isSelf }) => isSelf) as TakenSeat),
    niceUser: side(false),
    badUser: side(true),
  }
}
