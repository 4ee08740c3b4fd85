/*
 * Draws the pages, prize wheels, buttons and lanterns for two festivals. A festival is a record of
 * colours, title and prizes, from which `ground` makes the tall background and `wheel` the
 * matching wheel. The remaining pictures are composed directly in the exported list with shared
 * helpers for lettering, bags and plain sheets. Drawings are strings joined from back to front, so
 * moving a term changes what covers what.
 */
import { amber, evil, gold, leaf, lilac, line, rose, sky, white, type Hue } from '../palette'
import { plate, prizeWheel, ribbon, sign, small, wheelSector } from '../shapes'
import {
  box,
  circle,
  seededRandom,
  edge,
  icon,
  paint,
  path,
  sheet,
  text,
  type Lettering,
  type Picture,
} from '../svg'

/** Colours, title and prizes of one festival's pictures. */
interface Festival {
  /**
   * Start of the file names: `newYear` gives festive/newYear_ground.webp and
   * festive/newYear_wheel.png.
   */
  readonly name: string
  readonly title: string
  /** Colours of the sky, from top to bottom. */
  readonly sky: readonly string[]
  /**
   * Must be a six-digit hex colour, because `ground` appends two alpha digits to it.
   */
  readonly glow: string
  /**
   * Used for the skyline, for the edge of the title and for the words on sectors with an even
   * index.
   */
  readonly dark: string
  readonly skyline: string
  /** Colours of the wheel's sectors, which alternate, and of its lamps. */
  readonly sectors: readonly string[]
  readonly lamp: string
  /** Prizes clockwise from the top. If there are none, the sectors stay empty. */
  readonly prizes: readonly (readonly [name: string, icon: string | Drawing, hue: Hue])[]
}

/** A drawing of 100 x 100, used where no icon fits. */
interface Drawing {
  /**
   * SVG elements without a surrounding svg tag; `wheel` puts them into a group that it moves and
   * scales.
   */
  readonly body: string
}

/**
 * A flaming car. Some points lie slightly outside the 100 units, with x from about -8 to 106, so
 * it needs a little room at the sides.
 */
const racer: Drawing = {
  body:
    path(
      'M24 66C6 68-4 58-8 44C0 50 6 48 8 44C0 34 2 22 10 12C12 24 20 26 24 24C24 16 30 8 38 4C36 18 48 26 54 40Z',
      paint('v', '#ffd25e', '#ff7a2f'),
      edge(line, 4),
    ) +
    path(
      'M8 76C4 62 10 56 26 54L38 42Q42 38 50 38H62Q69 38 74 44L82 54L98 58Q106 61 104 76Z',
      paint('v', '#fff0c4', '#f5b544'),
      edge(line, 4),
    ) +
    path('M38 54L46 45H56V54ZM61 45H64Q68 45 75 54H61Z', '#cdefff', edge(line, 2.5)) +
    path('M24 68C34 60 44 68 54 64C48 72 36 74 24 68Z', '#ff7a2f') +
    [28, 84].map((x) => circle(x, 77, 11, line) + circle(x, 77, 5, '#dfe3ee')).join(''),
}

/**
 * Six prizes make six sectors, and the order here is the order on the wheel. Code that turns the
 * wheel to a prize depends on it.
 */
const newYear: Festival = {
  name: 'newYear',
  title: '新年福袋',
  sky: ['#5a0d1e', '#a52331', '#c7362f', '#7d1a30', '#3f0817', '#2a040f'],
  glow: '#ff8a4d',
  dark: '#5a0d1e',
  skyline: 'pagoda',
  sectors: ['#fff6e4', '#d8403a'],
  lamp: '#ff6a45',
  prizes: [
    ['钻石', 'cut-diamond', sky],
    ['花海城堡', 'castle', lilac],
    ['宝箱', 'open-treasure-chest', leaf],
    ['烈焰跑车', racer, amber],
    ['烟花', 'firework-rocket', sky],
    ['玫瑰', 'rose', rose],
  ],
}

/**
 * Without prizes the wheel gets eight empty sectors in these two light colours.
 */
const lanterns: Festival = {
  name: 'lanterns',
  title: '元宵灯会',
  sky: ['#1b1230', '#3b2a6b', '#6a4bb0', '#3f2a74', '#231646', '#140c28'],
  glow: '#ffb35c',
  dark: '#1b1230',
  skyline: 'temple-gate',
  sectors: ['#fff6e4', '#eadcff'],
  lamp: '#f2719c',
  prizes: [],
}

/**
 * The outline is a fifth of the letter size, 22.4 for the title of 112. The size itself is not
 * part of the result, so callers pass the same number to `text` again.
 */
const letters = (dark: string, size: number): Lettering => ({
  font: 'serif',
  fill: paint('v', white, gold.light, gold.main),
  edge: dark,
  edgeWidth: size * 0.2,
})

/**
 * `x` is the middle of the lantern and `y` the top of its body. The cord and the short string
 * below are drawn before the body, and the tassel last, from y + 108 to y + 154. At x = 48 the
 * body starts at -2, so it just touches the edge of the page.
 */
const lantern = (x: number, y: number) =>
  circle(x, y + 50, 150, paint('r', '#ffb35c66', '#ffb35c00')) +
  path(`M${x} 0V${y}M${x} ${y + 100}V${y + 112}`, 'none', edge('#3d0d1d', 3)) +
  box(x - 50, y, 100, 92, 40, paint('h', '#a3202a', '#f0523d', '#ffb067', '#f0523d', '#a3202a')) +
  [y - 6, y + 86]
    .map((top) => box(x - 27, top, 54, 14, 5, gold.main, edge('#3d0d1d', 3)))
    .join('') +
  path(`M${x - 11} ${y + 108}h22l5 46h-32Z`, '#d8403a', edge('#3d0d1d', 3))

const firework = (x: number, y: number, size: number, colour: string) =>
  Array.from({ length: 14 }, (_, i) => {
    // Direction of a ray as a unit vector; 14 steps of 180 / 7 degrees make a full circle.
    const [dx, dy] = [Math.cos((i * Math.PI) / 7), Math.sin((i * Math.PI) / 7)]
    // Every second ray is shorter. With size 70 the rays start at 21 and end at 70 or 56, and
    // their dots sit 14 further out, at 84 or 70.
    const far = size * (i % 2 ? 0.8 : 1)
    return (
      path(
        `M${x + dx * size * 0.3} ${y + dy * size * 0.3}L${x + dx * far} ${y + dy * far}`,
        'none',
        edge(colour, 3),
      ) + circle(x + dx * (far + 14), y + dy * (far + 14), 4, white)
    )
  }).join('')

/** Background of a festival's page: title at the top, a glow behind the wheel, a skyline below. */
const ground = ({ name, title, sky: colours, glow, dark, skyline }: Festival): Picture => {
  // The seed is the same in each call, so both festivals get the same pattern of flakes.
  const random = seededRandom(7)
  const flakes = Array.from({ length: 70 }, () =>
    circle(random(0, 750), random(0, 1624), random(1.5, 5), white, 'opacity=".5"'),
  )
  // Both towers reach down to y = 1025, for example 900 + 250 / 2. The hills drawn after them
  // start higher up, so they hide the feet of the towers.
  const towers = [
    [96, 900, 250],
    [664, 880, 290],
  ].map(([x, y, size]) => icon(skyline, x, y, size, dark))
  // The two hills take their colours from `colours[3]` and `colours[4]`, so a festival's sky needs
  // at least five entries. The lanterns and the title come last to stay clear of the flakes.
  return {
    path: `festive/${name}_ground.webp`,
    width: 750,
    height: 1624,
    svg: sheet(
      750,
      1624,
      box(0, 0, 750, 1624, 0, paint('v', ...colours)) +
        circle(375, 592, 470, paint('r', `${glow}cc`, `${glow}88`, `${glow}00`)) +
        firework(104, 320, 70, gold.main) +
        firework(632, 306, 62, '#ff8fa8') +
        towers.join('') +
        path('M0 990Q190 930 380 985T750 960V1624H0Z', colours[3]) +
        path('M0 1075Q240 1010 470 1062T750 1040V1624H0Z', colours[4]) +
        flakes.join('') +
        lantern(48, 112) +
        lantern(702, 112) +
        text(title, 375, 152, 112, letters(dark, 112)),
    ),
  }
}

const wheel = ({ name, sectors, dark, prizes, lamp }: Festival): Picture => {
  // An empty list has length 0, which is falsy, so the wheel falls back to eight sectors.
  const count = prizes.length || 8
  const parts = Array.from({ length: count }, (_, i) => {
    // The colours alternate by index. An even number of sectors is needed, or the first and the
    // last, which are neighbours, would have the same colour.
    const sector = wheelSector(count, sectors[i % 2], gold.main)
    // Has to come before the next line, which would throw when it takes apart a missing prize.
    if (!prizes[i]) return sector
    const [words, glyph, hue] = prizes[i]
    // Each prize is drawn at the top of the wheel, around x = 300, whatever its index; bringing
    // the sectors into place is left to `prizeWheel`. Words are white on odd sectors, so the
    // second sector colour should be a strong one. A drawing scaled by 1.04 is 104 units wide,
    // like an icon, and its middle lands at 299, 152.
    return (
      sector +
      text(words, 300, 76, 28, { fill: i % 2 ? white : dark }) +
      (typeof glyph === 'string'
        ? icon(glyph, 300, 152, 104, line, edge(line, 34)) +
          icon(glyph, 300, 152, 104, paint('v', hue.light, hue.main))
        : `<g transform="translate(247 100) scale(1.04)">${glyph.body}</g>`)
    )
  })
  return {
    path: `festive/${name}_wheel.png`,
    width: 600,
    height: 600,
    svg: sheet(600, 600, prizeWheel(parts, gold, lamp)),
  }
}

/** Button in the middle of the wheel, with `word` on it and a tip that points up. */
const pointer = (name: string, word: string, size: number, hue: Hue): Picture => ({
  path: `festive/${name}.png`,
  width: 170,
  height: 200,
  svg: sheet(
    170,
    200,
    path('M85 2L116 62H54Z', gold.light, edge(hue.dark, 5)) +
      circle(85, 110, 76, paint('v', gold.light, gold.deep), edge(hue.dark, 5)) +
      circle(85, 110, 55, paint('v', hue.main, hue.deep), edge(hue.dark, 4)) +
      text(word, 85, 108, size, letters(hue.dark, size)),
  ),
})

/**
 * The body is painted twice: first with an outline, then with a gradient over it that covers the
 * inner half of that outline. `behind` comes first, so the bag overlaps whatever is passed in.
 */
const bag = (hue: Hue, behind = '') =>
  behind +
  path('M33 8L42 13L50 8L58 13L67 8L64 30H36Z', paint('v', hue.light, hue.main), edge(line, 3)) +
  path('M38 34C12 46 8 94 28 94H72C92 94 88 46 62 34Z', hue.main, edge(line, 3)) +
  path('M38 34C12 46 8 94 28 94H72C92 94 88 46 62 34Z', paint('v', hue.main, hue.deep)) +
  box(33, 27, 34, 9, 4, gold.main, edge(line, 2.5)) +
  circle(50, 66, 15, gold.light, edge(line, 2.5)) +
  text('福', 50, 65.5, 18, { font: 'serif', fill: hue.dark })

/**
 * A rose and a diamond for the left and right of the bag's neck. Their lower parts disappear
 * behind the bag, which starts to widen at y = 34.
 */
const gifts =
  icon('rose', 27, 24, 36, line, edge(line, 50)) +
  icon('rose', 27, 24, 36, rose.main) +
  icon('cut-diamond', 76, 24, 34, line, edge(line, 50)) +
  icon('cut-diamond', 76, 24, 34, sky.main)

/** Colours of a less important button beside a golden one. */
const pale = { light: white, main: '#f6f2fe', deep: '#d3c5f5', dark: lilac.deep }

/**
 * Passes one width and height to both the record and the sheet, so they cannot drift apart.
 */
const picture = (name: string, width: number, height: number, body: string): Picture => ({
  path: `festive/${name}.png`,
  width,
  height,
  svg: sheet(width, height, body),
})

/**
 * The lantern files are numbered by position, so old-lantern becomes festive/lantern1.png, and a
 * new entry belongs at the end. In tasks.png the spacing is added after spreading `letters`, which
 * does not set one.
 */
export const festive: Picture[] = [
  ground(newYear),
  wheel(newYear),
  pointer('newYear_pointer', '福', 66, evil),
  small('festive/bag.png', bag(evil), 200),
  small('festive/bags.png', bag(lilac, gifts), 200),
  picture(
    'tasks',
    430,
    92,
    ribbon(430, 92, evil) +
      text('每日任务', 215, 46, 42, { ...letters(evil.dark, 42), spacing: 4 }),
  ),
  pointer('pointer', '抽奖', 40, lilac),
  // Pictures of the lantern festival. The server sends their addresses.
  ground(lanterns),
  wheel(lanterns),
  picture(
    'lanterns_strip',
    702,
    340,
    box(3, 3, 696, 334, 36, paint('v', '#fff6e4', '#eadcff'), edge(gold.main, 5)),
  ),
  picture('lanterns_task', 302, 108, plate(302, 108, '完成任务', pale)),
  picture('lanterns_draw', 380, 108, plate(380, 108, '立即抽奖')),
  ...(
    [
      ['old-lantern', amber],
      ['lantern-flame', rose],
      ['asian-lantern', evil],
    ] as const
  ).map(([glyph, hue], i) =>
    small(
      `festive/lantern${i + 1}.png`,
      sign(glyph, line, 88, line) + sign(glyph, paint('v', hue.light, hue.main)),
      200,
    ),
  ),
]
