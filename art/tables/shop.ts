/*
 * Draws the pictures around payments, rewards, invitations and events, along with help for
 * switching on notifications. Helpers compose the repeated layouts (pop-up banner, event headline,
 * phone screen, guide scene), and the exported list calls them or builds single pictures in place.
 * Banner and its row of people share the height of the text strip, which is what makes the people
 * end just behind it. Most glyphs and shapes come as SVG strings, so the order of joining them is
 * the order of painting.
 */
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
import { medals } from '../posters'
import { roleNamed } from '../roles'
import { disc, figure, frame, plate, ribbon, sign, small, stage, title, tile } from '../shapes'
import { box, circle, edge, icon, paint, path, rays, sheet, text, type Picture } from '../svg'

/** Height of the strip at the bottom of a banner, which carries its text. */
const shelf = 164

/** A large picture for a pop-up: people or icons, with a headline and a line of text below. */
function banner(
  file: string,
  width: number,
  height: number,
  hue: Hue,
  art: string,
  words: string,
  under: string,
): Picture {
  // Caps the headline at 70 and shrinks it when a character's share of 80% of the width is less.
  // At a width of 600, five characters would allow 96, so 70 is used; seven give 480 / 7, about
  // 68.6. Each character counts as one full size, which overestimates Latin letters.
  const size = Math.min(70, (width * 0.8) / words.length)
  // The strip must be painted after the art, because it hides where the people end. At a height of
  // 720 it begins at 556; people of size 290 start at 208 and end at 570.5, so their last 14.5
  // units lie behind it. The headline and the lower line are placed from the bottom, at 612 and
  // 674 here, and so stay on the strip at any height. The lower line has a fixed size of 32 and
  // must be short enough.
  return {
    path: file,
    width,
    height,
    svg: sheet(
      width,
      height,
      stage(
        width,
        height,
        hue,
        circle(
          width / 2,
          height * 0.42,
          width * 0.42,
          paint('r', `${hue.light}aa`, `${hue.light}00`),
        ) + art,
        36,
      ) +
        path(`M0 ${height - shelf}H${width}V${height}H0Z`, paint('v', hue.deep, hue.dark)) +
        path(`M0 ${height - shelf}H${width}`, 'none', edge(gold.main, 5)) +
        frame(width, height) +
        text(words, width / 2, height - 108, size, {
          font: 'serif',
          fill: paint('v', white, gold.light, gold.main),
          edge: hue.dark,
          edgeWidth: 13,
        }) +
        text(under, width / 2, height - 46, 32, {
          fill: white,
          edge: hue.dark,
          edgeWidth: 6,
        }),
    ),
  }
}

/** Draws people side by side, behind the strip with the text. */
const trio = (names: string[], width: number, height: number, size: number) =>
  names
    .map((name, i) =>
      figure(
        roleNamed(name).who,
        width / 2 + (i - (names.length - 1) / 2) * size * 0.74 - size / 2,
        height - shelf - size * 1.2,
        size,
        size * 1.25,
      ),
    )
    .join('')

/** Top of an event page: its title between two people, with a curved lower edge. */
function headline(file: string, words: string, hue: Hue, [left, right]: string[]): Picture {
  // The clip path and the places of the people, crown and title are written for exactly this size,
  // so changing these two numbers alone would not resize the picture.
  const [width, height] = [750, 280]
  // Background, rays and people are inside the clipped group; crown and title follow its end tag,
  // so the curve never cuts them. The edge runs from 262 at the sides to 280 in the middle, half
  // of the way to the control point at 298, and so just touches the bottom. The people mirror each
  // other, each reaching 10 past its side, and their feet at 290 are clipped away. The id of the
  // clip path is fixed, so two headlines in one SVG document would clash.
  return {
    path: file,
    width,
    height,
    svg: sheet(
      width,
      height,
      `<clipPath id="curve"><path d="M0 0H750V262Q375 298 0 262Z"/></clipPath><g clip-path="url(#curve)">` +
        box(0, 0, width, height, 0, paint('v', hue.dark, hue.deep)) +
        `<g opacity=".16">${rays(375, 150, 560, 24, white)}</g>` +
        figure(roleNamed(left).who, -10, 70, 190, 220) +
        figure(roleNamed(right).who, 570, 70, 190, 220) +
        '</g>' +
        icon('laurel-crown', 375, 62, 100, gold.main, edge(line, 10)) +
        text(words, 375, 166, 92, {
          font: 'serif',
          fill: paint('v', white, gold.light, gold.main),
          edge: hue.dark,
          edgeWidth: 16,
        }),
    ),
  }
}

/**
 * A thick dark copy lies under the gradient one and shows as an outline. The closed and the open
 * chest share the position and size, so swapping one picture for the other does not make it jump.
 */
const chest = (glyph: string) =>
  icon(glyph, 50, 52, 90, line, edge(line, 30)) +
  icon(glyph, 50, 52, 90, paint('v', gold.light, gold.main, '#b5651d'))

/**
 * The first entry is both the file name and the key that notices compares, the second only the
 * text shown on the screen. Changing the first of the iPhone row would give it the menu path of
 * the other phones.
 */
const brand: [name: string, words: string, hue: Hue][] = [
  ['iPhone', 'iPhone', steel],
  ['huawei', '华为', evil],
  ['xiaomi', '小米', amber],
  ['oppo', 'OPPO', leaf],
  ['vivo', 'vivo', good],
  ['else', '安卓手机', lilac],
]

/** Draws the steps for switching on notifications on phones of one maker. */
function notices([name, words, hue]: (typeof brand)[number]): Picture {
  // Both menu paths have four steps, which is what the drawn screen can hold: the fourth row ends
  // at 558 and the screen at 616, while a fifth would reach 670.
  const steps =
    name === 'iPhone'
      ? ['设置', '通知', 'Morvanti', '允许通知']
      : ['设置', '应用管理', 'Morvanti', '通知管理']
  // The body surrounds the screen with a rim of 14 on each side, and both are centred at 280, half
  // of the width. The screen must follow the body, or the dark box would cover it.
  return {
    path: `brand/${name}.png`,
    width: 560,
    height: 640,
    colours: 128,
    svg: sheet(
      560,
      640,
      box(90, 10, 380, 620, 48, line) +
        box(104, 24, 352, 592, 36, '#f5f4f9') +
        box(220, 36, 120, 12, 6, '#d5d2e0') +
        text(words, 280, 92, 38, { fill: hue.deep }) +
        steps
          .map((step, i) => {
            // Top of the row. Rows are 82 high and 112 apart, which leaves gaps of 30, and their
            // contents are centred on y + 41.
            const y = 140 + i * 112
            // Taken from the length of the list, so the emphasis moves along if steps are added or
            // removed. This row shows the setting itself rather than a menu to open.
            const last = i === steps.length - 1
            // The last row has a thicker border in the maker's hue and a switch turned on: the
            // pill ends at 414 with a radius of 17, so a knob centred at 397 sits in its right end
            // with a margin of 3. The other rows end with a chevron whose tip is at y + 41, the
            // middle of the row. The border is passed as raw attributes because its colour and
            // width both depend on the row.
            return (
              box(
                126,
                y,
                308,
                82,
                20,
                white,
                `stroke="${last ? hue.main : '#e4e1ee'}" stroke-width="${last ? 5 : 2}"`,
              ) +
              circle(166, y + 41, 20, hue.main) +
              text(String(i + 1), 166, y + 41, 24) +
              text(step, 202, y + 41, 29, { anchor: 'start', fill: '#2f2a40' }) +
              (last
                ? box(350, y + 24, 64, 34, 17, '#3ec46d') + circle(397, y + 41, 14, white)
                : path(`M398 ${y + 30}l11 11l-11 11`, 'none', edge('#b4b0c0', 5)))
            )
          })
          .join(''),
    ),
  }
}

/** Small picture for the game guides: one or more icons on a bright background. */
const scene = (name: string, hue: Hue, signs: [string, Hue][]): Picture => ({
  path: `static1/strategy/${name}.png`,
  width: 600,
  height: 260,
  svg: sheet(600, 260, stage(600, 260, hue, medals(signs, 130, 150, 300))),
})

/**
 * Sizes are repeated in nested calls and must agree: the width and height given to trio have to be
 * those of its banner, or the people would no longer be centred or meet the strip, and ribbon and
 * plate likewise repeat the size of their picture. In trio, neighbours stand 0.74 of a size apart
 * around the middle, so three people of 290 are about 215 apart. Hues that need another shade are
 * spread into a new object, which leaves the shared palette unchanged for the other pictures.
 */
export const shop: Picture[] = [
  small('ze-checked Copy@1x.png', tile(leaf, sign('talk', white, 60))),
  small('zfb.png', tile(sky, text('支', 50, 50, 62))),
  small(
    'apple.png',
    tile({ ...steel, main: '#4a4658', deep: '#1d1930' }, sign('shiny-apple', white, 60)),
  ),
  small('static1/game/time_card.png', tile(gold, sign('hourglass', white, 64)), 240),
  ...brand.map(notices),
  small(
    'static1/game/gift_box.png',
    sign('present', paint('v', '#ffd98a', '#e2533f'), 86, line),
    240,
  ),
  small('static1/task/task8.png', chest('locked-chest'), 120),
  small('static1/task/task8_open.png', chest('open-treasure-chest'), 120),
  {
    path: 'static1/task/yilingqu.png',
    width: 120,
    height: 120,
    svg: sheet(
      120,
      120,
      `<g transform="rotate(-16 60 60)">${circle(60, 60, 50, '#ffffffcc', edge(evil.main, 5))}${circle(60, 60, 42, 'none', edge(evil.main, 2))}${text('已领取', 60, 60, 27, { fill: evil.main })}</g>`,
    ),
  },
  {
    path: 'static1/InitialTopUp/InitialTopUpLogo.png',
    width: 420,
    height: 260,
    svg: sheet(
      420,
      260,
      rays(210, 130, 200, 18, paint('r', '#ffe9adcc', '#ffe9ad00')) +
        medals(
          [
            ['cut-diamond', sky],
            ['present', rose],
            ['two-coins', gold],
          ],
          130,
          116,
          210,
        ),
    ),
  },
  title(
    'static1/InitialTopUp/InitialTopUpTitile2.png',
    '首充三天礼',
    gold,
    560,
    130,
    ribbon(560, 130, evil),
  ),
  banner(
    'static1/InitialTopUp/newbieJoinGroup.png.webp',
    600,
    720,
    lilac,
    trio(['忠臣', '共情者', '厨师'], 600, 720, 290),
    '新手进群',
    '领取新手福利',
  ),
  title(
    'static1/InitialTopUp/groupoidLogo.png',
    '一起开局',
    gold,
    420,
    130,
    ribbon(420, 130, lilac),
  ),
  banner(
    'static1/InitialTopUp/groupoid.png',
    600,
    640,
    sky,
    trio(['梅林', '派西维尔', '莫甘娜'], 600, 640, 290),
    '进群领钻石',
    '每天都有固定车队',
  ),
  banner(
    'notice/gloryBattlePass.png',
    720,
    880,
    evil,
    trio(['坏兰斯洛特', '好兰斯洛特'], 720, 880, 400) +
      icon('laurels-trophy', 360, 130, 170, gold.main, edge(line, 10)),
    '荣耀战令',
    '签到、对局都有奖励',
  ),
  headline('pass/title.png', '荣耀签到', lilac, ['忠臣', '梅林']),
  headline('contest/title.png', '王者之战', evil, ['好兰斯洛特', '莫甘娜']),
  // Gifts in the packs of the card-game contest.
  ...(
    [
      ['kiss', 'lips', rose],
      ['doom', 'death-skull', steel],
      ['cheers', 'glass-celebration', amber],
    ] as const
  ).map(([name, glyph, hue]) =>
    small(
      `contest/${name}.png`,
      sign(glyph, line, 88, line) + sign(glyph, paint('v', hue.light, hue.main)),
      200,
    ),
  ),
  {
    path: 'pass/bag.png',
    width: 702,
    height: 150,
    svg: sheet(
      702,
      150,
      box(0, 0, 702, 150, 0, paint('h', evil.dark, evil.main, amber.main)) +
        `<g opacity=".2">${rays(540, 90, 520, 18, white)}</g>` +
        icon('swap-bag', 560, 78, 128, line, edge(line, 24)) +
        icon('swap-bag', 560, 78, 128, paint('v', gold.light, evil.main)) +
        text('超级福袋', 190, 76, 62, {
          font: 'serif',
          fill: paint('v', white, gold.light),
          edge: evil.dark,
          edgeWidth: 12,
        }),
    ),
  },
  {
    path: 'invitation/invitation1.png',
    width: 640,
    height: 130,
    svg: sheet(640, 130, plate(640, 130, '邀请好友一起玩')),
  },
  banner(
    'invitation/rewards.png',
    690,
    420,
    lilac,
    trio(['占卜师', '市长', '洗衣妇'], 690, 420, 210),
    '邀好友得钻石',
    '好友完成签到和实名认证就到账',
  ),
  banner(
    'static1/strategy/yaoqing.png',
    640,
    480,
    rose,
    trio(['厨师', '共情者', '调查员'], 640, 480, 240),
    '分享赢大礼',
    '你和好友各得200钻',
  ),
  {
    path: 'static1/strategy/invite_btn.png',
    width: 420,
    height: 110,
    svg: sheet(420, 110, plate(420, 110, '立即邀请')),
  },
  scene('ganm_win', good, [
    ['laurels-trophy', gold],
    ['upgrade', leaf],
  ]),
  scene('level', lilac, [
    ['visored-helm', leaf],
    ['checked-shield', sky],
    ['queen-crown', gold],
  ]),
  scene('treasure_box', amber, [
    ['locked-chest', amber],
    ['cut-diamond', sky],
    ['hearts', evil],
  ]),
  scene('game_give_gift', sky, [
    ['wallet', gold],
    ['cut-diamond', sky],
  ]),
  scene('give_gift', rose, [
    ['present', rose],
    ['hearts', evil],
  ]),
  scene('money', leaf, [
    ['two-coins', gold],
    ['cut-diamond', sky],
  ]),
  small('static1/game/wheel.png', disc(lilac, sign('cartwheel', gold.light, 72))),
  small(
    'static1/my/diamond_bag.png',
    disc({ ...lilac, deep: night.deep }, sign('swap-bag', paper.main, 60)),
  ),
]
