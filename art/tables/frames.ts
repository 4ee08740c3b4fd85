/*
 * Builds a still ring and an animation for each avatar frame from one table of designs. The ring
 * is drawn by the same function for both, so they match. In the animation a glow pulses and five
 * copies of a spark circle the ring, each placed by a function of time.
 */
import { evil, gold, leaf, lilac, line, rose, sky, white, type Hue } from '../palette'
import { circle, edge, icon, paint, path, sheet, type Picture } from '../svg'
import type { Layer } from '../svga'

/*
 * Avatar frames of the shop. They cover a portrait whose width is 80% of the frame's. Each has a
 * still picture in frame/ and an animation in svga/.
 */
const side = 300
const middle = side / 2
/**
 * Middle line of the ring. Its dark stroke of 30 covers 111 to 141, so it overlaps the edge of the
 * portrait, at 120, and stays inside the sheet, at 150.
 */
const radius = 126

interface Frame {
  name: string
  hue: Hue
  /** Icon at the bottom of the ring, and icon that flies around the ring. */
  crest: string
  spark: string
}

const designs: Frame[] = [
  { name: 'sqwz', hue: gold, crest: 'queen-crown', spark: 'polar-star' },
  { name: 'moon', hue: lilac, crest: 'moon', spark: 'polar-star' },
  { name: 'flame', hue: evil, crest: 'flame', spark: 'small-fire' },
  { name: 'forest', hue: leaf, crest: 'oak-leaf', spark: 'linden-leaf' },
  { name: 'rose', hue: rose, crest: 'rose', spark: 'hearts' },
  { name: 'frost', hue: sky, crest: 'snowflake-2', spark: 'snowflake-1' },
]

/**
 * The three gems are drawn at the top and turned by -60, 0 and 60 degrees. The crest comes last
 * and covers the ring at the bottom.
 */
const ring = ({ hue, crest }: Frame) =>
  circle(middle, middle, radius, 'none', edge(line, 30)) +
  circle(
    middle,
    middle,
    radius,
    'none',
    edge(paint('d', hue.light, hue.main, hue.deep, hue.main), 22),
  ) +
  circle(middle, middle, radius - 11, 'none', edge(white, 2)) +
  [-150, -90, -30]
    .map(
      (turn) =>
        `<g transform="rotate(${turn + 90} ${middle} ${middle})">${path(`M${middle} 4L${middle + 17} 25L${middle} 46L${middle - 17} 25Z`, paint('v', white, hue.main), edge(line, 5))}</g>`,
    )
    .join('') +
  circle(middle, 268, 30, paint('v', hue.main, hue.dark), edge(line, 5)) +
  circle(middle, 268, 26, 'none', edge(gold.main, 3)) +
  icon(crest, middle, 268, 36, white)

/**
 * The sheet's 44 units must agree with the layer size in `layers`.
 */
const spark = ({ hue, spark: name }: Frame) =>
  sheet(
    44,
    44,
    icon(name, 22, 22, 38, hue.light, edge(hue.dark, 40)) +
      icon(name, 22, 22, 38, paint('v', white, hue.light)),
  )

const shine = ({ hue }: Frame) =>
  sheet(
    side,
    side,
    circle(middle, middle, radius, 'none', `${edge(hue.light, 30)} filter="url(#soft)"`),
  )

function layers(design: Frame): Layer[] {
  const still = sheet(side, side, ring(design))
  const flying = spark(design)
  return [
    {
      svg: shine(design),
      size: side,
      // The opacity swings between 0.1 and 1, with its peak at t = 0.25.
      pose: (t) => ({ x: middle, y: middle, alpha: 0.55 + 0.45 * Math.sin(t * 2 * Math.PI) }),
    },
    { svg: still, size: side, pose: () => ({ x: middle, y: middle }) },
    ...[0, 1, 2, 3, 4].map((i): Layer => ({
      svg: flying,
      size: 44,
      // The poses repeat when t grows by 1, so the animation loops without a jump.
      pose: (t) => {
        // The sparks are 72 degrees apart. At t = 0 spark 1 is at about 189, 270 with a scale of
        // 0.6; the scale pulses three times per round between 0.5 and 1.
        const angle = (t + i / 5) * 2 * Math.PI
        return {
          x: middle + radius * Math.cos(angle),
          y: middle + radius * Math.sin(angle),
          turn: angle,
          scale: 0.75 + 0.25 * Math.sin(angle * 3),
        }
      },
    })),
  ]
}

/**
 * The design's name links the two files, such as static1/frame/moon.png and
 * static1/svga/moon.svga.
 */
export const frames: Picture[] = designs.flatMap((design) => [
  {
    path: `static1/frame/${design.name}.png`,
    width: side,
    height: side,
    colours: 128,
    svg: sheet(side, side, ring(design)),
  },
  {
    path: `static1/svga/${design.name}.svga`,
    width: side,
    height: side,
    svg: '',
    layers: layers(design),
  },
])
