import {
  amber,
  evil,
  gold,
  good,
  leaf,
  line,
  lilac,
  night,
  paper,
  rose,
  steel,
  white,
  type Hue,
} from '../palette'
import { type Role, roleNamed } from '../roles'
import { cross, disc, figure, frame, sign, small, stroke, tick, title } from '../shapes'
import { box, circle, edge, icon, paint, path, rays, sheet, text, type Picture } from '../svg'

const [width, height] = [240, 340]
/** Card faces: file name, letter, colours, suit, figure. */
const faces: [name: string, letter: string, hue: Hue, suit: string, who: Role][] = [
  ['Q', 'Q', rose, 'hearts', roleNamed('莫甘娜')],
  ['K', 'K', good, 'spades', roleNamed('市长')],
  ['A', 'A', leaf, 'clubs', roleNamed('调查员')],
]

const ground = (hue: Hue) =>
  box(1, 1, width - 2, height - 2, 22, paint('v', paper.light, paper.main), edge(line, 2)) +
  box(12, 12, width - 24, height - 24, 14, 'none', edge(hue.main, 3))

const corner = (letter: string, suit: string, hue: Hue) =>
  text(letter, 40, 48, 56, { font: 'serif', fill: hue.deep }) + icon(suit, 40, 96, 34, hue.deep)

function face([name, letter, hue, suit, who]: (typeof faces)[number]): Picture {
  const mark = corner(letter, suit, hue)
  return {
    path: `static1/gameH/${name}.png`,
    width,
    height,
    svg: sheet(
      width,
      height,
      ground(hue) +
        circle(120, 180, 86, paint('r', `${hue.main}77`, `${hue.main}00`)) +
        figure(who.who, 42, 66, 156, 196) +
        `<path d="M56 262H184" stroke="${hue.main}" stroke-width="4"/>` +
        mark +
        `<g transform="rotate(180 120 170)">${mark}</g>`,
    ),
  }
}

const joker = sheet(
  width,
  height,
  box(1, 1, width - 2, height - 2, 22, paint('d', '#6238ad', '#2a1c4a'), edge(line, 2)) +
    `<g opacity=".22">${rays(120, 170, 150, 16, gold.main)}</g>` +
    frame(width, height) +
    icon('jester-hat', 120, 150, 168, line, edge(line, 34)) +
    icon('jester-hat', 120, 150, 168, paint('d', '#ff9ac0', gold.main, '#8ae0ff')) +
    text('JOKER', 120, 276, 40, {
      font: 'serif',
      fill: gold.light,
      edge: line,
      edgeWidth: 8,
      spacing: 3,
    }),
)

const lattice = Array.from(
  { length: 14 },
  (_, i) => `M${-340 + i * 48} 0l340 340M${580 - i * 48} 0l-340 340`,
).join('')

const back = sheet(
  width,
  height,
  box(1, 1, width - 2, height - 2, 22, paint('v', '#8f1f2c', '#4d0f1c'), edge(line, 2)) +
    `<clipPath id="in"><rect x="20" y="20" width="200" height="300" rx="10"/></clipPath><g clip-path="url(#in)">${path(lattice, 'none', `stroke="${gold.deep}" stroke-width="2" opacity=".5"`)}</g>` +
    frame(width, height) +
    circle(120, 170, 58, night.deep, edge(gold.main, 5)) +
    icon('revolver', 120, 170, 82, gold.main),
)

/** The sight must not hide the face below it. */
const aim = sheet(
  240,
  240,
  [
    [line, 12],
    [evil.main, 7],
  ]
    .map(
      ([colour, thick]) =>
        circle(120, 120, 82, 'none', edge(String(colour), Number(thick))) +
        path(
          'M120 8V84M120 156V232M8 120H84M156 120H232',
          'none',
          edge(String(colour), Number(thick)),
        ),
    )
    .join('') + circle(120, 120, 6, evil.main),
)

const rank = (place: number, hue: Hue) =>
  small(
    `static1/gameH/${place}.png`,
    path(
      'M24 60L14 98L34 88L46 98L50 70ZM76 60L86 98L66 88L54 98L50 70Z',
      evil.deep,
      edge(line, 2),
    ) +
      circle(50, 44, 40, hue.dark) +
      circle(50, 44, 36, paint('v', hue.light, hue.main, hue.deep)) +
      text(String(place), 50, 44, 50, { font: 'serif', fill: white, edge: hue.dark, edgeWidth: 8 }),
  )

const titles: [string, string, Hue][] = [
  ['xinhuihe', '新回合', gold],
  ['zhiyi', '质疑', amber],
  ['yunqibaobiao', '运气爆表', leaf],
  ['zhiyishibai', '质疑失败', steel],
  ['yihanchuju', '遗憾出局', evil],
  ['wanfa', '玩法', gold],
]

export const cards: Picture[] = [
  ...faces.map(face),
  { path: 'static1/gameH/joker.png', width, height, svg: joker },
  { path: 'static1/gameH/theCard.png', width, height, svg: back },
  small('static1/gameH/dui.png', disc(leaf, stroke(tick, white, 12))),
  small('static1/gameH/cuo.png', disc(evil, stroke(cross, white, 12))),
  ...titles.map(([name, words, hue]) => title(`static1/gameH/${name}.png`, words, hue)),
  { path: 'static1/gameH/miaozhun.png', width: 240, height: 240, svg: aim },
  {
    path: 'static1/gameH/danhen.png',
    width: 160,
    height: 160,
    svg: sheet(
      160,
      160,
      path(
        'M80 80L20 30M80 80L140 44M80 80L150 104M80 80L92 150M80 80L34 132M80 80L8 84M80 80L84 8',
        'none',
        edge('#ffffffb0', 4),
      ) +
        circle(80, 80, 28, '#c9c3d6') +
        circle(80, 80, 21, '#0a0612'),
    ),
  },
  {
    path: 'static1/gameH/guanghuan.png',
    width: 320,
    height: 320,
    svg: sheet(
      320,
      320,
      circle(160, 160, 158, paint('r', '#ffe9ad00', '#ffe9ad00', '#ffe9ad88', '#f3c96900')) +
        circle(160, 160, 112, 'none', edge(gold.light, 8)),
    ),
  },
  ...[gold, steel, amber, lilac].map((hue, i) => rank(i + 1, hue)),
  small('static1/gameE/arcoDesign-sound.png', sign('speaker', white)),
  small('static1/gameE/arcoDesign-mute.png', sign('speaker-off', night.mist)),
  small('static1/gameE/mai.png', disc(leaf, sign('old-microphone', white, 60), white)),
  small(
    'static1/gameE/mai_off.png',
    disc(steel, sign('old-microphone', white, 60) + stroke('M24 24L76 76', evil.main, 9), white),
  ),
  small('static1/gameE/gift_icon.png', sign('present', paint('v', '#ffc2d8', '#e2533f'), 88, line)),
]
