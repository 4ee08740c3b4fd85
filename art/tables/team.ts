/*
 * Builds the `team` list of pictures: seats, level badges, medals, role cards, the parts of the
 * start screen, results and small icons. Helpers return either a piece of SVG, which `small` or
 * `sheet` turns into a picture's drawing, or a complete `Picture`. Later shapes cover earlier
 * ones, so the order in which strings are joined decides what is visible. `seal` and `numeral`
 * also serve the story's tables, which import this module.
 */
import {
  cross,
  disc,
  figure,
  frame,
  heart,
  nameColumn,
  portrait,
  ribbon,
  roleCard,
  shield,
  sign,
  small,
  stroke,
  tick,
  title,
} from '../shapes'
import {
  amber,
  evil,
  gold,
  good,
  leaf,
  lilac,
  line,
  night,
  paper,
  rose,
  sky,
  steel,
  white,
  type Hue,
} from '../palette'
import { box, circle, edge, icon, paint, path, rays, sheet, text, type Picture } from '../svg'
import { teamRoles } from '../roles'

/**
 * Includes both ends: `range(0, 14)` gives 15 numbers. The function of the same name in `story.ts`
 * takes a count instead.
 */
const range = (from: number, to: number) =>
  Array.from({ length: to - from + 1 }, (_, i) => from + i)
/**
 * The name may contain a folder, as in `13/1`. Files of another type or in another place need
 * their path written out.
 */
const at = (name: string) => `static1/game/${name}.png`

/** Draws a badge, e.g. with a seat number. Seat files are numbered from 0: `0.png` shows a 1. */
export const seal = (
  inner: string,
  hue: Hue = { ...lilac, main: night.indigo, deep: night.deep },
) =>
  circle(50, 50, 47, paint('v', gold.light, gold.deep)) +
  circle(50, 50, 38, paint('v', hue.main, hue.deep), edge(line, 3)) +
  inner

/**
 * Centres on 50, the middle of a seal. Level badges pass a larger `y` to make room for an icon
 * above the number.
 */
export const numeral = (words: string | number, size = 56, fill = white, y = 50) =>
  text(String(words), 50, y, size, { fill, edge: line, edgeWidth: 7 })

/**
 * Files 0 to 14 show the numbers 1 to 15. The size changes after seat 8, because seat 9 is the
 * first with two digits: 10. File 15 shows a crown instead of a number.
 */
const seats = [
  ...range(0, 14).map((seat) =>
    small(at(`${seat}`), seal(numeral(seat + 1, seat > 8 ? 44 : 54)), 72),
  ),
  small(
    at('15'),
    seal(sign('queen-crown', gold.main, 56), { ...rose, main: '#a83a68', deep: '#4d1233' }),
    72,
  ),
]

/** Badges of the experience levels: an icon for each rank, and the colours. */
const levels: [rank: string, hue: Hue][] = [
  ...['visored-helm', 'visored-helm', 'visored-helm', 'visored-helm', 'visored-helm'].map(
    (rank, i): [string, Hue] => [rank, [leaf, amber, steel, gold, amber][i]],
  ),
  ...[amber, steel, gold, good].map((hue): [string, Hue] => ['checked-shield', hue]),
  ...[leaf, steel, gold, evil].map((hue): [string, Hue] => ['queen-crown', hue]),
  ['mailed-fist', lilac],
  ['eye-shield', sky],
  ['imperial-crown', sky],
  ['sword-in-stone', rose],
  ['all-seeing-eye', lilac],
]

/**
 * The rank's icon stays faint at the top, with the number below it. `level` counts from 1, so
 * level 14 is entry 13 of `levels`, the first after the helms, shields and crowns. If entries are
 * added before it, the limit of 13 must move too, or the bright colour starts at another rank.
 */
const levelBadge = (rank: string, hue: Hue, level: number) =>
  shield(
    hue,
    icon(rank, 50, 38, 42, line, 'opacity=".75"') + numeral(level, 34, white, 68),
    level > 13 ? '#e7ff00' : gold.main,
  )

/**
 * Both boxes have a radius of half their height, which makes the ends round. The inner one leaves
 * 2 units of the dark one at the top but 4 at the bottom, so the badge looks raised. The text's
 * centre, 21, is the middle of the inner box: 4 + 34 / 2.
 */
const medalLevel = (level: number) =>
  sheet(
    88,
    44,
    box(2, 2, 84, 40, 20, gold.dark) +
      box(5, 4, 78, 34, 17, paint('v', gold.light, gold.main, gold.deep)) +
      text(`Lv.${level}`, 44, 21, 24, { fill: paper.ink }),
  )

/** Background of the game's result. */
const resultBackground = (name: string, hue: Hue, glyph: string): Picture => ({
  path: at(name),
  width: 690,
  height: 420,
  svg: sheet(
    690,
    420,
    // Flatten the rays to the picture's height, so that its edge doesn't cut them off.
    `<g transform="translate(0 80) scale(1 .619)">${rays(345, 210, 340, 22, paint('r', `${hue.main}aa`, `${hue.main}00`))}</g>` +
      circle(345, 210, 210, paint('r', `${hue.light}dd`, `${hue.main}66`, `${hue.main}00`)) +
      icon(glyph, 345, 215, 400, line, edge(line, 26)) +
      icon(glyph, 345, 215, 400, paint('v', hue.light, hue.main, hue.deep)),
  ),
})

/** A picture on a parchment card, for missions, votes and camps. */
const outcomeCard = (name: string, hue: Hue, glyph: string): Picture => ({
  path: at(name),
  width: 260,
  height: 340,
  svg: sheet(
    260,
    340,
    box(0, 0, 260, 340, 26, paint('v', paper.light, paper.main, paper.deep)) +
      circle(130, 165, 100, paint('r', `${hue.main}55`, `${hue.main}00`)) +
      icon(glyph, 130, 165, 170, hue.dark, edge(hue.dark, 30)) +
      icon(glyph, 130, 165, 170, paint('v', hue.light, hue.main, hue.deep)) +
      frame(260, 340, hue.deep),
  ),
})

/**
 * The dark ring is 30 wide and the gold one on it 22, which leaves a dark line of 4 on both sides.
 * Nothing is filled within a radius of 111, so whatever lies behind the frame shows there. The 24
 * dots are 15 degrees apart; those at the top and bottom disappear under the ornaments, which must
 * therefore be drawn after them.
 */
const defaultFrame = sheet(
  300,
  300,
  circle(150, 150, 126, 'none', edge(line, 30)) +
    circle(
      150,
      150,
      126,
      'none',
      edge(paint('v', '#fff3c9', gold.main, gold.deep, gold.main), 22),
    ) +
    circle(150, 150, 116, 'none', edge('#8a5a1c', 3)) +
    range(0, 23)
      .map((i) =>
        circle(
          150 + 127 * Math.cos((i * Math.PI) / 12),
          150 + 127 * Math.sin((i * Math.PI) / 12),
          3.4,
          '#fff6d8',
        ),
      )
      .join('') +
    path('M150 2L172 26L150 54L128 26Z', paint('v', '#eadcff', '#8451c9'), edge(line, 5)) +
    path(
      'M102 272Q150 236 198 272Q150 306 102 272Z',
      paint('v', gold.light, gold.deep),
      edge(line, 5),
    ) +
    path('M150 254L162 271L150 288L138 271Z', '#8451c9', edge(line, 3)),
)

/**
 * The two digits after a colour are its opacity, so these palette colours must have the form
 * `#rrggbb`. The band fades out to the left and right, while the lines run across the full width.
 * The pairs of lines lie evenly around the middle, 198: 44 and 352, 56 and 340.
 */
const startBand = sheet(
  750,
  396,
  box(
    0,
    40,
    750,
    316,
    0,
    paint(
      'h',
      `${night.deep}00`,
      `${night.plum}f2`,
      `${night.indigo}ff`,
      `${night.plum}f2`,
      `${night.deep}00`,
    ),
  ) +
    path('M0 44H750M0 352H750', 'none', `stroke="${gold.main}" stroke-width="4"`) +
    path('M0 56H750M0 340H750', 'none', `stroke="${gold.deep}" stroke-width="1.5"`) +
    rays(375, 198, 360, 20, paint('r', `${gold.main}77`, `${gold.main}00`)),
)

/**
 * Moves the origin to the picture's centre, so that `rotate` turns the 12 marks around it in steps
 * of 30 degrees. Each third mark is larger and lilac: those at 0, 90, 180 and 270 degrees. They
 * reach 171 units from the centre, and the upper and lower borders are 172 away, so larger ones
 * would be cut off.
 */
const startRing = sheet(
  380,
  344,
  `<g transform="translate(190 172)">${circle(0, 0, 154, 'none', edge(gold.dark, 16))}${circle(0, 0, 154, 'none', edge(paint('d', gold.light, gold.deep), 9))}${range(
    0,
    11,
  )
    .map(
      (i) =>
        `<g transform="rotate(${i * 30})">${path(i % 3 ? 'M0 -168L5 -154L0 -140L-5 -154Z' : 'M0 -171L14 -150L0 -128L-14 -150Z', i % 3 ? gold.light : '#b98bf0', edge(line, 2))}</g>`,
    )
    .join('')}</g>`,
)

/**
 * The icon is drawn twice. An edge lies half inside its shape, so a single icon with an edge this
 * wide would lose its fine parts; the second one covers the inner half again.
 */
const startEmblem = sheet(
  332,
  290,
  circle(166, 145, 128, paint('r', '#6238ad', night.deep), edge(gold.main, 4)) +
    icon('round-table', 166, 145, 190, line, edge(line, 24)) +
    icon('round-table', 166, 145, 190, paint('v', gold.light, gold.deep)),
)

/**
 * Each frame turns the circle of dots by one step of 30 degrees. After 12 frames it is back at the
 * start, so the animation repeats without a jump.
 */
const loadingFrames = range(0, 11).map((turn) =>
  sheet(
    72,
    72,
    range(0, 11)
      .map((i) => {
        // The largest dot, `i` = 11, is at 330 degrees in the first frame, about (58.5, 23), and
        // at 360 degrees in the next, (62, 36). As y grows downwards, this turns clockwise, with
        // the smaller dots trailing behind.
        const angle = ((i + turn) * Math.PI) / 6
        return circle(
          36 + 26 * Math.cos(angle),
          36 + 26 * Math.sin(angle),
          1.6 + i * 0.32,
          i > 5 ? gold.main : gold.deep,
        )
      })
      .join(''),
  ),
)

/** A sword of 100 x 300 that points down. */
const sword =
  path(
    'M38 96V262L50 296L62 262V96Z',
    paint('h', steel.light, '#d5e2f7', '#7f95bf'),
    edge(line, 6),
  ) +
  path('M50 100V284', 'none', edge('#5f76a5', 4)) +
  path(
    'M8 80Q14 70 24 78H76Q86 70 92 80Q96 98 84 100Q76 96 70 100H30Q24 96 16 100Q4 98 8 80Z',
    paint('v', gold.light, gold.deep),
    edge(line, 6),
  ) +
  box(40, 32, 20, 46, 6, paint('h', lilac.main, lilac.deep), edge(line, 6)) +
  path('M41 46L59 40M41 58L59 52M41 70L59 64', 'none', edge(gold.main, 4)) +
  circle(50, 20, 15, paint('v', gold.light, gold.deep), edge(line, 6)) +
  circle(50, 20, 6, evil.main) +
  path('M50 80L58 89L50 98L42 89Z', evil.main, edge(line, 3))

/**
 * The rays reach 340 units, beyond the card's corners, so the clip path cuts them to its rounded
 * shape. The border stays outside the clipped group: its edge is 10 wide and centred on the same
 * outline, so clipping would remove the outer half.
 */
const cardBack = sheet(
  306,
  408,
  `<clipPath id="card"><rect x="6" y="6" width="294" height="396" rx="30"/></clipPath><g clip-path="url(#card)">${
    box(0, 0, 306, 408, 0, paint('v', '#5a35a6', night.plum)) +
    `<g opacity=".35">${rays(153, 190, 340, 16, lilac.main)}</g>`
  }</g>` +
    box(6, 6, 294, 396, 30, 'none', edge(gold.deep, 10)) +
    box(24, 24, 258, 360, 18, 'none', edge(gold.deep, 2.5)) +
    icon('laurels', 153, 204, 150, gold.main) +
    icon('queen-crown', 153, 190, 66, gold.main),
)

/**
 * The file for role `zc1` drops the 1 only in its `font_` name. The sword keeps its proportions in
 * both uses: 174 x 522 is 1.74 times its 100 x 300 units, and in the seal the scale of .27 makes
 * it 27 x 81, which the shift by (37, 10) centres at about (50, 50), the point it is then turned
 * around. The text added after `edge` needs its leading space, as it continues a list of
 * attributes.
 */
export const team: Picture[] = [
  ...seats,
  ...range(1, 6).map((size) =>
    small(
      at(`car_${size}`),
      text(String(size), 50, 50, 78, {
        font: 'serif',
        fill: paint('v', white, gold.light),
        edge: line,
        edgeWidth: 12,
      }),
    ),
  ),
  ...levels.map(([rank, hue], i) => small(at(`13/${i + 1}`), levelBadge(rank, hue, i + 1))),
  ...range(1, 10).flatMap((level) =>
    [at(`medal${level}`), `static1/medal/medal_lv${level}.png`].map((file) => ({
      path: file,
      width: 88,
      height: 44,
      svg: medalLevel(level),
    })),
  ),
  ...teamRoles.flatMap((role) => [
    roleCard(`static1/game/${role.id}.jpg`, role),
    portrait(at(`empty_${role.id}`), role),
    nameColumn(at(`font_${role.id === 'zc1' ? 'zc' : role.id}`), role),
  ]),
  { path: at('avat_default_border'), width: 300, height: 300, svg: defaultFrame },
  { path: at('start_bg'), width: 750, height: 396, svg: startBand },
  { path: at('start_roate'), width: 380, height: 344, svg: startRing },
  { path: at('start_inner'), width: 332, height: 290, svg: startEmblem },
  title(at('start_font'), '游戏开始'),
  { path: 'static1/loading/loading.gif', width: 72, height: 72, svg: '', frames: loadingFrames },
  small(
    at('kill_icon_test'),
    `<g transform="rotate(90 50 50)">${sign('plain-dagger', paint('v', white, '#ff8a7a'), 92, '#5a0d1a')}</g>`,
  ),
  { path: at('sword'), width: 174, height: 522, svg: sheet(174, 522, sword, [0, 0, 100, 300]) },
  small(
    at('sword_seal'),
    disc(lilac, `<g transform="rotate(40 50 50) translate(37 10) scale(.27)">${sword}</g>`),
    132,
  ),
  { path: at('sword_card'), width: 306, height: 408, svg: cardBack },
  small(at('ready_icon'), disc(leaf, stroke('M30 52L45 66L72 36', white, 11))),
  small(at('bz_icon'), disc(amber, sign('silenced', white, 62))),
  small(at('xh_icon'), disc(rose, sign('rose', white, 62))),
  small(
    at('wait_select'),
    circle(50, 50, 46, night.plum, edge(night.mist, 4) + ' stroke-dasharray="9 7"') +
      sign('character', night.mist, 50),
  ),
  resultBackground('success_bg', gold, 'laurels'),
  resultBackground('fail_bg', steel, 'cracked-shield'),
  title('static1/medal/title.png', '获得勋章', gold, 520, 170, ribbon(520, 170, lilac)),
  title(at('cscg_font'), '刺杀成功', evil),
  title(at('cgdd_font'), '成功抵挡', good),
  title(at('victory_title'), '胜利', gold, 360, 170, ribbon(360, 170, lilac)),
  title(at('defeat_title'), '失败', steel, 360, 170, ribbon(360, 170, steel)),
  outcomeCard('vote_good', good, 'checked-shield'),
  outcomeCard('vote_bad', evil, 'broken-shield'),
  outcomeCard('team_success', leaf, 'round-table'),
  outcomeCard('team_fail', steel, 'cracked-shield'),
  outcomeCard('task_success', gold, 'holy-grail'),
  outcomeCard('task_fail', evil, 'bloody-sword'),
  outcomeCard('camp_good', good, 'angel-wings'),
  outcomeCard('camp_bad', evil, 'horned-skull'),
  small(at('agree'), disc(leaf, stroke(tick, white, 11))),
  small(at('oppose'), disc(evil, stroke(cross, white, 11))),
  small(at('captain'), sign('queen-crown', paint('v', gold.light, gold.deep), 88, line)),
  small(at('locked'), disc(steel, sign('padlock', line, 56), steel.deep)),
  small(at('gift_icon'), sign('present', paint('v', '#ffc2d8', '#e2533f'), 88, line)),
  small(at('heart'), heart(evil)),
  ...(
    [
      ['mvp_win', gold],
      ['mvp_lose', steel],
    ] as const
  ).map(([name, hue]) => ({
    path: at(name),
    width: 120,
    height: 120,
    svg: sheet(
      120,
      120,
      icon('laurels', 60, 58, 116, hue.dark, edge(hue.dark, 26)) +
        icon('laurels', 60, 58, 116, paint('v', hue.light, hue.deep)) +
        text('MVP', 60, 62, 32, { fill: white, edge: hue.dark, edgeWidth: 8 }),
    ),
  })),
  {
    path: at('goddess'),
    width: 320,
    height: 320,
    svg: sheet(
      320,
      320,
      circle(160, 160, 158, paint('r', '#d3ecffcc', '#d3ecff00')) +
        figure(
          {
            skin: '#fde6d6',
            hair: 35,
            hairColour: '#a9d4f5',
            eyes: 20,
            wear: 'robe',
            cloth: { colour: '#8fc8f0', shade: '#3d78b8' },
            gear: 'crown',
            gearCloth: { colour: '#e8f6ff', shade: '#86b8e4', trim: '#59c3ef' },
          },
          10,
          0,
          300,
          320,
        ),
    ),
  },
]
