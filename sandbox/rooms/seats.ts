import {
  type SeatList,
  type SeatUser,
  type TakenSeat,
  TeamVotePhase as Phase,
  type UserGame,
} from '../../src/records'
import type { Player } from '../world'
import type { Game } from './game'
import { isEvil } from './lineUp'
import type { Lobby, Place } from './lobby'
import { knifePrice } from './moves'
import type { Services } from './services'
import { flag } from './zroom'

const emptySeat: SeatUser = {
  isSelf: 0,
  isEmpty: 1,
  isHost: 0,
  userBase: {},
  userOutcome: { experience: 0, expLevel: 'Lv.1', expLevelNum: 1, totalNum: 0, winRate: '0.0%' },
  userAsset: {},
  userFollow: { hasFollow: 0, hasFollowed: 0, followNum: 0, fansNum: 0 },
  userMedal: { achievedNum: 0, achievedMedal: [] },
}

type GameFields = Omit<UserGame, 'gId' | 'seqId' | 'isReady' | 'isOffline'>

/** What the viewer, by his seat, may know of a seat in the game. */
const gameFields = (game: Game, seat: number, viewer: number | undefined): GameFields => {
  const { phase } = game
  const isSelf = seat === viewer
  const own = {
    selfRole: game.roleOf(seat),
    attackCoin: knifePrice(game.roleOf(seat)),
    fAttackTTL: game.knifePauseOf(seat),
  }
  const seesKnives = viewer !== undefined && isEvil(game.roleOf(viewer))
  return {
    selfRole: 0,
    ...(isSelf && own),
    showRole: game.seenBy(viewer, seat),
    isCaptain: flag(
      phase >= Phase.captainPicks && phase < Phase.beforeKnife && seat === game.captain,
    ),
    isMember: flag(
      phase >= Phase.captainPicks && phase < Phase.beforeKnife && game.team.includes(seat),
    ),
    isGoddess: flag(seat === game.goddess),
    attackData:
      phase === Phase.knifePick && seesKnives
        ? [...game.knives]
            .filter(([, { target }]) => target === seat)
            .map(([from, { isLocked }]) => ({
              launchAttackSeqId: from,
              launchAttackRoleId: game.roleOf(from),
              acceptAttackSeqId: seat,
              attackPoint: 0,
              launchPreAttackFlag: flag(!isLocked),
            }))
        : [],
    attackResultData:
      phase === Phase.knifeResult
        ? game.knifeResult!.marks.filter((mark) => mark.acceptAttackSeqId === seat)
        : [],
  }
}

const noGame: GameFields = { selfRole: 0, showRole: 0 }

const recordSeenBy = (services: Services, viewer: Player, player: Player) =>
  viewer === player ? player.record : services.seenBy(viewer, player)

export const spectatorRecord = (
  lobby: Lobby,
  gId: number,
  viewer: Player,
  player: Player,
): TakenSeat => ({
  ...recordSeenBy(lobby.services, viewer, player),
  isSelf: flag(player === viewer),
  isEmpty: 0,
  isHost: 0,
  userGame: { gId, seqId: -1, isReady: 0, isOffline: 0, ...noGame },
})

export const spectatorList = (lobby: Lobby, { room, table }: Place, viewer: Player): SeatList => {
  const user = room
    .activeSpectators(table)
    .map((player) => spectatorRecord(lobby, table.gId, viewer, player))
  return { userNum: user.length, user }
}

export const seatList = (lobby: Lobby, { room, table }: Place, viewer: Player): SeatList => {
  const viewerSeat = table.seatOf(viewer)
  const knowsRoles = table.knowsRoles.has(viewer)
  const user = table.seats.map((sitter, seat): SeatUser => {
    if (!sitter) return emptySeat
    const fields = table.game ? gameFields(table.game, seat, viewerSeat) : noGame
    return {
      ...recordSeenBy(lobby.services, viewer, sitter.player),
      isSelf: flag(sitter.player === viewer),
      isEmpty: 0,
      isHost: flag(sitter.player === room.host),
      userGame: {
        gId: table.gId,
        seqId: seat,
        isReady: flag(room.isReady(sitter)),
        isOffline: flag(room.isOffline(sitter)),
        ...fields,
        ...(knowsRoles && { showRole: table.game?.roleOf(seat) ?? 0 }),
      },
    }
  })
  return { userNum: table.sitters.length, user }
}
