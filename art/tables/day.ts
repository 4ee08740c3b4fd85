/*
 * Draws the pictures stored under day/: states of a list or payment, badges for the first three
 * places, a crown, a row of lanterns and a sheet of rays. Helpers supply the repeated layouts, and
 * the exported list calls them with icons and colours.
 */
import { gold, lilac, line, steel, white, type Hue } from '../palette'
import { small } from '../shapes'
import { box, circle, edge, icon, paint, path, rays, sheet, text, type Picture } from '../svg'

/** Picture for a list that is empty or failed to load, or for the result of a payment. */
const state = (name: string, body: string): Picture => ({
  path: `day/${name}.png`,
  width: 400,
  height: 320,
  svg: sheet(400, 320, '<ellipse cx="200" cy="276" rx="180" ry="30" fill="#e2d9fb"/>' + body),
})

/**
 * Draws the icon twice, the thick dark copy first, so that only its rim shows around the coloured
 * one. Both copies need the same centre and size. The centre 200, 160 is the middle of the 400 x
 * 320 sheet in `state`.
 */
const outlined = (name: string, fill: string, size = 230) =>
  icon(name, 200, 160, size, line, edge(line, 34)) + icon(name, 200, 160, size, fill)

/**
 * Place and medal colours. The place is a string because it goes into both the file name and the
 * lettering: '1' gives day/place1.png.
 */
const places: readonly [string, Hue][] = [
  ['1', gold],
  ['2', steel],
  ['3', { light: '#ffd9b0', main: '#e39355', deep: '#a9561f', dark: '#4d220c' }],
]

/**
 * Lantern on a cord from the top edge; `x` is its middle, `y` the top of its body and `size` the
 * body's height.
 */
const lantern = (x: number, y: number, size: number) => {
  const [width, height] = [size * 0.62, size]
  // For 58, 92, 54 the body is about 33.5 wide, and the glow has its centre at y = 119 and a
  // radius of 81, so the sheet's left edge cuts it. The caps are 5 wider on each side and overlap
  // both ends.
  return (
    path(`M${x} 0V${y}`, 'none', edge('#120c22', 3)) +
    circle(x, y + height / 2, size * 1.5, paint('r', '#f3c9694d', '#f3c96900')) +
    box(x - width / 2, y, width, height, 8, paint('v', gold.light, gold.main)) +
    box(x - width / 2 - 5, y - 5, width + 10, 10, 3, '#4a2c1a') +
    box(x - width / 2 - 5, y + height - 5, width + 10, 10, 3, '#4a2c1a')
  )
}

/**
 * The lanterns mirror each other around the middle of the sheet: 58 + 692 = 152 + 598 = 750. The
 * rays have a radius of 620, more than the 530 from the centre to a corner, so they run off the
 * sheet on all sides.
 */
export const day: Picture[] = [
  state(
    'empty',
    outlined('barn-owl', paint('v', white, lilac.light, lilac.main)) +
      text('z', 316, 96, 44, { fill: lilac.main }) +
      text('Z', 348, 52, 58, { fill: lilac.main }),
  ),
  state('failed', outlined('old-lantern', paint('v', steel.light, steel.main))),
  state('paid', outlined('open-treasure-chest', paint('v', gold.light, gold.main, gold.deep))),
  state('unpaid', outlined('locked-chest', paint('v', steel.light, steel.main))),
  ...places.map(([place, hue]) =>
    small(
      `day/place${place}.png`,
      icon('laurels', 50, 50, 92, line, edge(line, 36)) +
        icon('laurels', 50, 50, 92, paint('v', hue.light, hue.main, hue.deep)) +
        circle(50, 46, 22, paint('v', hue.light, hue.main), edge(line, 4)) +
        text(place, 50, 46, 30, { edgeWidth: 6 }),
      120,
    ),
  ),
  small(
    'day/crown.png',
    icon('queen-crown', 50, 50, 92, line, edge(line, 40)) +
      icon('queen-crown', 50, 50, 92, paint('v', gold.light, gold.main, gold.deep)),
    120,
  ),
  {
    path: 'day/lanterns.png',
    width: 750,
    height: 220,
    svg: sheet(
      750,
      220,
      lantern(58, 92, 54) + lantern(152, 20, 36) + lantern(598, 20, 36) + lantern(692, 92, 54),
    ),
  },
  {
    path: 'day/rays.png',
    width: 750,
    height: 750,
    colours: 32,
    svg: sheet(750, 750, rays(375, 375, 620, 22, white)),
  },
]
