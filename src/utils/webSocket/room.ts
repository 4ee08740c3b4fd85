/*
 * Exports a table of push handlers, empty when the module loads.
 */
import type { Handlers } from './handler'

export const roomPushes: Handlers = {}
