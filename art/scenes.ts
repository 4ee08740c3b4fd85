/*
 * Draws two kinds of full-screen background, open country and tavern rooms, from plain
 * descriptions of colours and icon names. Both builders append SVG fragments to one string from
 * back to front, so moving a step changes what hides what. Each call creates one seeded generator
 * and shares it between its steps; an extra random call therefore changes the random shapes drawn
 * after it. Colours used in gradients must be lower-case hex, because `sheet` finds gradients with
 * a pattern that accepts nothing else.
 */
import { box, circle, seededRandom, edge, icon, paint, path, sheet } from './svg'
import { gold } from './palette'

/**
 * Backgrounds, 750 x 1624. Names, mission shields and game log cover the part above `horizon`, so
 * it normally has no bright spots or hard edges. Moon and skyline are between seats and buttons.
 */
const width = 750
const height = 1624
const horizon = 1250

/**
 * The optional parts are left out when missing. `sky` needs at least two colours, since the
 * gradient divides by their number minus one. The skyline needs at least two hills, because it is
 * drawn together with the second one.
 */
interface Landscape {
  sky: string[]
  stars?: number
  /**
   * `halo` must have six hex digits, because two digits of opacity are appended to it.
   */
  moon?: { x: number; y: number; r: number; colour: string; halo: string }
  /** Colours of the hills, from far to near; the last one is the foreground. */
  hills: string[]
  /** Silhouettes on the horizon: icon, x, size, and how far the icon sinks into the hill. */
  skyline?: [name: string, x: number, size: number, y: number][]
  /** Colours of snow-capped mountains behind the hills. */
  peaks?: [rock: string, snow: string]
  /**
   * Icon name; trees grow from the third hill onwards.
   */
  tree?: string
  /**
   * Fill colour of the lit windows, used only where there is a skyline.
   */
  windows?: string
  lanterns?: string
  fireflies?: string
  seed: number
}

/**
 * Uses four random numbers per star. In `hall` the same spread of 750 x 900 is cut off by the
 * window's own small viewport, so only part of the 40 stars show.
 */
const stars = (count: number, random: ReturnType<typeof seededRandom>, colour = '#fff') =>
  Array.from({ length: count }, () =>
    circle(
      random(0, width),
      random(0, 900),
      random(0.8, 2),
      colour,
      `opacity="${random(0.15, 0.5).toFixed(2)}"`,
    ),
  ).join('')

/**
 * Returns path data for a ridge that runs from -75 to 825, past both sides of the picture, and is
 * closed along the bottom edge.
 */
function hill(y: number, swing: number, random: ReturnType<typeof seededRandom>) {
  const points = Array.from({ length: 7 }, (_, i) => [i * 150 - 75, y + random(-swing, swing)])
  // After `slice(1)`, `points[i]` is the point before the current one. Both control points keep
  // the height of their own end, so the curve is level at each point and the pieces join without a
  // kink.
  const curve = points
    .slice(1)
    .map(([px, py], i) => `C${points[i][0] + 75} ${points[i][1]} ${px - 75} ${py} ${px} ${py}`)
    .join('')
  return `M${points[0].join(' ')}${curve}V${height}H-75Z`
}

/** Draws a paper lantern. */
const lantern = (x: number, y: number, size: number, colour = gold.main) =>
  circle(x, y + size / 2, size * 2.6, paint('r', `${colour}66`, `${colour}00`)) +
  box(
    x - size * 0.42,
    y,
    size * 0.84,
    size,
    size * 0.34,
    paint('h', '#a8432a', colour, '#fff3c9', colour, '#a8432a'),
  ) +
  box(x - size * 0.22, y - size * 0.1, size * 0.44, size * 0.14, 3, '#4d220c') +
  box(x - size * 0.22, y + size * 0.96, size * 0.44, size * 0.14, 3, '#4d220c') +
  path(`M${x} ${y + size * 1.1}V${y + size * 1.5}`, 'none', edge('#a8432a', size * 0.08))

export function landscape(view: Landscape) {
  const random = seededRandom(view.seed)
  const { moon, hills } = view
  // Four hills give 314 / 4 = 78.5, with ridges near 1250, 1328, 1407 and 1485. The 60 keeps some
  // extra ground below the last ridge.
  const step = (height - horizon - 60) / hills.length
  let body = box(0, 0, width, height, 0, paint('v', ...view.sky)) + stars(view.stars ?? 0, random)
  if (moon)
    body +=
      circle(moon.x, moon.y, moon.r * 4.2, paint('r', `${moon.halo}66`, `${moon.halo}00`)) +
      circle(moon.x, moon.y, moon.r, moon.colour) +
      circle(
        moon.x - moon.r * 0.3,
        moon.y - moon.r * 0.2,
        moon.r * 0.18,
        moon.halo,
        'opacity=".35"',
      ) +
      circle(
        moon.x + moon.r * 0.3,
        moon.y + moon.r * 0.35,
        moon.r * 0.26,
        moon.halo,
        'opacity=".3"',
      )
  if (view.peaks)
    for (const [x, y, half] of [
      [640, 1215, 230],
      [230, 1178, 260],
      [430, 1205, 210],
    ])
      body +=
        path(`M${x - half} 1400L${x} ${y}L${x + half} 1400Z`, paint('v', view.peaks[0], hills[0])) +
        path(
          `M${x} ${y}L${x + half * 0.34} ${y + 85}L${x + half * 0.14} ${y + 62}L${x} ${y + 92}L${x - half * 0.16} ${y + 58}L${x - half * 0.3} ${y + 75}Z`,
          view.peaks[1],
        )
  hills.forEach((colour, i) => {
    const y = horizon + i * step
    if (i === 1)
      for (const [name, x, size, lift] of view.skyline ?? []) {
        // Drawn before the second hill, which hides the foot, and in that hill's colour, so both
        // merge into one silhouette. The icon's lower edge is at `y + lift`; the ridge can dip 30
        // below `y`, so a small lift may leave the foot uncovered.
        body += icon(name, x, y - size / 2 + lift, size, hills[1])
        if (view.windows)
          for (let k = 0; k < 6; k++)
            body += box(
              x + random(-0.3, 0.3) * size,
              y + lift - random(0.12, 0.45) * size,
              5,
              8,
              2,
              view.windows,
            )
      }
    // Nearer ridges are flatter: the swing is 34, then 30, then 26. The last hill has no next
    // colour and repeats its own, which still gives the gradient two stops.
    body += path(
      hill(y, 34 - i * 4, random),
      paint('v', colour, hills[Math.min(i + 1, hills.length - 1)]),
    )
    if (view.tree && i > 1)
      for (let k = 0; k < 9; k++) {
        // Trees grow by 24 per hill to look nearer: 138 to 188 on the third hill.
        const size = random(90, 140) + i * 24
        // Odd trees go to the left edge and even ones to the right, which leaves the middle open.
        const x = k % 2 ? random(-20, 200) : random(560, 770)
        body += icon(view.tree, x, y - size * 0.3 + random(0, 60), size, hills[i])
      }
  })
  if (view.fireflies)
    for (let i = 0; i < 34; i++) {
      const [x, y, r] = [random(0, width), random(horizon - 40, height), random(2, 4.5)]
      body +=
        circle(x, y, r * 4, paint('r', `${view.fireflies}88`, `${view.fireflies}00`)) +
        circle(x, y, r, view.fireflies)
    }
  if (view.lanterns)
    body += [
      [62, 1196, 42],
      [150, 1236, 30],
      [690, 1190, 44],
      [596, 1226, 30],
    ]
      .map(([x, y, size]) => lantern(x, y, size, view.lanterns))
      .join('')
  return sheet(width, height, body)
}

/**
 * `wall`, `glass` and `floor` need at least two colours: they become gradients, and the second
 * wall and glass colours are also used alone. `beam`, `light`, `bunting` and those second colours
 * get opacity digits appended, so they must have six hex digits.
 */
interface Hall {
  wall: string[]
  beam: string
  /** Colours of the view through the large window, from top to bottom. */
  glass: string[]
  emblem: string
  light: string
  floor: string[]
  /**
   * Colour of the middle of the table top, then of its rim and side.
   */
  table?: string[]
  shelf?: string[]
  /**
   * Colours of the lamps on two garlands, which replace the lanterns. They repeat in order when
   * there are fewer than 11.
   */
  bunting?: string[]
  /** Whether no seats cover the picture: then the window and lanterns are bright. */
  empty?: boolean
  seed: number
}

/** Draws lanterns that hang from the top edge. */
const hanging = (colour: string) =>
  [
    [92, 250, 60],
    [658, 250, 60],
    [20, 120, 44],
    [735, 130, 44],
  ]
    .map(
      ([x, y, size]) =>
        path(`M${x} 0V${y}`, 'none', edge('#00000088', 3)) + lantern(x, y, size, colour),
    )
    .join('')

/** Darkens the wall, so that names and seats in front of it are readable. */
const veil = ([, wall]: string[]) =>
  box(0, 0, width, 1250, 0, paint('v', `${wall}c4`, `${wall}c4`, `${wall}80`))

const standing = (colour: string) =>
  circle(375, 1330, 620, paint('r', `${colour}44`, `${colour}00`)) +
  lantern(70, 1192, 50, colour) +
  lantern(680, 1192, 50, colour)

/** Draws a room of the tavern, with a window at the top and a table below. */
export function hall(view: Hall) {
  const random = seededRandom(view.seed)
  const frame = edge(view.beam, 16)
  // The curve peaks at (320 + 3 * 120 + 3 * 120 + 320) / 8 = 170, which is why the viewport for
  // the stars starts at y 170 and is 470 high.
  const arch = 'M205 640V320C205 120 545 120 545 320V640Z'
  // About 38 percent of the 80 brick places are filled. An empty place uses one random number and
  // a filled one three, so changing the threshold also moves later bricks and the stars.
  let body =
    box(0, 0, width, height, 0, paint('v', ...view.wall)) +
    Array.from({ length: 16 }, (_, row) =>
      Array.from({ length: 5 }, (_, k) =>
        random() > 0.62
          ? box(
              k * 170 - 60 + (row % 2) * 80 + random(0, 14),
              40 + row * 72,
              150,
              56,
              8,
              '#ffffff',
              `opacity="${random(0.012, 0.045).toFixed(3)}"`,
            )
          : '',
      ).join(''),
    ).join('') +
    path(arch, paint('v', ...view.glass)) +
    `<svg x="205" y="170" width="340" height="470" viewBox="0 0 340 470">${stars(40, random)}</svg>` +
    (view.empty
      ? circle(430, 300, 140, paint('r', '#fff3c966', '#fff3c900')) +
        circle(430, 300, 42, '#fff3c9')
      : '') +
    icon(view.emblem, 375, 560, 250, view.wall[0], 'opacity=".85"') +
    path(`${arch}M375 170V640M205 400H545M205 520H545`, 'none', frame) +
    path(arch, 'none', edge('#ffffff18', 4)) +
    path(
      `M205 640L30 ${height}H720L545 640Z`,
      paint('v', `${view.glass[1]}40`, `${view.glass[1]}00`),
    )
  if (view.shelf)
    for (const x of [24, 596])
      for (const [row, y] of [420, 560, 700].entries()) {
        body += box(x, y, 130, 14, 4, view.beam)
        for (let k = 0; k < 3; k++)
          body += icon(
            view.shelf[(row + k) % view.shelf.length],
            x + 25 + k * 40,
            y - 26,
            54,
            '#00000070',
          )
      }
  body +=
    box(0, 0, 34, height, 0, paint('h', view.beam, `${view.beam}aa`)) +
    box(716, 0, 34, height, 0, paint('h', `${view.beam}aa`, view.beam))
  // Covers the lower ends of the wall, the side beams and the light that falls from the window.
  body += path(`M0 1250H${width}V${height}H0Z`, paint('v', ...view.floor))
  // The upper ends are pulled towards the middle to suggest depth: a board that ends at -700 below
  // starts at about -109.
  for (const x of [-700, -420, -180, 40, 250, 500, 710, 930, 1170, 1450])
    body += path(`M${375 + (x - 375) * 0.45} 1250L${x} ${height}`, 'none', edge('#00000040', 5))
  if (view.table)
    body +=
      '<ellipse cx="375" cy="1580" rx="470" ry="190" fill="#00000055"/>' +
      `<ellipse cx="375" cy="1560" rx="450" ry="170" fill="${view.table[1]}"/>` +
      `<ellipse cx="375" cy="1540" rx="450" ry="170" fill="${paint('r', view.table[0], view.table[1])}"/>` +
      `<ellipse cx="375" cy="1540" rx="400" ry="145" fill="none" stroke="${view.light}" stroke-opacity=".4" stroke-width="5"/>`
  // Comes after the window and shelves but before the lights, so it dims the furnishings and
  // leaves lanterns and garlands bright.
  if (!view.empty) body += veil(view.wall)
  if (view.bunting)
    for (const [y, dip] of [
      [30, 25],
      [60, 55],
    ])
      body +=
        path(`M-10 ${y}Q375 ${y + dip * 2} 760 ${y}`, 'none', edge('#00000066', 4)) +
        Array.from({ length: 11 }, (_, i) => {
          const t = (i + 0.5) / 11
          // Same height as the quadratic curve of the string at `t`. The sixth lamp has t = 0.5,
          // so on the lower garland it gets 60 + 55 = 115.
          const py = y + 4 * dip * t * (1 - t)
          return (
            circle(
              t * 750,
              py + 14,
              44,
              paint(
                'r',
                `${view.bunting![i % view.bunting!.length]}88`,
                `${view.bunting![i % view.bunting!.length]}00`,
              ),
            ) + circle(t * 750, py + 14, 11, view.bunting![i % view.bunting!.length])
          )
        }).join('')
  else body += view.empty ? hanging(view.light) : standing(view.light)
  // The shade stays clear up to half its radius, 550, and then darkens. The farthest corner is
  // about 905 from its centre, so the circle covers the whole picture.
  return sheet(
    width,
    height,
    body + circle(375, 800, 1100, paint('r', '#00000000', '#00000000', '#00000066')),
  )
}
