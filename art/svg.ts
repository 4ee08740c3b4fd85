import { icons } from '@iconify-json/game-icons'
import { line } from './palette'
import type { Layer } from './svga'

export interface Picture {
  /** Below public/static; the ending says the format. */
  path: string
  width: number
  height: number
  svg: string
  /** An animated picture has its frames here instead. */
  frames?: string[]
  /** What an SVGA animation moves. */
  layers?: Layer[]
  /** Pixels of a PNG for each unit of the drawing, 1 unless lettering has to be sharp. */
  scale?: number
  /** Colours in the palette of a PNG; fewer make it smaller. */
  colours?: number
}

/**
 * A paint that carries its own definition in its name: `paint('v', a, b)` runs from top to bottom,
 * 'h' from left to right, 'd' along the diagonal and 'r' from the middle outwards.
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

/** `box` is the drawn area in the drawing's own units: x, y, width, height. */
export function sheet(width: number, height: number, body: string, box = [0, 0, width, height]) {
  const paints = new Set(
    [...body.matchAll(/url\(#([vhdr]-[0-9a-f-]+)\)/g)].map((match) => match[1]),
  )
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="${box.join(' ')}"><defs>${filters}${[...paints].map(definition).join('')}</defs>${body}</svg>`
}

/** One glyph of the icon set with its middle at x, y. */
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

/** Letters with their middle line at y. */
export function text(words: string, x: number, y: number, size: number, style: Lettering = {}) {
  const { fill = '#fff', edge = line, edgeWidth = 0, font = 'sans', anchor = 'middle' } = style
  const family = font === 'serif' ? 'Noto Serif CJK SC' : 'Noto Sans CJK SC'
  const outline = edgeWidth
    ? `stroke="${edge}" stroke-width="${edgeWidth}" stroke-linejoin="round" paint-order="stroke"`
    : ''
  return `<text x="${x}" y="${y + size * 0.36}" font-family="${family}" font-weight="700" font-size="${size}" text-anchor="${anchor}" letter-spacing="${style.spacing ?? 0}" fill="${fill}" ${outline} ${style.more ?? ''}>${words}</text>`
}

/** Letters below each other. */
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

/** Rays that meet at x, y. */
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

/** The same numbers in every run, so that a drawing never changes by itself. */
export function seededRandom(seed: number) {
  return (from = 0, to = 1) => {
    seed = (seed * 1664525 + 1013904223) % 4294967296
    return from + (seed / 4294967296) * (to - from)
  }
}
