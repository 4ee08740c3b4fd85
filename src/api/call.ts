import { appSource, sig } from '@/config'
import { storage } from '@/kit'
import type { Params } from '@/server/request'

/** The parameters that the callers of one function pass; none of them is known to every caller. */
export type Fields<Name extends string> = Partial<Record<Name, string | number>>

// The fixed fields go into the caller's own record, which carries them afterwards.
const add = (params: object, fields: Params) => Object.assign(params as Params, fields)

export const signed = (params: object = {}) => add(params, { sig })
export const sourced = (params: object = {}) => add(params, { appSource })
export const own = (params: object = {}) => add(params, { uId: storage.get('uid') })
