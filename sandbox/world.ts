import { randomBytes } from 'node:crypto'
import type {
  GiftCatalogItem,
  ImReplies,
  Replies,
  StorytellerVoteRound,
  UserRecord,
  Zroom,
} from '../src/records'

/** Makes all fields writable: the local servers change the records that the app only reads. */
export type Mutable<T> = T extends object ? { -readonly [K in keyof T]: Mutable<T[K]> } : T

export interface Player {
  /** Account key: a secret that proves who sends a request. It changes with each sign-in. */
  uId: string
  readonly isBot: boolean
  signedIn: boolean
  /** The player's own record, as `u/userlistaction` sends it to the player. */
  readonly record: Mutable<UserRecord>
}

/** A request for a handler. Its parameters have the names that the app uses. */
export interface Call {
  readonly params: Readonly<Record<string, string>>
  /** The signed-in player. Undefined in routes that are marked `withoutSignIn`. */
  readonly player: Player
}

/** Returns the content of a reply, to which `router.ts` adds the error code. */
export type Handler<Payload = unknown> = (call: Call) => Payload

/** The messaging server may also reply "ping", which means that nothing is new. */
export type Payloads = Replies & { readonly [Path in keyof ImReplies]: ImReplies[Path] | 'ping' }

/** Returns an entry by a name from a request; undefined for inherited names like "constructor". */
export const ownEntry = <T>(entries: Readonly<Record<string, T>>, name = ''): T | undefined =>
  Object.hasOwn(entries, name) ? entries[name] : undefined

/** Handlers by path, in lower case. Each returns the reply that the app expects for its path. */
export type Routes = {
  readonly [Path in keyof Payloads as Lowercase<Path>]?: Handler<Payloads[Path]>
}

/** Marks a route that also accepts requests without a valid `uId`. */
export const withoutSignIn = <Payload>(
  handler: (call: Pick<Call, 'params'>) => Payload,
): Handler<Payload> => Object.assign((call: Call) => handler(call), { open: true })

/** Handlers throw a `Refusal` to reply with an error code. */
export class Refusal extends Error {
  constructor(
    readonly code: number,
    readonly text: string,
    readonly data?: object,
  ) {
    super(text)
  }
}

export const players = new Map<string, Player>()

export const newKey = (): string => randomBytes(15).toString('hex').slice(0, 29)

export function signedIn(uId: string | undefined): Player {
  const player = players.get(uId ?? '')
  if (!player?.signedIn) throw new Refusal(401, '登录已失效，请重新登录')
  return player
}

export const byTolvaneId = (id: number | string): Player | undefined =>
  [...players.values()].find((player) => player.record.userBase.tolvaneId === Number(id))

/** Returns the player's record for other players: without account key and balance. */
export const publicRecord = ({ record }: Player): UserRecord => ({
  ...record,
  userBase: { ...record.userBase, UId: '' },
  userAsset: { ...record.userAsset, coinNum: 0, goldCoinNum: 0, wealthNum: 0 },
})

export interface GiftGiven {
  readonly from: Player
  readonly to: Player
  readonly gift: GiftCatalogItem
  readonly count: number
}

/** Functions of the rooms that other parts of the servers need. `rooms/index.ts` sets them. */
export interface RoomServices {
  /**
   * Returns the room that keeps the player's seat while the player visits other pages. Some room
   * types keep seats only during a game.
   */
  current(player: Player): Zroom | undefined
  byGame(gId: number): Zroom | undefined
  byNumber(zId: number): Zroom | undefined
  /** Returns the room in which the player has a seat or is a spectator. */
  of(player: Player): Zroom | undefined
  /** Whether the player may hear and speak in the room's voice channel. */
  admits(player: Player, channelName: string): boolean
  /** Returns all votes of the storyteller game in which the player is. */
  votesSeenBy(player: Player): readonly StorytellerVoteRound[]
  /** Whether the player has a seat in the room of that game, or is watching it. */
  isThere(player: Player, gId: number): boolean
  /** Removes the player when the account is deleted. In most running games, a robot plays on. */
  forget(player: Player): void
  showGift(gId: number, given: GiftGiven): void
  /** Lets a robot join the room of a game. Returns false if the robot can't join. */
  invite(player: Player, gId: number): boolean
}

export const rooms: RoomServices = {
  current: () => undefined,
  byGame: () => undefined,
  byNumber: () => undefined,
  of: () => undefined,
  admits: () => false,
  votesSeenBy: () => [],
  isThere: () => false,
  forget: () => undefined,
  showGift: () => undefined,
  invite: () => false,
}
