/*
 * Builds one finished SVG picture as a constant when the module loads. Small helpers return SVG
 * fragments, and `saloon` joins them from back to front, so their order in the string decides what
 * covers what. `sheet` then scans the joined text for the gradients named by `paint` and defines
 * them. The random generator starts from a fixed seed, which keeps the brick pattern the same in
 * each run.
 */
import { gold } from './palette'
import { box, circle, seededRandom, edge, icon, paint, path, sheet } from './svg'

/**
 * Background of the card room, 750 x 1624: a dim wall behind the opponents, and below it a table
 * down to the player's hand. Played cards lie in the middle of the table (`pile`).
 */
const width = 750
const height = 1624
const pile = { x: 375, y: 872 }

/**
 * The order of the three random calls is part of the picture. Rows run from 0 to 8, and odd rows
 * shift by 70. Two bricks may land on the same spot, where their faint whites add up.
 */
const bricks = (random: ReturnType<typeof seededRandom>) =>
  Array.from({ length: 42 }, () => {
    const row = Math.floor(random(0, 9))
    const x = Math.floor(random(-1, 6)) * 150 + (row % 2) * 70
    const light = random(0.02, 0.06).toFixed(3)
    return box(x, 20 + row * 66, 136, 54, 8, '#ffffff', `opacity="${light}"`)
  }).join('')

const bottles = ['brandy-bottle', 'round-bottom-flask', 'wine-bottle', 'beer-stein']
const shelf = (x: number, y: number, first: number) =>
  Array.from({ length: 5 }, (_, i) =>
    icon(
      bottles[(first + i) % bottles.length],
      x + 26 + i * 44,
      y - 28,
      56,
      '#120904',
      'opacity=".5"',
    ),
  ).join('') + box(x - 6, y, 236, 12, 4, '#140a05', 'opacity=".75"')

const lamp =
  path('M375 0V34', 'none', edge('#140a05', 7)) +
  path(
    'M317 84Q322 30 375 30Q428 30 433 84Z',
    paint('h', '#5a3517', '#c98f45', '#5a3517'),
    edge('#140a05', 5),
  ) +
  `<ellipse cx="375" cy="84" rx="58" ry="8" fill="#fff0c4" stroke="#140a05" stroke-width="4"/>`

/**
 * Leaves the tag open, so the caller must add its own attributes and close it. A negative `grow`
 * shrinks both radii, which gives the inner rings.
 */
const table = (grow: number) => `<ellipse cx="375" cy="1400" rx="${622 + grow}" ry="${1004 + grow}"`

const suits = (['clubs', 'hearts', 'spades', 'diamonds'] as const)
  .map((suit, i) => {
    // Turns the index into radians: the first suit is at -138 degrees, near 213, 726, and the
    // others follow in steps of 90 degrees.
    const angle = ((i * 90 - 138) * Math.PI) / 180
    const [x, y] = [pile.x + 218 * Math.cos(angle), pile.y + 218 * Math.sin(angle)]
    return icon(suit, x, y, 40, gold.main, 'opacity=".3"')
  })
  .join('')

export const saloon = sheet(
  width,
  height,
  box(0, 0, width, height, 0, paint('v', '#4b2c18', '#3a2011', '#1c0e07')) +
    bricks(seededRandom(6)) +
    shelf(-20, 196, 1) +
    shelf(540, 196, 3) +
    shelf(-20, 340, 0) +
    shelf(540, 340, 2) +
    circle(375, 110, 420, paint('r', '#ffb45a66', '#ffb45a22', '#ffb45a00')) +
    lamp +
    `${table(12)} fill="#00000066"/>` +
    `${table(0)} fill="${paint('h', '#6b3b1c', '#b9713a', '#d08a4a', '#b9713a', '#6b3b1c')}" stroke="#170b05" stroke-width="6"/>` +
    `${table(-13)} fill="none" stroke="#e8a868" stroke-opacity=".45" stroke-width="4"/>` +
    `${table(-44)} fill="#123f2f" stroke="#170b05" stroke-width="6"/>` +
    `<clipPath id="felt">${table(-47)}/></clipPath><g clip-path="url(#felt)">` +
    circle(
      pile.x,
      pile.y - 60,
      820,
      paint('r', '#4a9a6e', '#2f7a56', '#1d5a40', '#0e3328', '#0a1f20'),
    ) +
    `${table(-52)} fill="none" stroke="#00000055" stroke-width="26"/>` +
    `${table(-82)} fill="none" stroke="${gold.main}" stroke-opacity=".4" stroke-width="3"/>` +
    circle(pile.x, pile.y, 238, 'none', `${edge(gold.main, 3)} stroke-opacity=".34"`) +
    circle(pile.x, pile.y, 226, 'none', `${edge(gold.main, 1.5)} stroke-opacity=".3"`) +
    suits +
    '</g>' +
    box(0, 1180, width, 444, 0, paint('v', '#0a142000', '#0a142088', '#0a0c1cf0')),
)
