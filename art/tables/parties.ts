/*
 * Composes covers for party rooms from a background, a few icons and one or two invented people,
 * and adds two dialog icons. Square covers show one person on a lit or a dim ground; wide ones
 * show a pair under a string of lamps. People are described in place by numbered hair and eyes,
 * clothes and colours, and do not come from the role table. The two layouts share the icon painter
 * and the framing of the figures.
 */
import { amber, gold, good, leaf, line, lilac, night, rose, sky, white, type Hue } from '../palette'
import type { Person } from '../people'
import { disc, figure, sign, small } from '../shapes'
import {
  box,
  circle,
  seededRandom,
  edge,
  icon,
  paint,
  path,
  rays,
  sheet,
  type Picture,
} from '../svg'

/**
 * Used twice for a square cover: as its default size and by the callers for the background. A
 * cover with another size needs a background drawn at that same size.
 */
const side = 520
/**
 * Framing handed to figure by both cover and pair, so a change here affects the people in square
 * and wide covers alike.
 */
const close = [-40, 40, 1030, 1030]

/**
 * The coordinates are pixels of the finished cover. Whether a fill is given also chooses the
 * style: with one the icon is a bright object, without one a faint white decoration.
 */
type Sign = [name: string, x: number, y: number, size: number, fill?: string]

/**
 * A filled icon is drawn twice. The first pass has a dark outline 26 wide, but a stroke is centred
 * on the shape's edge, so its inner half eats into the icon; the second pass, without the outline,
 * restores the full shape and leaves only the outer half visible. List order is painting order.
 */
const signs = (list: Sign[]) =>
  list
    .map(([name, x, y, size, fill]) =>
      fill
        ? icon(name, x, y, size, fill, edge(night.deep, 26)) + icon(name, x, y, size, fill)
        : icon(name, x, y, size, white, 'opacity=".38"'),
    )
    .join('')

/**
 * Daytime counterpart of dim: a diagonal gradient with rays from a point a little above the
 * middle, (520, 261) on a cover of 1040 by 580. The opacity sits on the group, so rays that
 * overlap do not become brighter there.
 */
const lit = (width: number, height: number, hue: Hue) =>
  box(0, 0, width, height, 0, paint('d', hue.deep, hue.main)) +
  `<g opacity=".16">${rays(width / 2, height * 0.45, width, 18, white)}</g>`

/** Draws an evening background with small floating lights. */
const dim = (width: number, height: number, hue: Hue) => {
  // A seeded generator makes the same lights on each run, so the files do not change without
  // reason. Only the length of the colour string enters the seed, not the colour: two hues whose
  // strings are equally long get the same pattern at the same width. Each light draws x, y and
  // radius in that order, so another call in between would shift all the lights after it.
  const random = seededRandom(hue.main.length + width)
  return (
    box(0, 0, width, height, 0, paint('d', hue.dark, hue.deep, hue.main)) +
    Array.from({ length: 26 }, () =>
      circle(random(0, width), random(0, height), random(2, 7), white, 'opacity=".4"'),
    ).join('')
  )
}

/**
 * The wire is a quadratic curve from (0, 34) to (width, 34) with its control point at half the
 * width and a height of 120. The lamps repeat these numbers in their own formula, so both must be
 * changed together.
 */
const lamps = (width: number) =>
  path(`M0 34Q${width / 2} 120 ${width} 34`, 'none', edge(night.deep, 4)) +
  [0.08, 0.22, 0.36, 0.5, 0.64, 0.78, 0.92]
    .map((at, i) => {
      // Point of the wire's curve at the fraction given. The control point is midway, so x grows
      // evenly, and 86 is the control's distance below the ends (120 - 34). At 0.5 on a width of
      // 1040 this gives (520, 77): the wire sinks only half as far as its control point. Bulbs
      // hang 6 below it, each a fading glow under a solid dot, in three colours that repeat.
      const [x, y] = [width * at, 34 + 86 * 2 * at * (1 - at)]
      const colour = ['#ffd773', '#ffb3d0', '#8fe6ff'][i % 3]
      return (
        circle(x, y + 6, 26, paint('r', `${colour}cc`, `${colour}00`)) + circle(x, y + 6, 9, colour)
      )
    })
    .join('')

/** Cover of a party room. The person's head is high up: the room's name covers the lower third. */
const cover = (name: string, ground: string, who: Person, list: Sign[], size = side): Picture => ({
  path: `static1/home/party_${name}.jpg`,
  width: size,
  height: size,
  svg: sheet(size, size, ground + signs(list) + figure(who, 0, 0, size, size, close)),
})

/**
 * Needs exactly two people. They cover 140 to 700 and 470 to 1030, so the right one stands in
 * front where they overlap. Icons are painted last, in front of the people, whereas cover paints
 * them behind its person. That is why the microphone of the singers, at x = 560 in the overlap,
 * stays visible; a large icon placed near a face would hide it.
 */
const pair = (name: string, hue: Hue, [left, right]: Person[], list: Sign[]): Picture => ({
  path: `static1/home/party_${name}.jpg`,
  width: 1040,
  height: 580,
  svg: sheet(
    1040,
    580,
    lit(1040, 580, hue) +
      lamps(1040) +
      figure(left, 140, 20, 560, 560, close) +
      figure(right, 470, 20, 560, 560, close) +
      signs(list),
  ),
})

/** Covers of the permanent party rooms, and icons of dialogs about parties and competitions. */
export const parties: Picture[] = [
  small('static1/home/prize_cup.png', disc(lilac, sign('trophy', gold.light, 60, line)), 264),
  small('static1/home/party_sign.png', disc(rose, sign('party-popper', gold.light, 60, line)), 264),
  pair(
    'songs',
    rose,
    [
      {
        hair: 21,
        hairColour: '#5a2a22',
        eyes: 12,
        mouth: 'happy05',
        blush: true,
        wear: 'robe',
        cloth: { colour: '#8a5a36', shade: '#5d3a20' },
      },
      {
        hair: 18,
        hairColour: '#1b1522',
        eyes: 4,
        glasses: 1,
        mouth: 'happy03',
        wear: 'suit',
        cloth: { colour: '#2f5f9f', shade: '#1b3c70' },
      },
    ],
    [
      ['musical-notes', 90, 240, 130],
      ['musical-notes', 985, 220, 110],
      ['microphone', 560, 330, 150, '#fff1c9'],
    ],
  ),
  cover(
    'radio',
    dim(side, side, lilac),
    {
      hair: 3,
      hairColour: '#262048',
      eyes: 9,
      mouth: 'happy10',
      blush: true,
      wear: 'shirt',
      cloth: { colour: '#3b4a86', shade: '#232c58' },
    },
    [
      ['moon', 425, 90, 110, '#fff1c9'],
      ['coffee-mug', 80, 225, 110, '#ffe3a0'],
    ],
  ),
  cover(
    'riddles',
    lit(side, side, sky),
    {
      hair: 7,
      hairColour: '#8a4326',
      eyes: 2,
      glasses: 5,
      mouth: 'happy02',
      wear: 'suit',
      cloth: { colour: '#2f7d52', shade: '#1d5a3f' },
    },
    [
      ['sea-turtle', 425, 100, 130],
      ['magnifying-glass', 78, 215, 110, '#f4f7ff'],
    ],
  ),
  cover(
    'guitar',
    dim(side, side, amber),
    {
      hair: 9,
      hairColour: '#e0b45c',
      beard: 1,
      eyes: 16,
      wear: 'shirt',
      cloth: { colour: '#46506e', shade: '#2a3148' },
    },
    [['guitar', 82, 215, 150, '#ffd98c']],
  ),
  cover(
    'tea',
    lit(side, side, leaf),
    {
      hair: 26,
      hairColour: '#b5483a',
      eyes: 8,
      flowers: true,
      mouth: 'happy06',
      wear: 'robe',
      cloth: { colour: '#3d6fd1', shade: '#22418c' },
    },
    [
      ['teapot', 420, 105, 120],
      ['cake-slice', 84, 270, 110, '#ffd3e2'],
    ],
  ),
  pair(
    'wedding',
    rose,
    [
      {
        hair: 45,
        hairColour: '#3b2420',
        eyes: 18,
        flowers: true,
        blush: true,
        mouth: 'happy06',
        wear: 'robe',
        cloth: { colour: '#fffdf6', shade: '#d9cfbd', trim: '#ffd3e2' },
      },
      {
        hair: 12,
        hairColour: '#3b2420',
        eyes: 10,
        mouth: 'happy01',
        wear: 'suit',
        cloth: { colour: '#3a3550', shade: '#1d1930', trim: '#e2533f' },
      },
    ],
    [
      ['hearts', 565, 120, 120, '#ff8fb3'],
      ['balloons', 95, 250, 140],
      ['balloons', 980, 240, 120],
    ],
  ),
  cover(
    'films',
    dim(side, side, rose),
    {
      hair: 39,
      hairColour: '#1f1722',
      eyes: 14,
      mouth: 'happy14',
      wear: 'shirt',
      cloth: { colour: '#f3a65a', shade: '#bf6b26' },
    },
    [
      ['film-strip', 430, 105, 120],
      ['popcorn', 80, 245, 120, '#fff1c9'],
    ],
  ),
  cover(
    'study',
    lit(side, side, good),
    {
      hair: 33,
      hairColour: '#7b3f5e',
      eyes: 20,
      glasses: 3,
      mouth: 'happy01',
      wear: 'shirt',
      cloth: { colour: '#57b894', shade: '#2c7d62' },
    },
    [
      ['headphones', 430, 100, 110],
      ['open-book', 84, 270, 110, '#fff6dc'],
    ],
  ),
  cover(
    'stories',
    dim(side, side, good),
    {
      hair: 42,
      hairColour: '#e5c078',
      eyes: 6,
      mouth: 'happy03',
      blush: true,
      wear: 'robe',
      cloth: { colour: '#8d6bd6', shade: '#573a9c' },
    },
    [
      ['night-sleep', 420, 95, 120, '#ffe9ad'],
      ['candle-holder', 82, 235, 110, '#ffe3a0'],
    ],
  ),
]
