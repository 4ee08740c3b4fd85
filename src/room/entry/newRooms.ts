/*
 * Holds the request parameters and usage-event names for creating a room and for quick matches,
 * both looked up by room letter. A caller sends an entry's params and passes the same entry to
 * modeName with the chosen variant, so name and request stay in step.
 */
import type { $API } from '@/api'
import { nameOf } from './roomKinds'

export type RoomLetter = 'A' | 'B' | 'C' | 'D' | 'E' | 'F' | 'G' | 'H'
type Params = Parameters<typeof $API.user.createRoom>[0]

interface NewRoom {
  /** Parameters of the request. `fastType` is by default the variant that the player chose. */
  readonly params: Params
  /** Name of the game in usage events; a record if the name depends on the variant. */
  readonly mode: string | Readonly<Record<number, string>>
}

const sizes = { 1: 'Tolvane(6人局)', 2: 'Tolvane(10人局)' }

/**
 * Each letter needs an entry, or the type check fails. Several share a gameType: B, G and H all
 * have 1 and differ by actionType or zType.
 */
export const creations: Readonly<Record<RoomLetter, NewRoom>> = {
  A: { mode: sizes, params: { actionType: 'create' } },
  B: {
    mode: nameOf('B'),
    params: { actionType: 'createostravel', fastType: 2, source: 1, gameType: 1 },
  },
  C: {
    mode: nameOf('C'),
    params: { actionType: 'createostravel', fastType: 2, source: 1, gameType: 2 },
  },
  D: {
    mode: { 3: nameOf('D') },
    params: { actionType: 'create', source: 1, gameType: 3 },
  },
  E: {
    mode: nameOf('E'),
    params: { actionType: 'createostravel', fastType: 2, source: 1, gameType: 4 },
  },
  F: {
    mode: nameOf('F'),
    params: { actionType: 'create', fastType: 2, source: 2, gameType: 2 },
  },
  G: {
    mode: nameOf('G'),
    params: { actionType: 'create', fastType: 2, source: 1, gameType: 1, zType: 1 },
  },
  H: {
    mode: nameOf('H'),
    params: { actionType: 'create', fastType: 2, source: 1, gameType: 1, zType: 3 },
  },
}

/**
 * Partial: D to H have no entry, so a lookup can give undefined. B and C leave fastType to the
 * chosen variant, and only variant 2 has a name.
 */
export const quickMatches: Readonly<Partial<Record<RoomLetter, NewRoom>>> = {
  A: { mode: sizes, params: { actionType: 'fast' } },
  B: {
    mode: { 2: nameOf('B') },
    params: { actionType: 'fastOstravel', source: 1, gameType: 1 },
  },
  C: {
    mode: { 2: nameOf('C') },
    params: { actionType: 'fastOstravel', source: 1, gameType: 2 },
  },
}

/**
 * A plain string fits all variants. Otherwise the variant is the key, also as text: "2" with sizes
 * gives the 10-player name, 3 gives undefined.
 */
export const modeName = ({ mode }: NewRoom, variant: number | string): string | undefined =>
  typeof mode === 'string' ? mode : mode[Number(variant)]
