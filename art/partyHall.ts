/*
 * Composes one SVG from back to front: wall, glow, spotlight, sparkles, floor, boards, wires and
 * finally the curtains. The helpers return markup as strings, and their order in the last
 * expression decides what covers what. The curtains come last so that they hide the ends of the
 * light strings.
 */
import { gold } from './palette'
import { box, circle, seededRandom, edge, paint, path, sheet } from './svg'

/**
 * Background of the party room, 750 x 1624: curtains, strings of lights and a spotlight on the
 * host. The part below the curtains is dark and calm, because seats, audience and chat cover it.
 */
const width = 750
const height = 1624
/**
 * Six-digit colours, because wire appends opacity digits to make the glow around each bulb.
 */
const bulbs = ['#ffd86b', '#ff8ab8', '#7fdcff', '#b99cff']

/** Draws a string of lights between two points. */
const wire = (x: number, y: number, length: number, end: number, sag: number, first: number) => {
  // Height of the control point, not of the wire. The curve drops only half of sag: from 60 to 70
  // with sag 130 the control point is at 195 and the middle of the wire at 130.
  const middle = (y + end) / 2 + sag
  const lights = Array.from({ length: 7 }, (_, i) => {
    // Runs from about 0.095 to 0.905, which keeps the seven bulbs equally clear of both ends.
    const t = (i + 0.7) / 7.4
    const px = x + length * t
    // The same quadratic curve as the rope below, so change both together or the bulbs leave the
    // wire. Across, a plain proportion is enough because the control point lies halfway.
    const py = (1 - t) ** 2 * y + 2 * t * (1 - t) * middle + t ** 2 * end
    const colour = bulbs[(first + i) % bulbs.length]
    return (
      circle(px, py + 18, 44, paint('r', `${colour}88`, `${colour}00`)) +
      box(px - 4, py - 2, 8, 12, 2, '#1a0f2e') +
      circle(px, py + 18, 10, colour) +
      circle(px - 3, py + 15, 3, '#ffffffcc')
    )
  }).join('')
  const rope = `M${x} ${y}Q${x + length / 2} ${middle} ${x + length} ${end}`
  return path(rope, 'none', edge('#1a0f2e', 4)) + lights
}

/** Draws the left curtain; the right one is its mirror image. */
const curtain = () => {
  const outline = 'M-4 -4H168C150 120 128 240 52 322Q34 348 44 402Q62 520 44 640H-4Z'
  // The folds draw together towards the tie: the one starting at x 142 ends at about 48, just
  // inside the outline.
  const folds = [22, 52, 84, 116, 142]
    .map((x, i) =>
      path(
        `M${x} -4C${x - 4} 130 ${x * 0.72} 240 ${x * 0.34} 322`,
        'none',
        `${edge(i % 2 ? '#d04a86' : '#5c1440', 9)} stroke-opacity=".55"`,
      ),
    )
    .join('')
  const hem = [12, 28]
    .map((x) =>
      path(`M${x} 350Q${x + 12} 500 ${x} 640`, 'none', `${edge('#5c1440', 6)} stroke-opacity=".6"`),
    )
    .join('')
  // The gold tie goes on last and hides the seam between the upper folds and the hem.
  return (
    path(outline, paint('h', '#7d1c50', '#b52f6d', '#8a2358'), edge('#1a0f2e', 5)) +
    folds +
    hem +
    path('M-4 318Q34 338 66 308L70 334Q36 368 -4 350Z', gold.deep, edge('#1a0f2e', 4)) +
    path('M-4 322Q34 342 62 316', 'none', edge(gold.light, 4))
  )
}

const sparkles = (random: ReturnType<typeof seededRandom>) =>
  Array.from({ length: 26 }, () =>
    circle(
      random(60, 690),
      random(180, 1150),
      random(4, 16),
      '#ffc2d8',
      `opacity="${random(0.04, 0.13).toFixed(2)}"`,
    ),
  ).join('')

/**
 * Boards fan out from 84 apart at the back to 190 at the front edge. The fifth stays upright at x
 * 375, which gives the floor its depth.
 */
const boards = Array.from({ length: 9 }, (_, i) =>
  path(
    `M${375 + (i - 4) * 84} 1190L${375 + (i - 4) * 190} ${height}`,
    'none',
    `${edge('#120824', 4)} stroke-opacity=".5"`,
  ),
).join('')

export const partyHall = sheet(
  width,
  height,
  box(0, 0, width, height, 0, paint('v', '#6e3175', '#5a2a72', '#44205f', '#2c1650', '#1a0d33')) +
    circle(375, 230, 560, paint('r', '#e0709a77', '#b0508833', '#b0508800')) +
    path('M310 -10H440L660 830H90Z', paint('v', '#ffd9b055', '#ffb0c822', '#ffb0c800')) +
    sparkles(seededRandom(11)) +
    box(0, 1190, width, 434, 0, paint('v', '#35195c', '#150a2a')) +
    boards +
    wire(-20, 20, 420, 66, 60, 0) +
    wire(350, 66, 420, 12, 60, 2) +
    wire(60, 60, 640, 70, 130, 1) +
    curtain() +
    `<g transform="translate(${width} 0) scale(-1 1)">${curtain()}</g>`,
)
