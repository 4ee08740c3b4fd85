/*
 * Builds the `story` list of pictures, mostly as SVG text composed from the shared shapes and the
 * palette. `storyRoles` feeds it twice: whole, for the pictures of each role, and through `roles`,
 * which picks and orders entries for the lists of the night and the day. The two night lists are
 * drawn side by side in one chart, and the guide's blocks become a poster. Everything is computed
 * once, when the module loads, so a constant must stand above the code that reads it.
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
  rose,
  sky,
  steel,
  white,
} from '../palette'
import { order, poster, type Block } from '../posters'
import { storyRoles, type Role } from '../roles'
import { disc, plate, portrait, roleCard, roleTile, sign, small, stroke } from '../shapes'
import { box, circle, edge, icon, paint, path, rays, sheet, type Picture } from '../svg'
import { numeral, seal } from './team'

/**
 * Ids count from 1 and mean a position in `storyRoles`: `roles(3, 1)` returns entries 2 and 0.
 * Moving an entry there changes these lists, and an id past the end gives undefined.
 */
const roles = (...ids: number[]): Role[] => ids.map((id) => storyRoles[id - 1])
const range = (count: number) => Array.from({ length: count }, (_, i) => i + 1)

/**
 * The order of the ids matters: the chart receives the roles in just this order.
 */
export const firstNight = roles(3, 1, 7, 10, 11, 12, 13, 14, 15, 5)
/**
 * Roles 10 to 13 are absent here, and 4, 16, 17 and 18 are new. Role 7 moves from third place to
 * the last but one.
 */
export const laterNights = roles(3, 17, 1, 4, 18, 16, 14, 15, 7, 5)
export const byDay = roles(20, 19, 9, 22)

/** Picture that appears when a day or night begins. */
const dayChange = (name: string, glyph: string, colours: string[], ink: string): Picture => ({
  path: `static1/gameb/${name}.png`,
  width: 520,
  height: 320,
  svg: sheet(
    520,
    320,
    rays(260, 160, 250, 18, paint('r', `${colours[0]}aa`, `${colours[0]}00`)) +
      circle(260, 160, 158, paint('r', `${colours[1]}ff`, `${colours[1]}99`, `${colours[1]}00`)) +
      icon(glyph, 260, 150, 200, ink, edge(ink, 24)) +
      icon(glyph, 260, 150, 200, paint('v', '#fffbe8', colours[0])) +
      path(
        'M40 272Q150 210 260 262Q370 214 480 272Q370 300 260 292Q150 300 40 272Z',
        paint('h', `${ink}00`, `${ink}cc`, `${ink}00`),
      ),
  ),
})

/**
 * Puts two charts of 230 x 660 units next to each other, each stretched to 300 x 860. The left one
 * starts at 14 and the right one at 14 + 312 = 326, which leaves 12 between them and 14 at both
 * sides. Only the `svg` of what `order` returns is used.
 */
const nightChart: Picture = {
  path: 'static1/gameb/night_do.png',
  width: 640,
  height: 880,
  colours: 128,
  svg: sheet(
    640,
    880,
    box(0, 0, 640, 880, 0, white) +
      [[firstNight, '首夜'] as const, [laterNights, '之后每夜'] as const]
        .map(
          ([list, name], i) =>
            `<svg x="${14 + i * 312}" y="10" width="300" height="860" viewBox="0 0 230 660" preserveAspectRatio="none">${order('', name, [...list], 660).svg}</svg>`,
        )
        .join(''),
  ),
}

/**
 * The indexes into `storyRoles` count from 0 here: `storyRoles[5]` is the role that `roles(6)`
 * would return.
 */
const guide: Block[] = [
  { head: '胜负', hue: evil },
  { sign: 'angel-wings', hue: good, name: '善良方', say: '所有恶魔死亡，善良方获胜。' },
  { sign: 'imp-laugh', hue: evil, name: '邪恶方', say: '只剩下两名玩家存活，邪恶方获胜。' },
  { head: '一局的流程', hue: lilac },
  {
    steps: [
      ['moon', '夜晚'],
      ['sunrise', '天亮'],
      ['talk', '讨论'],
      ['vote', '提名投票'],
      ['gavel', '处决'],
    ],
  },
  {
    say: '夜里各角色依次行动；白天大家交换信息，提名可疑的人并投票。得票最多的人被处决，平票则无人被处决。',
  },
  { head: '好人怎么玩', hue: sky },
  {
    say: '先私下聊，再公开说。把得到的信息告诉信得过的人，比较谁的话互相矛盾。死亡玩家仍可发言，并留有最后一票。',
  },
  { head: '坏人怎么玩', hue: evil },
  { say: '选一个不在场的好人身份，编一套说得通的信息。保护小恶魔，必要时让爪牙去吸引怀疑。' },
  { head: '小心这些', hue: amber },
  { role: storyRoles[5], say: '酒鬼以为自己是村民，他得到的信息可能是错的。' },
  { role: storyRoles[2], say: '被投毒的玩家，当晚和第二天的技能都会失效。' },
  { role: storyRoles[7], say: '隐士是好人，却可能被当成邪恶角色。' },
]

/**
 * Two files per number, with the same drawing. From 10 on, the digits shrink from 54 to 44 to fit
 * into the seal. The file's number is the number shown, unlike the seats in `team.ts`, where
 * `0.png` shows a 1.
 */
const seatNumbers = range(15).flatMap((n) =>
  [`static1/gameC/num/game${n}.png`, `Num/${n}.png`].map((file) =>
    small(file, seal(numeral(n, n > 9 ? 44 : 54)), 72),
  ),
)

/**
 * In the spread entries, `scale` and `colours` come last so that they win over values from the
 * shape function.
 */
export const story: Picture[] = [
  ...storyRoles.flatMap((role) => [
    // The player's own role is shown across about half the screen, so draw it twice as large.
    { ...roleTile(`static1/gameb/setRole/${role.id}.png`, role), scale: 2 },
    portrait(`static1/gameb/setRole/empty_${role.id}.png`, role, 240),
    { ...roleCard(`static1/gameC/skill/${role.id}.png`, role, 270, 360), colours: 128 },
    portrait(`static1/gameC/9/${role.id}.png`, role, 200),
  ]),
  ...(
    [
      [1, evil, 'imp-laugh'],
      [3, leaf, 'poison-bottle'],
      [17, sky, 'checked-shield'],
      [20, amber, 'crossbow'],
    ] as const
  ).map(([id, hue, glyph]) =>
    small(`static1/gameC/skillIcon/${id}.png`, disc(hue, sign(glyph, white, 62))),
  ),
  ...(
    [
      ['sign_sleep', 'night-sleep', gold.main, 96],
      ['sign_vote', 'vote', gold.main, 96],
      ['sign_record', 'notebook', gold.main, 96],
      ['sign_sun', 'sun', gold.light, 96],
      ['sign_moon', 'moon', gold.light, 96],
      ['board_day', 'sunrise', '#ead6a8', 300],
      ['board_night', 'owl', '#443869', 300],
    ] as const
  ).map(([file, glyph, colour, size]) =>
    small(`static1/gameb/${file}.png`, sign(glyph, colour, 96), size),
  ),
  ...seatNumbers,
  ...['static1/gameC/9/jia.png', 'static1/jia.png'].map((file) =>
    small(file, disc(rose, stroke('M50 28V72M28 50H72', white, 11)), 64),
  ),
  dayChange('daydown', 'moon', ['#b9a8ff', '#4a3f8a'], night.deep),
  dayChange('dayup', 'sunrise', ['#ffb84a', '#ffe08a'], '#7a3a10'),
  nightChart,
  poster('static1/gameb/strategy.jpg', '攻略', guide),
  small(
    'ming-pop/close.png',
    circle(50, 50, 46, paint('v', steel.main, steel.deep), edge(gold.main, 5)) +
      stroke('M34 34L66 66M66 34L34 66', white, 9),
  ),
  {
    path: 'static1/game/6/queding.png',
    width: 240,
    height: 92,
    svg: sheet(240, 92, plate(240, 92, '确定')),
  },
  {
    path: 'static1/game/4/game18.png',
    width: 160,
    height: 160,
    svg: sheet(
      160,
      160,
      circle(80, 80, 70, 'none', edge(line, 16)) +
        circle(80, 80, 70, 'none', edge(paint('v', gold.light, gold.deep), 10)),
    ),
  },
]
