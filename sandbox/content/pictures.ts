/*
 * Turns icons of the game-icons set into PNG buffers by writing an SVG text and rendering it with
 * sharp.
 */
import { createRequire } from 'node:module'
import sharp from 'sharp'

interface IconSet {
  readonly icons: { readonly icons: Readonly<Record<string, { readonly body: string }>> }
}

const { icons } = createRequire(import.meta.url)('@iconify-json/game-icons') as IconSet

/** Draws an icon with a dark outline. Its colour gets lighter towards the top. */
export function picture(icon: string, colour: string, size = 200): Promise<Buffer> {
  const body = icons.icons[icon]?.body
  if (!body) throw new Error(`There is no icon ${icon}`)
  // The body is drawn three times: thick dark strokes, then the plain colour, then a white
  // gradient on top. The view box leaves 24 units on each side of a 512-unit icon, enough for the
  // 14 that the stroke reaches beyond the shape.
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="-24 -24 560 560" width="${size}" height="${size}">
  <linearGradient id="light" x2="0" y2="1">
    <stop stop-color="#fff" stop-opacity=".75"/><stop offset=".7" stop-color="#fff" stop-opacity="0"/>
  </linearGradient>
  <g color="#241634" stroke="#241634" stroke-width="28" stroke-linejoin="round">${body}</g>
  <g color="${colour}">${body}</g>
  <g>${body.replaceAll('currentColor', 'url(#light)')}</g>
</svg>`
  return sharp(Buffer.from(svg)).png({ palette: true }).toBuffer()
}
