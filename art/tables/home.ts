/*
 * Draws the lobby's artwork: room buttons, carousel banners, shortcut icons and the two layered
 * buttons of the home tab. Tables of names, hues and words are mapped through a few drawing
 * functions, and the results are gathered in one exported list. Tiles, banners and layered
 * pictures share one scale, while their coordinates stay in unscaled units. People are found by
 * role name as the module loads, so those names must match the role table.
 */
import {
  amber,
  evil,
  gold,
  good,
  leaf,
  lilac,
  line,
  rose,
  sky,
  steel,
  white,
  type Hue,
} from '../palette'
import { type Role, roleNamed } from '../roles'
import { disc, figure, sign, small, stage, tile } from '../shapes'
import { icon, sheet, text, type Picture } from '../svg'

/** Pixels per unit of the drawing: the text must be sharp on screens with a high resolution. */
const scale = 1.5

/** Returns the width of a text, measured in Chinese characters. */
const measure = (words: string) =>
  [...words].reduce((sum, letter) => sum + (letter < '~' ? 0.56 : 1), 0)

/** A wide button of the lobby: a name at the left, people or an icon at the right. */
function modeTile(
  name: string,
  width: number,
  height: number,
  hue: Hue,
  words: string,
  under: string,
  who: Role[] | string,
): Picture {
  // Base measure for people, taken from the height alone. On a tile of 300 by 180 it is 162, so
  // the first person starts at about 157 and ends about 3 short of the right edge. Each further
  // person starts half a size more to the left; as a figure is 0.86 of the size wide, neighbours
  // overlap, and the later one is painted in front. A string in place of the list means the name
  // of an icon.
  const size = height * 0.9
  const art =
    typeof who === 'string'
      ? icon(
          who,
          width - height * 0.48,
          height * 0.54,
          height * 0.78,
          `${hue.light}`,
          'opacity=".9"',
        )
      : who
          .map((one, i) =>
            figure(
              one.who,
              width - size * (0.88 + i * 0.5),
              height - size * 1.02,
              size * 0.86,
              size * 1.04,
            ),
          )
          .join('')
  // The title takes 0.24 of the height unless that would make it wider than half the tile, which
  // would push it into the art. On a tile of 300 by 180 the limits for 兰斯洛特 are 43.2 and 150 / 4 =
  // 37.5, so 37.5 wins; three characters would allow 50, so 43.2 wins.
  const letters = Math.min(height * 0.24, (width * 0.5) / measure(words))
  // With an empty second line the title moves to the middle of the height, and the && yields an
  // empty string that adds nothing to the drawing. The second line is 0.6 of the title's size and
  // is not measured itself, so it has to be short.
  return {
    path: `static1/home/${name}.png`,
    width,
    height,
    scale,
    svg: sheet(
      width,
      height,
      stage(width, height, hue, art) +
        text(words, width * 0.07, height * (under ? 0.36 : 0.5), letters, {
          anchor: 'start',
          font: 'serif',
          edge: hue.dark,
          edgeWidth: 7,
        }) +
        (under &&
          text(under, width * 0.07, height * 0.62, letters * 0.6, {
            anchor: 'start',
            fill: hue.light,
            edge: hue.dark,
            edgeWidth: 4,
          })),
    ),
  }
}

/** A wide picture for the lobby's carousel. */
function banner(name: string, hue: Hue, words: string, under: string, who: string[]): Picture {
  // The positions below are plain numbers that suit this size only; unlike modeTile, nothing here
  // adapts to another width or height.
  const [width, height] = [694, 190]
  // The first person covers 508 to 678 and the second 390 to 560, so they overlap by 52 and the
  // second is in front. Those with an odd index stand 18 lower. Even the higher ones reach 14 +
  // 204 = 218, below the bottom at 190, so no feet are seen floating. A third person would start
  // at 272, where the text may be.
  const figures = who.map((one, i) =>
    figure(roleNamed(one).who, width - 186 - i * 118, 14 + (i % 2) * 18, 170, 204),
  )
  // Text sizes are fixed, so the caller must keep the words short. With two people, 354 units are
  // free between the text's start at 36 and the second person at 390: about seven Chinese
  // characters in the headline and twelve in the line below. Text comes after the stage, so
  // anything too long runs over the people.
  return {
    path: `static1/home/banner_${name}.png`,
    width,
    height,
    scale,
    svg: sheet(
      width,
      height,
      stage(width, height, hue, figures.join('')) +
        text(words, 36, 76, 50, { anchor: 'start', font: 'serif', edge: hue.dark, edgeWidth: 7 }) +
        text(under, 36, 134, 28, { anchor: 'start', edge: hue.dark, edgeWidth: 4 }),
    ),
  }
}

/** Buttons for choosing a room type. Their file names end with the room's letter and variant. */
const modes: [name: string, hue: Hue, words: string, under: string, who: Role[]][] = [
  ['A1', good, 'Tolvane', '6人局', [roleNamed('梅林')]],
  ['A2', lilac, 'Tolvane', '10人局', [roleNamed('莫甘娜')]],
  ['G1', sky, '兰斯洛特', '8-10人', [roleNamed('好兰斯洛特')]],
  ['D1', leaf, '文字局', 'Tolvane', [roleNamed('奥伯伦')]],
  ['C1', evil, 'Ostravel', '自动说书', [roleNamed('小恶魔')]],
  ['B1', amber, 'Ostravel', '真人说书', [roleNamed('猩红女郎')]],
  ['H1', steel, 'Morvanti', '2-4人', [roleNamed('黑老大')]],
  ['E1', rose, '派对房', '唱歌聊天', [roleNamed('共情者')]],
]

/** Shortcuts of the lobby and of the player's own tab. */
const shortcuts: [name: string, hue: Hue, glyph: string][] = [
  ['task', leaf, 'checklist'],
  ['ranking', gold, 'trophy-cup'],
  ['shop', rose, 'shop'],
  ['invite', sky, 'love-letter'],
  ['guide', lilac, 'open-book'],
  ['level', amber, 'checked-shield'],
  ['coin', sky, 'cut-diamond'],
  ['replay', good, 'film-strip'],
  ['charm', evil, 'hearts'],
  ['medal', gold, 'ribbon-medal'],
  ['family', leaf, 'three-friends'],
  ['settings', steel, 'cog'],
]

/**
 * Rows of modes are spread straight into modeTile, so their order after the name must stay that of
 * its parameters from hue on. In the layered pairs both pictures measure 380 by 300, which lets
 * them line up when stacked; only the background carries the words. The second person is smaller
 * and further left, yet both end at 304 (112 + 192 and 136 + 168), so they seem to stand on one
 * floor.
 */
export const home: Picture[] = [
  modeTile('celerityOstravelC', 340, 260, evil, 'Ostravel', '自动说书', [roleNamed('小恶魔')]),
  modeTile('celerityOstravelB', 340, 260, amber, 'Ostravel', '真人说书', [roleNamed('猩红女郎')]),
  modeTile('home2', 336, 168, rose, '派对房', '', 'party-popper'),
  modeTile('home14', 336, 168, gold, '搜索房间', '', 'magnifying-glass'),
  ...modes.map(([name, ...rest]) => modeTile(`room_${name}`, 300, 180, ...rest)),
  // Each of the home tab's two large buttons needs two pictures: a background, and people that the
  // app moves in front of it.
  ...(
    [
      ['tolvane', lilac, '面对面', 'Tolvane', ['派西维尔', '梅林']],
      ['party', rose, 'Morvanti', '派对房', ['共情者', '厨师']],
    ] as const
  ).flatMap(([name, hue, words, under, who]): Picture[] => [
    {
      path: `static1/home/${name}_ground.png`,
      width: 380,
      height: 300,
      scale,
      svg: sheet(
        380,
        300,
        stage(380, 300, hue, '') +
          text(words, 28, 66, 52, {
            anchor: 'start',
            font: 'serif',
            edge: hue.dark,
            edgeWidth: 7,
          }) +
          text(under, 28, 118, 30, {
            anchor: 'start',
            fill: hue.light,
            edge: hue.dark,
            edgeWidth: 4,
          }),
      ),
    },
    {
      path: `static1/home/${name}_figures.png`,
      width: 380,
      height: 300,
      scale,
      svg: sheet(
        380,
        300,
        who
          .map((one, i) =>
            figure(roleNamed(one).who, 214 - i * 88, 112 + i * 24, 160 - i * 20, 192 - i * 24),
          )
          .join(''),
      ),
    },
  ]),
  ...shortcuts.map(([name, hue, glyph]) =>
    small(`static1/my/${name}.png`, tile(hue, sign(glyph, white, 62))),
  ),
  banner('weekend', amber, '周末奖金赛', '周六日 19:00，所有房间', ['刺客', '派西维尔']),
  banner('newYear', evil, '新年福袋', '每天做任务，转出好礼', ['猩红女郎', '共情者']),
  banner('lanterns', rose, '元宵灯会', '赏花灯，抽礼物', ['莫甘娜', '派西维尔']),
  banner('group', leaf, '官方玩家群', '约局、找车队、领奖励', ['共情者', '派西维尔']),
  banner('newbie', rose, '新手礼包', '完成第一局就能领取', ['忠臣', '市长']),
  banner('medals', lilac, '勋章墙', '你离下一枚还差几局？', ['梅林', '莫甘娜']),
  banner('pass', rose, '荣耀签到', '登录七日，奖励全拿', ['忠臣', '梅林']),
  banner('contest', evil, '王者之战', '开一局左轮，冲上今日榜', ['好兰斯洛特', '莫甘娜']),
  small('static1/home/tolvane.png', disc(lilac, sign('round-table', gold.light, 66, line))),
]
