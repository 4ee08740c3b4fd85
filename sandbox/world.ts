import { randomBytes } from 'node:crypto'
import type { UserRecord } from '../src/records'

/** The parts of a record that the sandbox changes while it runs. */
export type Mutable<T> = T extends object ? { -readonly [K in keyof T]: Mutable<T[K]> } : T

export interface Player {
  /** The caller's only credential: unguessable, told to nobody else. */
  readonly uId: string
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

/** Payload fields of a reply; the router adds the envelope. */
export type Answer = object | void

export type Routes = Readonly<Record<string, (call: Call) => Answer | Promise<Answer>>>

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

export const key = (): string => randomBytes(15).toString('hex').slice(0, 29)

export const byTolvaneId = (id: number | string): Player | undefined =>
  [...players.values()].find((player) => player.record.userBase.tolvaneId === Number(id))

/** How another player sees this one: without the credential and the balances. */
export const publicRecord = ({ record }: Player): UserRecord => ({
  ...record,
  userBase: { ...record.userBase, UId: '' },
  userAsset: { ...record.userAsset, coinNum: 0, goldCoinNum: 0, wealthNum: 0 },
})
