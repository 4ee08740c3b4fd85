import { appSource, sig } from '@/config'
import { storage } from '@/kit'
import type { Params } from '@/server/request'
import type { Id } from '@/records'

/** What callers pass by name, and what only some of them pass. */
export type Fields<Name extends string, OptionalName extends string = never> = Record<Name, Id> &
  Partial<Record<OptionalName, Id>>

/** The same for a call in the player's name; his account goes along by itself. */
export type Own<Name extends string = never, OptionalName extends string = never> = Fields<
  Name,
  OptionalName | 'uId'
>

// The fixed fields go into the caller's own record, which carries them afterwards.
const add = (params: object, fields: Params) => Object.assign(params as Params, fields)

export const signed = (params: object = {}) => add(params, { sig })
export const sourced = (params: object = {}) => add(params, { appSource })
/** In the player's name, unless the caller names another account. */
export const own = (params: object = {}) =>
  add(params, { uId: (params as Partial<Fields<'uId'>>).uId ?? storage.get('uid') })
