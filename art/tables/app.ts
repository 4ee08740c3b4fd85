/*
 * Draws the app's general pictures as SVG text and exports them as one list, in which a picture
 * has a file path, a size and its drawing. Simple icons come from tables whose rows are mapped to
 * pictures, while pictures with a layout of their own are written out by hand. Everything is built
 * once, when the module loads, so a table must stand above the code that reads it. The symbol and
 * the logo are exported as well, and one of the hand-written pictures reuses the logo.
 */
import {
  chevron,
  cross,
  disc,
  figure,
  gem,
  heart,
  shield,
  sign,
  small,
  stage,
  stroke,
  tick,
  tile,
} from '../shapes'
import {
  amber,
  evil,
  gold,
  leaf,
  lilac,
  line,
  muted,
  night,
  paper,
  rose,
  sky,
  white,
  type Hue,
} from '../palette'
import { box, circle, edge, icon, paint, path, rays, sheet, type Picture } from '../svg'

/** Icons of the tab bar: grey, or gold with an outline for the open tab. */
const tabs = {
  index: 'rolling-dices',
  leisure: 'beer-stein',
  chat: 'nothing-to-say',
  my: 'character',
}

/**
 * The key decides both file names of a tab: `index` leads to tabbar/index.png and
 * tabbar/index_set.png, so renaming a key renames two files. `flatMap` dissolves the pairs, which
 * turns the four tabs into a flat list of eight pictures.
 */
const tabBar = Object.entries(tabs).flatMap(([name, glyph]) => [
  small(`tabbar/${name}.png`, sign(glyph, muted, 80)),
  small(
    `tabbar/${name}_set.png`,
    sign(glyph, paint('v', gold.light, gold.main, gold.deep), 80, '#4a2f8a'),
  ),
])

/** Icons in one colour: path, icon, colour. */
const glyphs: [string, string, string][] = [
  ['iconPark-local', 'position-marker', '#e2533f'],
  ['iconPark-voice', 'microphone', '#4f9df0'],
  ['arcoDesign-camera', 'photo-camera', '#a97bea'],
  ['arcoDesign-sync', 'cycle', '#8451c9'],
  ['guanfangtuichu', 'exit-door', gold.light],
  ['heat', 'flame', '#ff7a4a'],
  ['user', 'character', night.mist],
]

/** White icons on a coloured tile or disc: path, background, colours, icon. */
const grounds: [string, typeof disc, Hue, string][] = [
  ['wechat', tile, leaf, 'talk'],
  ['qq', tile, sky, 'penguin'],
  ['static1/game/share_wx', disc, leaf, 'talk'],
  ['static1/game/share_qq', disc, sky, 'penguin'],
  ['pengyouquan', tile, amber, 'james-bond-aperture'],
  ['copyLink', tile, sky, 'linked-rings'],
  ['sharePicture', tile, lilac, 'portrait'],
  ['static1/my/nan', disc, sky, 'male'],
  ['static1/my/nv', disc, rose, 'female'],
  ['static1/game/sex_man_icon', disc, sky, 'male'],
  ['static1/game/sex_woman_icon', disc, rose, 'female'],
]

/**
 * Line drawings: path, outline, colour and line width. The width is optional. `duihao` asks for
 * 13, while `right_g` passes undefined and so leaves the width to `stroke`.
 */
const strokes: [string, string, string, number?][] = [
  ['duihao', tick, '#2fae6a', 13],
  ['right_g', chevron.right, '#b4b0c0'],
  ['iconPark-up', chevron.up, '#8d86a3'],
  ['close_popup', cross, white],
]

/**
 * Light head and shoulders on a violet ground. The head ends at y = 96 + 44 = 140 and the
 * shoulders start at 152, so a strip of 12 separates them. The ground reaches the edges with
 * square corners because the picture is stored as a JPEG, which cannot hold transparent corners.
 */
const moren = sheet(
  240,
  240,
  box(0, 0, 240, 240, 0, paint('v', '#b9a8e6', '#7f6bc0')) +
    circle(120, 96, 44, '#efe8ff') +
    path('M30 240C30 170 80 152 120 152C160 152 210 170 210 240Z', '#efe8ff'),
)

/** The app's symbol, 256 x 256: a mask with a light and a dark half. */
export const mark =
  `<g opacity=".16">${rays(128, 120, 120, 16, gold.light)}</g>` +
  circle(128, 122, 112, paint('r', '#f3c96966', '#f3c96900')) +
  path(
    'M58 78Q128 46 198 78Q206 168 128 214Q50 168 58 78Z',
    paint('v', gold.light, gold.main),
    edge(line, 7),
  ) +
  path('M128 60Q166 60 198 78Q206 168 128 214Z', paint('v', '#8451c9', '#4a2686'), edge(line, 5)) +
  path('M78 112Q96 94 116 116Q94 128 78 112Z', line) +
  path('M178 112Q160 94 140 116Q162 128 178 112Z', gold.light) +
  path('M92 156Q112 178 128 176', 'none', edge(line, 7)) +
  path('M128 176Q146 174 164 152', 'none', edge(gold.light, 7)) +
  path('M128 20l7 15 16 2-12 11 3 16-14-8-14 8 3-16-12-11 16-2z', gold.light)

/** The app's logo. Use radius 0 for icons whose corners the phone itself rounds. */
export const logo = (radius = 58) =>
  box(0, 0, 256, 256, radius, paint('d', '#6238ad', '#2a1c4a', '#1b1230')) + mark

/**
 * Look of the child under the umbrella in fire_wall.png. `as const` keeps `wear` as the literal
 * 'shirt'; without it the type would widen to string and no longer fit a fixed set of garments.
 */
const child = {
  skin: '#fbdcc4',
  hair: 7,
  hairColour: '#5a3425',
  eyes: 21,
  blush: true,
  wear: 'shirt',
  cloth: { colour: '#f3a65a', shade: '#bf6b26' },
} as const

/**
 * Within a picture, later parts cover earlier ones, so the order of the `+` terms matters. In
 * sanXing.png the large middle star comes last and lies over the two tilted ones, and each star is
 * drawn twice: a dark copy with a thick outline, then the golden one on top. The shield of
 * fire_wall.png sits in a nested svg that scales its 100 units to 110. guangQuan.png appends the
 * alpha digits `cc` and `00` to `gold.main`, which therefore has to be a six-digit hex colour.
 */
const drawn: Picture[] = [
  { path: 'moren.jpg', width: 240, height: 240, svg: moren },
  { path: 'logo.png', width: 256, height: 256, svg: sheet(256, 256, logo()) },
  {
    path: 'fire_wall.png',
    width: 560,
    height: 320,
    svg: sheet(
      560,
      320,
      stage(
        560,
        320,
        sky,
        icon('umbrella', 280, 150, 300, '#ffffff55') +
          figure(child, 170, 60, 220, 260, [-40, 60, 1030, 1140]) +
          `<svg x="372" y="180" width="110" height="110" viewBox="0 0 100 100">${shield(gold, stroke('M32 50L46 64L70 36', white, 10), white)}</svg>` +
          icon('moon', 90, 80, 70, '#fff3c9') +
          icon('round-star', 470, 70, 40, '#fff3c9') +
          icon('round-star', 60, 210, 26, '#fff3c9'),
      ),
    ),
  },
  {
    path: 'no_signal.png',
    width: 400,
    height: 320,
    svg: sheet(
      400,
      320,
      '<ellipse cx="200" cy="286" rx="130" ry="16" fill="#d9d3e8"/>' +
        icon('radio-tower', 200, 170, 230, '#8f84b5') +
        circle(292, 234, 40, evil.main, edge(white, 8)) +
        path('M276 218L308 250M308 218L276 250', 'none', edge(white, 9)),
    ),
  },
  small('diamond.png', gem(sky)),
  small(
    'yellowDiamond.png',
    gem({ light: '#fff6cc', main: '#f7c84a', deep: '#d98a1f', dark: '#8a4d10' }),
  ),
  small('red_heart.png', heart(evil)),
  small('wealth.png', disc(gold, sign('cash', '#6b3f0e', 60))),
  small(
    'iconPark-pic-one.png',
    box(8, 16, 84, 68, 12, 'none', edge('#5dc264', 9)) +
      circle(33, 38, 8, '#5dc264') +
      path('M14 76L40 50L54 64L68 46L88 72V80H14Z', '#5dc264'),
  ),
  small('add.png', disc(gold, stroke('M50 28V72M28 50H72', paper.ink, 9))),
  small(
    'radiusClose.png',
    circle(50, 50, 44, '#00000066', edge(white, 5)) + stroke('M35 35L65 65M65 35L35 65', white, 7),
  ),
  small(
    'report.png',
    circle(50, 50, 44, evil.main) + stroke('M50 24V56', white, 11) + circle(50, 74, 7, white),
  ),
  small('beibao.png', sign('knapsack', paint('v', '#e2a35c', '#9a5a24'), 88, line)),
  small('hhlzh.png', disc(lilac, sign('cycle', gold.light, 66))),
  {
    path: 'sanXing.png',
    width: 360,
    height: 180,
    svg: sheet(
      360,
      180,
      [
        [80, 104, 110, -14],
        [280, 104, 110, 14],
        [180, 80, 150, 0],
      ]
        .map(
          ([x, y, size, turn]) =>
            `<g transform="rotate(${turn} ${x} ${y})">${icon('round-star', x, y, size, gold.dark, edge(gold.dark, 60))}${icon('round-star', x, y, size, paint('v', '#fff3c9', gold.main, gold.deep))}</g>`,
        )
        .join(''),
    ),
  },
  {
    path: 'guangQuan.png',
    width: 360,
    height: 360,
    svg: sheet(
      360,
      360,
      rays(180, 180, 176, 18, paint('r', `${gold.main}cc`, `${gold.main}00`)) +
        circle(180, 180, 176, paint('r', '#fff3c9cc', '#f3c96966', '#f3c96900')),
    ),
  },
]

/**
 * The tables store paths without their ending, and .png is added here; a folder may be part of the
 * name, as in static1/game/share_wx. `ground` is the function from the row, either `tile` or
 * `disc`, so both have to accept the same arguments: colours, content and a third one, here white.
 */
export const app: Picture[] = [
  ...tabBar,
  small(
    'tabbar/sx.png',
    path('M50 6L62 38L94 50L62 62L50 94L38 62L6 50L38 38Z', paint('v', gold.light, gold.deep)),
  ),
  ...glyphs.map(([name, glyph, colour]) => small(`${name}.png`, sign(glyph, colour))),
  ...grounds.map(([name, ground, hue, glyph]) =>
    small(`${name}.png`, ground(hue, sign(glyph, white, 58), white)),
  ),
  ...strokes.map(([name, d, colour, width]) => small(`${name}.png`, stroke(d, colour, width))),
  ...drawn,
]
