/** Colours that several pictures use. */
export const night = {
  deep: '#1b1230',
  plum: '#2a1c4a',
  indigo: '#3b2a6b',
  violet: '#6b4fb0',
  mist: '#a892d8',
}

/**
 * Has the four shades of a Hue, so the posters can fall back on it when a block names no colour.
 */
export const gold = { light: '#ffe9ad', main: '#f3c969', deep: '#d99a3c', dark: '#6b3f0e' }

export const paper = { light: '#fffaf0', main: '#f4e6c8', deep: '#dcc296', ink: '#4a2f1d' }

/**
 * Outline colour of the figures. people.ts cuts off the leading # before handing it to the avatar
 * library.
 */
export const line = '#170e26'
export const white = '#ffffff'
export const muted = '#9a93ad'

/** Colours of the good and the evil camp, also used for success and failure. */
export const good = { light: '#bfe3ff', main: '#4f9df0', deep: '#1f4f96', dark: '#10264f' }
export const evil = { light: '#ffc2b0', main: '#e2533f', deep: '#8f1f2c', dark: '#3d0d1d' }
export const leaf = { light: '#cdf5b4', main: '#5dc264', deep: '#257a4b', dark: '#0f3b2b' }
export const rose = { light: '#ffd3e2', main: '#f2719c', deep: '#b3356a', dark: '#4d1233' }
export const sky = { light: '#d3f3ff', main: '#59c3ef', deep: '#2277b8', dark: '#0f3560' }
export const steel = { light: '#eef2fa', main: '#b3bdd1', deep: '#6d7892', dark: '#333b52' }
export const amber = { light: '#ffe2ba', main: '#f39a4a', deep: '#b65a1d', dark: '#4d220c' }
export const lilac = { light: '#eadcff', main: '#a97bea', deep: '#6238ad', dark: '#2b1560' }

/**
 * Write values as # and six hex digits: lesson appends two more for opacity, so #f3c969 becomes
 * #f3c96988. The night and paper sets have other keys and don't fit this type.
 */
export type Hue = { light: string; main: string; deep: string; dark: string }
