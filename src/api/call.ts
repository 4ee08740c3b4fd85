import { appSource, sig } from '@/config'
import { storage } from '@/kit'
import type { Params } from '@/server/request'
import type { Id } from '@/records'

/** Parameters of a call: those in `Name` are required, those in `OptionalName` may be missing. */
export type Fields<Name extends string, OptionalName extends string = never> = Record<Name, Id> &
  Partial<Record<OptionalName, Id>>

/** Parameters of a call that `own` completes with the player's account key (`uId`). */
export type Own<Name extends string = never, OptionalName extends string = never> = Fields<
  Name,
  OptionalName | 'uId'
>

// Adds the fields to `params` itself, so the caller's object keeps them.
const add = (params: object, fields: Params) => Object.assign(params as Params, fields)

export const signed = (params: object = {}) => add(params, { sig })
export const sourced = (params: object = {}) => add(params, { appSource })
/** Adds the player's account key, unless the caller has set another `uId`. */
export const own = (params: object = {}) =>
  add(params, { uId: (params as Partial<Fields<'uId'>>).uId ?? storage.get('uid') })
