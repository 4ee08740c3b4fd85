import { icons } from '@iconify-json/game-icons'
import { line } from './palette'
import type { Layer } from './svga'

export interface Picture {
  /** Path below public/static. Its extension sets the file format. */
  path: string
  width: number
  height: number
  svg: string
  /** Frames of an animated GIF, drawn instead of `svg`. */
  frames?: string[]
  /** Moving pictures of an SVGA animation, drawn instead of `svg`. */
  layers?: Layer[]
  /** Pixels of a PNG per unit of the drawing, 1 by default. Text needs more to be sharp. */
  scale?: number
  /** Number of colours in a PNG, 256 by default. Fewer make the file smaller. */
  colours?: number
}

/**
 * Returns a gradient as a fill colour. 'v' runs from top to bottom, 'h' from left to right, 'd'
 * diagonally and 'r' from the middle outwards. `sheet` defines the gradient: it reads the colours
 * from the gradient's id.
 */
export const paint = (way: 'v' | 'h' | 'd' | 'r', ...colours: string[]) =>
  `url(#${way}-${colours.map((colour) => colour.slice(1)).join('-')})`

const ends = { v: 'x2="0" y2="1"', h: 'x2="1" y2="0"', d: 'x2="1" y2="1"' }

function definition(name: string) {
  const [way, ...colours] = name.split('-')
  const stops = colours
    .map((colour, i) => {
      const opacity = colour.length === 8 ? parseInt(colour.slice(6), 16) / 255 : 1
      return `<stop offset="${i / (colours.length - 1)}" stop-color="#${colour.slice(0, 6)}" stop-opacity="${opacity}"/>`
    })
    .join('')
  return way === 'r'
    ? `<radialGradient id="${name}">${stops}</radialGradient>`
    : `<linearGradient id="${name}" x1="0" y1="0" ${ends[way as keyof typeof ends]}>${stops}</linearGradient>`
}

const filters = `<filter id="soft" x="-50%" y="-50%" width="200%" height="200%"><feGaussianBlur stdDeviation="8"/></filter>
<filter id="blur" x="-50%" y="-50%" width="200%" height="200%"><feGaussianBlur stdDeviation="30"/></filter>`

/** Returns an SVG document. `box` is its visible area: x, y, width, height. */
export function sheet(width: number, height: number, body: string, box = [0, 0, width, height]) {
  const paints = new Set(
    [...body.matchAll(/url\(#([vhdr]-[0-9a-f-]+)\)/g)].map((match) => match[1]),
  )
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="${box.join(' ')}"><defs>${filters}${[...paints].map(definition).join('')}</defs>${body}</svg>`
}

/** Draws an icon of the icon set, centred on x, y. */
export function icon(name: string, x: number, y: number, size: number, fill: string, more = '') {
  const glyph = icons.icons[name]
  if (!glyph) throw new Error(`No icon "${name}"`)
  const body = glyph.body.replaceAll('currentColor', fill)
  return `<g transform="translate(${x - size / 2} ${y - size / 2}) scale(${size / 512})" ${more}>${body}</g>`
}

export interface Lettering {
  fill?: string
  edge?: string
  edgeWidth?: number
  font?: 'serif' | 'sans'
  anchor?: 'start' | 'middle' | 'end'
  spacing?: number
  more?: string
}

/** Draws text, vertically centred on y. */
export function text(words: string, x: number, y: number, size: number, style: Lettering = {}) {
  const { fill = '#fff', edge = line, edgeWidth = 0, font = 'sans', anchor = 'middle' } = style
  const family = font === 'serif' ? 'Noto Serif CJK SC' : 'Noto Sans CJK SC'
  const outline = edgeWidth
    ? `stroke="${edge}" stroke-width="${edgeWidth}" stroke-linejoin="round" paint-order="stroke"`
    : ''
  return `<text x="${x}" y="${y + size * 0.36}" font-family="${family}" font-weight="700" font-size="${size}" text-anchor="${anchor}" letter-spacing="${style.spacing ?? 0}" fill="${fill}" ${outline} ${style.more ?? ''}>${words}</text>`
}

/** Draws text from top to bottom. */
export const column = (words: string, x: number, y: number, size: number, style?: Lettering) =>
  [...words].map((letter, i) => text(letter, x, y + (i + 0.5) * size * 1.08, size, style)).join('')

export const circle = (x: number, y: number, r: number, fill: string, more = '') =>
  `<circle cx="${x}" cy="${y}" r="${r}" fill="${fill}" ${more}/>`

export const box = (
  x: number,
  y: number,
  width: number,
  height: number,
  radius: number,
  fill: string,
  more = '',
) =>
  `<rect x="${x}" y="${y}" width="${width}" height="${height}" rx="${radius}" fill="${fill}" ${more}/>`

export const path = (d: string, fill: string, more = '') =>
  `<path d="${d}" fill="${fill}" ${more}/>`

export const edge = (colour: string, width: number) =>
  `stroke="${colour}" stroke-width="${width}" stroke-linejoin="round" stroke-linecap="round"`

/** Draws rays that meet at x, y. */
export function rays(x: number, y: number, radius: number, count: number, fill: string) {
  const at = (angle: number) => `${x + radius * Math.cos(angle)} ${y + radius * Math.sin(angle)}`
  const step = (2 * Math.PI) / count
  return path(
    Array.from(
      { length: count },
      (_, i) => `M${x} ${y}L${at(i * step)}L${at((i + 0.5) * step)}Z`,
    ).join(''),
    fill,
  )
}

/** Returns a random generator that repeats its numbers in every run, so pictures don't change. */
export function seededRandom(seed: number) {
  return (from = 0, to = 1) => {
    seed = (seed * 1664525 + 1013904223) % 4294967296
    return from + (seed / 4294967296) * (to - from)
  }
}
