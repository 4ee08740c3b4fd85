/*
 * Turns roles, colours and words into badges, titles, cards and wheel parts. Some functions return
 * bare SVG fragments to be combined by the caller, while those that take a file name return a
 * complete `Picture`. Gradients in a fragment stay undefined until its text passes through
 * `sheet`, so a fragment can't be used without it. Later strings cover earlier ones, which is why
 * backgrounds come first and signs or frames last. Clip paths and the filter have fixed ids, so
 * two of different sizes must not share a sheet.
 */
import { gold, line, paper, white, type Hue } from './palette'
import { person } from './people'
import type { Role } from './roles'
import {
  box,
  circle,
  column,
  edge,
  icon,
  paint,
  path,
  rays,
  sheet,
  text,
  type Picture,
} from './svg'

/* Small pictures are drawn in a square of 100 x 100, centred on 50, 50. */

export const small = (file: string, body: string, size = 96): Picture => ({
  path: file,
  width: size,
  height: size,
  svg: sheet(size, size, body, [0, 0, 100, 100]),
})

/** Draws an icon in the middle of a small picture. `rim`: colour of its outline, "" = none. */
export const sign = (name: string, fill: string, size = 88, rim = '') =>
  (rim ? icon(name, 50, 50, size, fill, edge(rim, 44)) : '') + icon(name, 50, 50, size, fill)

/**
 * Stacks three circles of shrinking radius: 4 units of rim stay visible, then 2 of dark line, then
 * the face. `inner` comes last, so the gloss doesn't cover it.
 */
export const disc = (hue: Hue, inner = '', rim = gold.main) =>
  circle(50, 50, 47, rim) +
  circle(50, 50, 43, line) +
  circle(50, 50, 41, paint('v', hue.main, hue.deep)) +
  path('M16 42A35 35 0 0 1 84 42A44 30 0 0 0 16 42Z', white, 'opacity=".22"') +
  inner

/**
 * The gloss repeats the corner radius of 24 so that it doesn't stick out of the tile.
 */
export const tile = (hue: Hue, inner = '') =>
  box(4, 4, 92, 92, 24, paint('v', hue.main, hue.deep)) +
  path('M4 46V28A24 24 0 0 1 28 4H72A24 24 0 0 1 96 28V46Q50 34 4 46Z', white, 'opacity=".16"') +
  inner

/**
 * The second outline is the face inside the rim. The gloss follows the same upper edge and ends in
 * a curve across the middle.
 */
export const shield = (hue: Hue, inner = '', rim = gold.main) =>
  path('M50 3Q70 16 93 15Q97 68 50 97Q3 68 7 15Q30 16 50 3Z', rim, edge(line, 3)) +
  path(
    'M50 12Q69 23 86 23Q88 64 50 88Q12 64 14 23Q31 23 50 12Z',
    paint('v', hue.main, hue.deep),
    edge(line, 2),
  ) +
  path(
    'M50 12Q69 23 86 23Q86 40 82 50Q50 34 18 50Q14 40 14 23Q31 23 50 12Z',
    white,
    'opacity=".18"',
  ) +
  inner

/**
 * The lighter outline is drawn first and the darker facets over it, then the white top facet and a
 * glint on the left.
 */
export const gem = (hue: Hue) =>
  path('M26 14H74L96 42L50 92L4 42Z', paint('v', hue.light, hue.main), edge(hue.dark, 5)) +
  path('M26 14L34 42L50 92L66 42L74 14L50 42Z', paint('v', hue.main, hue.deep)) +
  path('M34 42H66L50 14Z', white, 'opacity=".85"') +
  path('M4 42H96', 'none', edge(hue.dark, 2)) +
  path('M14 38L26 20L31 38Z', white, 'opacity=".7"')

export const heart = (hue: Hue) =>
  path(
    'M50 90C-20 46 10 6 34 12Q46 16 50 28Q54 16 66 12C90 6 120 46 50 90Z',
    paint('v', hue.main, hue.deep),
    edge(hue.dark, 4),
  ) + path('M20 44Q18 24 34 22', 'none', edge(white, 7) + ' opacity=".7"')

/** Draws a thick line with round ends, for arrows, ticks and crosses. */
export const stroke = (d: string, colour: string, width = 10) =>
  path(d, 'none', edge(colour, width))

/**
 * Path data only, for `stroke`, in the square of 100 x 100.
 */
export const cross = 'M28 28L72 72M72 28L28 72'
export const tick = 'M20 53L42 74L80 28'
export const chevron = { right: 'M38 18L70 50L38 82', up: 'M18 66L50 34L82 66' }

/** A title in large letters with an outline, readable on any background. */
export function title(
  file: string,
  words: string,
  hue: Hue = gold,
  width = 504,
  height = 142,
  extra = '',
): Picture {
  // Takes the smaller of a limit by height and one by width, counting each character as wide as
  // the font size. At 504 x 142 without `extra`, four characters get 99.4 by height, and six get
  // 463.68 / 6 = 77.28 by width. `extra` lowers both limits to leave room for the decoration.
  const size = Math.min(
    height * (extra ? 0.46 : 0.7),
    (width * (extra ? 0.7 : 0.92)) / words.length,
  )
  // The outline grows with the letters. `as const` keeps the font as the literal type that
  // `Lettering` demands, instead of a plain string.
  const style = { font: 'serif', edge: hue.dark, edgeWidth: size * 0.16 } as const
  // Draws the words twice: a dark copy slightly lower gives them depth, and the bright copy covers
  // most of it.
  return {
    path: file,
    width,
    height,
    svg: sheet(
      width,
      height,
      extra +
        text(words, width / 2, height / 2 + size * 0.05, size, { ...style, fill: hue.dark }) +
        text(words, width / 2, height / 2, size, {
          ...style,
          fill: paint('v', white, hue.light, hue.main),
        }),
    ),
  }
}

/** Draws a ribbon as the background of a title. */
export const ribbon = (width: number, height: number, hue: Hue) => {
  // The band takes the middle 56 percent of the height. The dark tails sit 16 lower and are drawn
  // first, so 40 units of them show at each side; the width must be well above 88 for the band to
  // exist.
  const [top, bottom, mid] = [height * 0.22, height * 0.78, height * 0.5]
  return (
    path(
      `M4 ${top + 16}H${width - 4}L${width - 34} ${mid + 8}L${width - 4} ${bottom + 16}H4L34 ${mid + 8}Z`,
      hue.dark,
    ) +
    path(
      `M44 ${top}H${width - 44}V${bottom}H44Z`,
      paint('h', hue.deep, hue.main, hue.deep),
      edge(gold.main, 4),
    )
  )
}

/** Draws a button with text. */
export const plate = (
  width: number,
  height: number,
  words: string,
  hue: Hue = gold,
  ink = paper.ink,
) =>
  box(3, 7, width - 6, height - 10, height / 2.4, hue.dark) +
  box(3, 3, width - 6, height - 12, height / 2.4, paint('v', hue.light, hue.main, hue.deep)) +
  box(12, 8, width - 24, height * 0.3, height / 6, white, 'opacity=".35"') +
  text(words, width / 2, height / 2 - 3, height * 0.42, { fill: ink, spacing: 2 })

/** Draws the border of a card or banner: two lines, and a diamond in each corner. */
export const frame = (width: number, height: number, colour = gold.main) =>
  box(7, 7, width - 14, height - 14, 18, 'none', edge(colour, 6)) +
  box(17, 17, width - 34, height - 34, 10, 'none', edge(colour, 1.6)) +
  [
    [17, 17],
    [width - 17, 17],
    [17, height - 17],
    [width - 17, height - 17],
  ]
    .map(([x, y]) => path(`M${x} ${y - 11}L${x + 11} ${y}L${x} ${y + 11}L${x - 11} ${y}Z`, colour))
    .join('')

/**
 * Left, top, width and height in the person's own units. The ratio of 0.8 matches the 1 : 1.25
 * shape of `portrait`.
 */
const figureBox = [-90, -220, 1160, 1450]

/** Draws a person into a rectangle. `view` is the visible part of the person's own drawing. */
export const figure = (
  who: Role['who'],
  x: number,
  y: number,
  width: number,
  height: number,
  view = figureBox,
  more = '',
) =>
  `<svg x="${x}" y="${y}" width="${width}" height="${height}" viewBox="${view.join(' ')}" preserveAspectRatio="xMidYMax meet" ${more}>${person(who)}</svg>`

/** SVG filter for a white outline, which keeps dark figures visible on dark backgrounds. */
const sticker = `<filter id="sticker" x="-10%" y="-10%" width="120%" height="120%"><feMorphology in="SourceAlpha" operator="dilate" radius="5" result="wide"/><feFlood flood-color="${paper.light}"/><feComposite in2="wide" operator="in"/><feMerge><feMergeNode/><feMergeNode in="SourceGraphic"/></feMerge></filter>`

/**
 * The margin of 6 at the left, right and top leaves room for the white outline, which is 5 wide.
 * The figure stands on the lower edge, where there is no margin.
 */
export const portrait = (file: string, role: Role, width = 320): Picture => {
  // Rounded so that the picture has whole pixels: 320 gives 400.
  const height = Math.round(width * 1.25)
  return {
    path: file,
    width,
    height,
    colours: 128,
    svg: sheet(
      width,
      height,
      `${sticker}<g filter="url(#sticker)">${figure(role.who, 6, 6, width - 12, height - 6)}</g>`,
    ),
  }
}

/**
 * Shifts the hue one step darker, so that the light gold sign stands out. The inner viewport
 * scales the 100 x 100 disc to `size`.
 */
const medallion = (role: Role, x: number, y: number, size: number) =>
  `<svg x="${x}" y="${y}" width="${size}" height="${size}" viewBox="0 0 100 100">${disc({ ...role.hue, main: role.hue.deep, deep: role.hue.dark }, icon(role.sign, 50, 50, 62, gold.light))}</svg>`

/**
 * `hue.light` must have six hex digits, because the glow appends its opacity. The rays are as long
 * as the card is high, enough to pass its corners at the sizes used here.
 */
const cardGround = (hue: Hue, width: number, height: number) =>
  box(0, 0, width, height, 0, paint('v', hue.dark, hue.deep, hue.main)) +
  `<g opacity=".16">${rays(width / 2, height * 0.46, height, 14, hue.light)}</g>` +
  circle(width / 2, height * 0.48, width * 0.44, paint('r', `${hue.light}cc`, `${hue.light}00`))

/**
 * The shade over the lowest 18 percent comes after the figure, so the legs fade into the ground.
 * Frame and medallion follow and stay clear of it.
 */
export const roleCard = (file: string, role: Role, width = 360, height = 480): Picture => ({
  path: file,
  width,
  height,
  svg: sheet(
    width,
    height,
    cardGround(role.hue, width, height) +
      figure(role.who, 12, 40, width - 24, height - 46) +
      path(
        `M0 ${height}V${height * 0.82}H${width}V${height}Z`,
        paint('v', `${role.hue.dark}00`, `${role.hue.dark}cc`),
      ) +
      frame(width, height) +
      medallion(role, 16, 16, 92),
  ),
})

/** A square picture of a role's head and shoulders, without the role's name. */
export const roleTile = (file: string, role: Role, size = 220): Picture => ({
  path: file,
  width: size,
  height: size,
  colours: 128,
  svg: sheet(
    size,
    size,
    `<clipPath id="round"><rect x="6" y="6" width="${size - 12}" height="${size - 12}" rx="34"/></clipPath>` +
      box(2, 2, size - 4, size - 4, 38, gold.main) +
      `<g clip-path="url(#round)">${cardGround(role.hue, size, size)}${figure(role.who, 0, 8, size, size - 8, [-150, -190, 1280, 1240])}</g>` +
      medallion(role, size - 72, size - 72, 66),
  ),
})

/** The role's name, written from top to bottom. */
export const nameColumn = (file: string, role: Role, size = 64): Picture => {
  // Uses the same 1.08 line step as `column`, plus 24 for the 8 above the first letter and 16
  // below the last. Three letters of 64 give 231.36, rounded to 231.
  const height = Math.round(role.name.length * size * 1.08 + 24)
  const width = size + 28
  // The outline has a fixed width of 11 and doesn't follow `size`, unlike the one in `title`.
  const style = {
    font: 'serif',
    edge: role.hue.dark,
    edgeWidth: 11,
    fill: paint('v', white, role.hue.light),
  } as const
  return {
    path: file,
    width,
    height,
    colours: 64,
    svg: sheet(width, height, column(role.name, width / 2, 8, size, style)),
  }
}

/** Draws a wide, bright background with rounded corners, and `inner` on it. */
export const stage = (width: number, height: number, hue: Hue, inner: string, radius = 28) =>
  `<clipPath id="stage"><rect width="${width}" height="${height}" rx="${radius}"/></clipPath><g clip-path="url(#stage)">` +
  box(0, 0, width, height, 0, paint('d', hue.deep, hue.main)) +
  `<g opacity=".14">${rays(width * 0.7, height * 0.5, width, 16, white)}</g>` +
  inner +
  '</g>'

/** Draws the top sector of a wheel of 600 x 600 with `count` sectors. */
export const wheelSector = (count: number, fill: string, rim: string) => {
  // Half the width and the height of the sector's outer corners, measured from the centre. With 8
  // sectors the half angle is 22.5 degrees, which gives about 98.7 and 238.4. `count` must be at
  // least 2: the arc is always the short one, and a single sector would have no width. It should
  // equal the number of sectors passed to `prizeWheel`, which rotates them by 360 / length.
  const [x, y] = [258 * Math.sin(Math.PI / count), 258 * Math.cos(Math.PI / count)]
  return path(
    `M300 300L${300 - x} ${300 - y}A258 258 0 0 1 ${300 + x} ${300 - y}Z`,
    fill,
    edge(rim, 4),
  )
}

/** Draws a wheel of prizes. Each sector is drawn at the top, then rotated clockwise. */
export const prizeWheel = (sectors: readonly string[], rim: Hue, lamp: string) =>
  circle(300, 300, 298, line) +
  circle(300, 300, 294, paint('v', rim.light, rim.deep)) +
  circle(300, 300, 262, line) +
  Array.from({ length: 24 }, (_, i) => {
    // Lamps are 15 degrees apart, starting half a step in, at 7.5 degrees.
    const angle = ((i + 0.5) * Math.PI) / 12
    // Radius 278 is halfway between the inner edge of the rim, 262, and its outer edge, 294.
    const [x, y] = [300 + 278 * Math.cos(angle), 300 + 278 * Math.sin(angle)]
    return circle(x, y, 8, i % 2 ? white : lamp)
  }).join('') +
  sectors
    .map((body, i) => `<g transform="rotate(${(360 / sectors.length) * i} 300 300)">${body}</g>`)
    .join('')
