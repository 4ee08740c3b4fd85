import { randomBytes } from 'node:crypto'
import type {
  GiftCatalogItem,
  ImReplies,
  Replies,
  StorytellerVoteRound,
  UserRecord,
  Zroom,
} from '../src/records'

/** The parts of a record that the sandbox changes while it runs. */
export type Mutable<T> = T extends object ? { -readonly [K in keyof T]: Mutable<T[K]> } : T

export interface Player {
  /** The caller's only credential: unguessable, new at every sign-in, told to nobody else. */
  uId: string
  readonly isBot: boolean
  signedIn: boolean
  /** The own record as `u/userlistaction` "profile" sends it. */
  readonly record: Mutable<UserRecord>
}

/** One request as a handler sees it. Parameter names keep the client's spelling. */
export interface Call {
  readonly params: Readonly<Record<string, string>>
  /** The signed-in caller; handlers of `open` routes get none. */
  readonly player: Player
}

/** Gives the payload of a reply, without the envelope. */
export type Handler<Payload = unknown> = (call: Call) => Payload

/** The messaging server also answers with "ping": nothing new. */
export type Payloads = Replies & { readonly [Path in keyof ImReplies]: ImReplies[Path] | 'ping' }

/** Names come from outside and must not reach what every object has. */
export const ownEntry = <T>(entries: Readonly<Record<string, T>>, name = ''): T | undefined =>
  Object.hasOwn(entries, name) ? entries[name] : undefined

/** Handlers by their path in lower case; each gives what the table of replies promises the app. */
export type Routes = {
  readonly [Path in keyof Payloads as Lowercase<Path>]?: Handler<Payloads[Path]>
}

/** Marks a route that is also served without a valid `uId`. */
export const withoutSignIn = <Payload>(
  handler: (call: Pick<Call, 'params'>) => Payload,
): Handler<Payload> => Object.assign((call: Call) => handler(call), { open: true })

/** A handler throws it to answer with another code than 200. */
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

/** How another player sees this one: without the credential and the balances. */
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

/** What the other areas ask of the rooms; `rooms/index.ts` puts its own functions in. */
export interface RoomServices {
  /** The room in which the player still takes part; its `gId` names the running game. */
  current(player: Player): Zroom | undefined
  byGame(gId: number): Zroom | undefined
  byNumber(zId: number): Zroom | undefined
  /** The room in which he sits or watches. */
  of(player: Player): Zroom | undefined
  /** May the player hear and speak on the room's voice channel? */
  admits(player: Player, channelName: string): boolean
  /** The vote history of the storyteller game that the player is in. */
  votesSeenBy(player: Player): readonly StorytellerVoteRound[]
  /** Does he sit in the room of that game, or look at it? */
  isThere(player: Player, gId: number): boolean
  /** His account has gone, and he leaves whatever room he is in. */
  forget(player: Player): void
  showGift(gId: number, given: GiftGiven): void
  /** A robot follows an invitation to a game; false when it can't. */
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
