/*
 * Stores each accepted game with copies of its players' profiles, and builds both the game log and
 * the replay from these entries. `keep` must run while the table still holds its game and sitters.
 * Later reads find a person by the live player object but show the stored profile; the follow data
 * in a replay is fresh.
 */
import type { GameLogEntry, TakenSeat, UserRecord } from '../../src/records'
import { dateText } from '../money/bills'
import { type Player, publicRecord, Refusal } from '../world'
import type { RoomGame } from './kind'
import type { Place } from './lobby'
import { roleName } from './story/roles'
import { flag } from './zroom'

interface Entry {
  readonly gId: number
  readonly zType: number
  readonly game: RoomGame
  readonly startedAt: number
  readonly endedAt: number
  /** Everybody who had a seat, with profile and role as they were at the end of the game. */
  readonly seats: readonly { readonly player: Player; readonly snapshot: TakenSeat }[]
}

const maxKeptGames = 500
const storytellerGame = 2

export const noReplay = () => new Refusal(500, '没有这局游戏的复盘')

/** Finished games that have a replay and had at least one real player, the newest first. */
export class Archive {
  private entries: Entry[] = []

  keep({ room, table }: Place, endedAt: number) {
    const { gId, game, startedAt } = table
    // `every` is also true for an empty table, so a game without sitters is dropped like one with
    // only robots.
    if (!game?.replay || table.sitters.every(({ player }) => player.isBot)) return
    const view = game.stateFor({ knowsRoles: true })
    const seats = [...table.seats.entries()].flatMap(([seat, sitter]) => {
      if (!sitter) return []
      const own = { gId, seqId: seat, isReady: 1, isOffline: 0, selfRole: 0, showRole: 0 } as const
      // The view comes last, so its roles replace the zeros.
      const userGame = { ...own, ...view.ofSeat?.(seat) }
      // Without the deep copy, a later change of nickname would alter old replays.
      const record = structuredClone(publicRecord(sitter.player))
      const snapshot: TakenSeat = { ...record, userGame, isSelf: 0, isEmpty: 0, isHost: 0 }
      return [{ player: sitter.player, snapshot }]
    })
    const entry = { gId, zType: room.kind.zType, game, startedAt, endedAt, seats }
    // With 500 games stored, a new one pushes out the oldest.
    this.entries = [entry, ...this.entries].slice(0, maxKeptGames)
  }

  /** Returns the games that a player has won or lost. Storytellers do neither. */
  logOf(player: Player): GameLogEntry[] {
    // Durations are at least one minute: 20 s rounds to 0 and is raised to 1, while 90 s gives 2.
    return this.entries.flatMap(({ gId, zType, game, startedAt, endedAt, seats }) => {
      const { seqId, selfRole, showRole } =
        seats.find((seat) => seat.player === player)?.snapshot.userGame ?? {}
      // A player without a seat in this game has no `seqId`, hence no score, and the game is left
      // out.
      const score = seqId === undefined ? undefined : game.scoreOf(seqId)
      if (!score) return []
      const roleId = selfRole || showRole || 0
      const isStory = zType === storytellerGame
      return {
        gId,
        zType,
        roleId,
        roleName: isStory ? roleName(roleId) : '',
        rolePortrait: isStory ? `/static/static1/gameC/skill/${roleId}.png` : '',
        isSucc: flag(score.isWin),
        duration: `${Math.max(1, Math.round((endedAt - startedAt) / 60_000))}分钟`,
        timeShow: dateText(endedAt).slice(0, -3),
      }
    })
  }

  replay(gId: number, viewer: Player, seenBy: (viewer: Player, player: Player) => UserRecord) {
    const entry = this.entries.find((one) => one.gId === gId)
    if (!entry) throw noReplay()
    const players = entry.seats.map(({ player, snapshot }) => ({
      ...snapshot,
      userFollow: seenBy(viewer, player).userFollow,
      isSelf: flag(player === viewer),
    }))
    // This stays undefined for a viewer who didn't play.
    const seat = players.find(({ isSelf }) => isSelf)?.userGame?.seqId
    // `keep` admits only games with a `replay` method, which justifies the `!`. Its fields replace
    // those of the same name in the result.
    return {
      ...entry.game.resultFor({ seat, knowsRoles: false }, players),
      ...entry.game.replay!(),
    }
  }
}
