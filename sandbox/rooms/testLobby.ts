/*
 * Provides a lobby with one open room for tests, without real time, chance or payments.
 * `testLobby` hands the lobby a set of `Services` that record charges and pushes in arrays, which
 * the test can inspect. Tests send requests with `call` or `act` and move time on with `pass`;
 * nothing happens between these calls by itself.
 */
import type { Push } from '../../src/records'
import { accountOf, createPlayer, statisticsFor } from '../accounts'
import { type Handler, type Player, publicRecord, Refusal } from '../world'
import type { RoomKind } from './kind'
import { Archive } from './archive'
import { Lobby } from './lobby'
import { roomRoutes } from './routes'
import type { Services } from './services'

/** Returns a random function for tests: the same seed plays the same games. */
export const chanceFrom = (seed: number) => () => {
  // A multiplicative generator: seed 1 gives 48271 / 2147483647 first. Seed 0 would return 0
  // forever, so start from a positive number below the modulus.
  seed = (seed * 48271) % 2147483647
  return seed / 2147483647
}

/** Creates rooms for a test, and functions that send requests to the rooms and let time pass. */
export const testLobby = (seed = 1, kinds?: readonly RoomKind[]) => {
  // Two separate clocks: `pass` moves only `game`, so a test that needs a later wall time must set
  // `wall` itself.
  const time = { game: 1_700_000_000_000, wall: 1_700_000_000_000 }
  const charges: { readonly player: Player; readonly price: number }[] = []
  const pushes: { readonly player: Player; readonly frame: Push }[] = []
  const connected = new Set<Player>()
  const archive = new Archive()
  const services: Services = {
    now: () => time.game,
    wallTime: () => time.wall,
    random: chanceFrom(seed),
    takeTimeCard: () => false,
    // The balance is checked before anything changes, so a refusal leaves both the coins and
    // `charges` as they were.
    charge(player, _what, price) {
      const { userAsset } = player.record
      if (userAsset.coinNum < price) throw new Refusal(433, '余额不足')
      userAsset.coinNum -= price
      charges.push({ player, price })
    },
    newBot: () => createPlayer({ isBot: true }),
    push: (player, frame) => void pushes.push({ player, frame }),
    // Players count as offline until the test adds them to `connected`.
    isConnected: (player) => connected.has(player),
    seenBy: (_viewer, player) => publicRecord(player),
    follows: (player, other) => accountOf(player).follows.has(other),
    addGame({ record }, { isWin, experience }) {
      const { experience: before, totalNum, winNum } = record.userOutcome
      record.userOutcome = statisticsFor(
        before + experience,
        totalNum + 1,
        winNum + (isWin ? 1 : 0),
      )
      return []
    },
    archive: (place) => archive.keep(place, time.game),
  }
  const lobby = new Lobby(services, kinds)
  const { zType, gameType } = lobby.kinds[0]
  const room = lobby.open({ zType, gameType, isPermanent: true, hasTestTools: true })
  const routes: Readonly<Record<string, Handler | undefined>> = roomRoutes(lobby)

  /** Sends a request as this player. Returns the reply, or the code of a refusal. */
  const call = <Reply>(player: Player, path: string, params: Record<string, unknown> = {}) => {
    // Handlers receive parameters as text, so a seat of 3 arrives as "3".
    const texts = Object.entries(params).map(([name, value]) => [name, String(value)])
    try {
      return routes[path]!({ player, params: Object.fromEntries(texts) }) as Reply
    } catch (error) {
      // Only refusals turn into codes. Other errors, including the one from an unknown path, are
      // thrown on and fail the test.
      if (error instanceof Refusal) return error.code as Reply
      throw error
    }
  }
  // A numeric reply is taken as a refusal code; any other reply counts as 200.
  const act = (player: Player, actionType: string, params: object = {}) => {
    const reply = call(player, 'g/submitaction', { gId: room.table.gId, actionType, ...params })
    return typeof reply === 'number' ? reply : 200
  }
  // Moves the clock first and then steps the lobby once, however many seconds pass. Code that must
  // act in between has to catch up within that step.
  const pass = (seconds: number) => {
    time.game += seconds * 1000
    lobby.step()
  }
  return { lobby, room, time, archive, charges, pushes, connected, call, act, pass }
}
