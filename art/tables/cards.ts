/*
 * Draws the pictures of the card game: playing cards, the revolver's drum, title strips, results,
 * ranks and small buttons. The larger drawings are constants built when the module loads, while
 * faces, results, ranks and titles come from functions fed with table rows. The exported list at
 * the end pairs drawings with file paths and sizes. A size given there has to equal the one passed
 * to `sheet` for the same drawing, since the two are written separately.
 */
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
import { cross, disc, figure, frame, ribbon, sign, small, stroke, tick, title } from '../shapes'
import { box, circle, edge, icon, paint, path, rays, sheet, text, type Picture } from '../svg'

/**
 * Size shared by the faces, the joker and the back. Many positions in those drawings are plain
 * numbers, such as the centre 120, 170 on the back, so changing the size here means moving them
 * too.
 */
const [width, height] = [240, 340]
/** Front sides of the playing cards: file name, letter, colours, suit, pictured role. */
const faces: [name: string, letter: string, hue: Hue, suit: string, who: Role][] = [
  ['Q', 'Q', rose, 'hearts', roleNamed('莫甘娜')],
  ['K', 'K', good, 'spades', roleNamed('市长')],
  ['A', 'A', leaf, 'clubs', roleNamed('调查员')],
]

/**
 * Builds a face from back to front: paper, slanting colour field, person, inner border, then
 * letter and suit. The last two come after the person so that the person cannot hide them.
 */
function face([name, letter, hue, suit, who]: (typeof faces)[number]): Picture {
  // Inner border as x, y, width, height and corner radius: 14, 14, 212, 312, 12. It serves as both
  // the clip and the visible line, which keeps them aligned. `as const` makes it a tuple, which
  // TypeScript needs in order to spread it into the arguments of `box`.
  const inner = [14, 14, width - 28, height - 28, 12] as const
  // The person's area ends at x = 34 + 206 = 240 and y = 84 + 248 = 332, beyond the inner border,
  // which ends at 226 and 326. The clip cuts off what sticks out. Its id `in` is used by other
  // sheets too, so two of these drawings could not share one SVG document.
  return {
    path: `static1/gameH/${name}.png`,
    width,
    height,
    svg: sheet(
      width,
      height,
      box(
        1,
        1,
        width - 2,
        height - 2,
        22,
        paint('v', white, paper.light, paper.main),
        edge(line, 2),
      ) +
        `<clipPath id="in">${box(...inner, white)}</clipPath><g clip-path="url(#in)">` +
        path(`M0 222L${width} 132V${height}H0Z`, paint('d', hue.light, hue.main, hue.deep)) +
        figure(who.who, 34, 84, 206, 248) +
        '</g>' +
        box(...inner, 'none', edge(hue.deep, 4)) +
        text(letter, 50, 54, 70, { font: 'serif', fill: hue.deep }) +
        icon(suit, 50, 118, 44, hue.deep),
    ),
  }
}

/**
 * The hat is drawn twice at the same place and size: first in the line colour with a thick
 * outline, then in colour. The first copy shows only as a dark rim. The hat comes after the frame,
 * and the rays stay faint behind both.
 */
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

/**
 * Two sets of diagonals, 48 apart, that cross into diamonds. The first set starts between x = -340
 * and 284, so it also reaches the lower left corner of a card 240 wide. The second is its mirror
 * image, as 240 - (-340) = 580.
 */
const lattice = Array.from(
  { length: 14 },
  (_, i) => `M${-340 + i * 48} 0l340 340M${580 - i * 48} 0l-340 340`,
).join('')

/**
 * The clip keeps the diagonals, which run far past the card, within 20 units of its edge. The disc
 * in the middle then covers them, so the revolver stands on a plain ground.
 */
const back = sheet(
  width,
  height,
  box(1, 1, width - 2, height - 2, 22, paint('v', '#8f1f2c', '#4d0f1c'), edge(line, 2)) +
    `<clipPath id="in"><rect x="20" y="20" width="200" height="300" rx="10"/></clipPath><g clip-path="url(#in)">${path(lattice, 'none', `stroke="${gold.deep}" stroke-width="2" opacity=".5"`)}</g>` +
    frame(width, height) +
    circle(120, 170, 58, night.deep, edge(gold.main, 5)) +
    icon('revolver', 120, 170, 82, gold.main),
)

/** Centres of the six chambers in the revolver's drum, clockwise from the top. */
const chambers = Array.from({ length: 6 }, (_, i) => {
  // In SVG y grows downwards, so -90 degrees points up and growing angles run clockwise. Chamber 0
  // lands at 330, 100 and chamber 1, at -30 degrees, at about 529, 215.
  const angle = ((i * 60 - 90) * Math.PI) / 180
  return [330 + 230 * Math.cos(angle), 330 + 230 * Math.sin(angle)] as const
})
const notches = Array.from({ length: 6 }, (_, i) => {
  // Starting at -60 instead of -90 puts each notch halfway between two chambers. Its centre lies
  // on the drum's rim, at radius 322, so only its inner half bites into the metal.
  const angle = ((i * 60 - 60) * Math.PI) / 180
  return circle(
    330 + 322 * Math.cos(angle),
    330 + 322 * Math.sin(angle),
    32,
    '#0d0a1c',
    edge(line, 6),
  )
}).join('')
/**
 * The clip removes the outer halves of the notches, and the rim is drawn afterwards to cover the
 * cut. The one cartridge sits in `chambers[0]`, the top chamber, so code that turns the drum
 * should count from there. `edge` yields attributes as text, which is why `stroke-opacity` can be
 * appended to it.
 */
const drum = sheet(
  660,
  660,
  `<clipPath id="in">${circle(330, 330, 324, white)}</clipPath><g clip-path="url(#in)">` +
    circle(330, 330, 322, paint('d', '#6a6a86', '#4a4a66', '#2b2942')) +
    notches +
    '</g>' +
    circle(330, 330, 322, 'none', edge(line, 8)) +
    circle(330, 330, 308, 'none', `${edge('#b3bdd1', 4)} stroke-opacity=".4"`) +
    chambers
      .map(
        ([x, y]) =>
          circle(x, y, 68, '#6d7892', edge(line, 6)) +
          circle(x, y, 58, paint('v', '#07050f', '#1d1838'), edge(line, 5)),
      )
      .join('') +
    circle(
      chambers[0][0],
      chambers[0][1],
      50,
      paint('v', gold.light, gold.main, gold.deep),
      edge(gold.dark, 5),
    ) +
    circle(chambers[0][0], chambers[0][1], 36, 'none', edge(gold.deep, 3)) +
    circle(chambers[0][0], chambers[0][1], 15, gold.deep, edge(gold.dark, 4)) +
    circle(330, 330, 158, '#171031', edge(line, 6)) +
    circle(330, 330, 146, 'none', `${edge(gold.main, 4)} stroke-opacity=".6"`),
)

/** Background of the strip with a scene's title. */
const titleBand = sheet(
  750,
  330,
  '<clipPath id="in"><path d="M0 34L750 0V296L0 330Z"/></clipPath><g clip-path="url(#in)">' +
    box(0, 0, 750, 330, 0, paint('v', '#8f1f3c', '#b3304a', '#6b1230')) +
    `<g opacity=".32">${rays(375, 165, 700, 30, evil.main)}</g>` +
    '</g>' +
    path('M0 36L750 2M0 328L750 294', 'none', edge(gold.main, 7)) +
    path('M0 52L750 18M0 312L750 278', 'none', `${edge(gold.main, 2)} stroke-opacity=".6"`),
)

/**
 * The mask fades the rays towards the edge: where its gradient is white they show, and where it
 * becomes transparent they vanish. Its radius of 330 is half the sheet, so no ray ends in a hard
 * cut.
 */
const sunburst = sheet(
  660,
  660,
  `<mask id="fade">${circle(330, 330, 330, paint('r', '#ffffff', '#ffffffcc', '#ffffff00'))}</mask>` +
    `<g mask="url(#fade)" opacity=".75">${rays(330, 330, 330, 18, gold.main)}</g>`,
)

/** Red edges of the screen for a player in danger; the middle stays clear. */
const danger = sheet(
  375,
  812,
  `<radialGradient id="edges" cx=".5" cy=".5" r=".62"><stop offset=".5" stop-color="#c81e32" stop-opacity="0"/><stop offset="1" stop-color="#c81e32" stop-opacity=".5"/></radialGradient>` +
    box(0, 0, 375, 812, 0, 'url(#edges)'),
)

/**
 * Upper part of a result picture, centred on x = 280. For `ranking`, three cards are drawn around
 * the origin and then moved: tilt -24 gives x = 222, y = 116 and a turn of -14.4 degrees, while
 * tilt 0 stays upright at 280, 104. The right card comes last and lies on top.
 */
const emblems = {
  winner:
    `<g opacity=".4">${rays(280, 150, 150, 18, gold.light)}</g>` +
    icon('laurels', 280, 92, 190, line, edge(line, 40)) +
    icon('laurels', 280, 92, 190, paint('v', gold.light, gold.main, gold.deep)) +
    icon('queen-crown', 280, 96, 84, line, edge(line, 36)) +
    icon('queen-crown', 280, 96, 84, gold.main),
  ranking: [-24, 0, 24]
    .map(
      (tilt, i) =>
        `<g transform="translate(${280 + (i - 1) * 58} ${104 + Math.abs(tilt) * 0.5}) rotate(${tilt * 0.6})">` +
        box(-42, -62, 84, 122, 10, paint('v', '#a8293a', '#5a1220'), edge(line, 5)) +
        box(-34, -54, 68, 106, 6, 'none', edge(gold.main, 3)) +
        icon('revolver', 0, 0, 46, gold.main) +
        '</g>',
    )
    .join(''),
}
/**
 * `name` selects the emblem and also becomes the file name, and its type admits only keys of
 * `emblems`. The ribbon follows the emblem and covers its lower part; with 40 units on either
 * side, its 480 units are centred in 560.
 */
const result = (name: keyof typeof emblems, words: string, hue: Hue): Picture => ({
  path: `static1/gameH/${name}.png`,
  width: 560,
  height: 290,
  svg: sheet(
    560,
    290,
    emblems[name] +
      `<g transform="translate(40 120)">${ribbon(480, 160, hue)}</g>` +
      text(words, 280, 199, 68, {
        font: 'serif',
        fill: paint('v', white, gold.light),
        edge: hue.dark,
        edgeWidth: 12,
        spacing: 2,
      }),
  ),
})

/** Crosshair of the revolver, almost empty in the middle: the target's face stays visible. */
const crosshair = sheet(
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

/**
 * Medal with the number `place`, which is also the file name. The two ribbon tails come first so
 * that the disc hides their upper ends. The radii 40 and 36 leave a dark rim of 4.
 */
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

/**
 * File name, words and colours. The words become part of the picture, so they can be changed
 * without touching the path.
 */
const titles: [string, string, Hue][] = [
  ['xinhuihe', '新回合', gold],
  ['zhiyi', '质疑', amber],
  ['yunqibaobiao', '运气爆表', leaf],
  ['zhiyishibai', '质疑失败', steel],
  ['yihanchuju', '遗憾出局', evil],
  ['wanfa', '玩法', gold],
]

/**
 * Ranks are numbered by position: gold becomes 1.png, steel 2.png, amber 3.png and lilac 4.png, so
 * reordering the colours recolours the places. In danhen.png the cracks all start at the centre,
 * 80, 80, and the two discs drawn after them cover that meeting point with the hole.
 */
export const cards: Picture[] = [
  ...faces.map(face),
  { path: 'static1/gameH/joker.png', width, height, svg: joker },
  { path: 'static1/gameH/theCard.png', width, height, svg: back },
  small('static1/gameH/dui.png', disc(leaf, stroke(tick, white, 12))),
  small('static1/gameH/cuo.png', disc(evil, stroke(cross, white, 12))),
  ...titles.map(([name, words, hue]) => title(`static1/gameH/${name}.png`, words, hue)),
  { path: 'static1/gameH/miaozhun.png', width: 240, height: 240, svg: crosshair },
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
  { path: 'static1/gameH/drum.png', width: 660, height: 660, svg: drum },
  { path: 'static1/gameH/band.png', width: 750, height: 330, svg: titleBand },
  { path: 'static1/gameH/rays.png', width: 660, height: 660, svg: sunburst },
  { path: 'static1/gameH/danger.png', width: 375, height: 812, svg: danger },
  result('winner', '最后赢家', gold),
  result('ranking', '本局排名', evil),
  small('static1/gameH/revolver.png', sign('revolver', white, 100)),
  small('static1/gameH/invite.png', sign('three-friends', white)),
  small('static1/gameH/rules.png', sign('rule-book', white)),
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
