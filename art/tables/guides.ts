/*
 * Builds the pictures of the strategy pages as a list of Picture records, each pairing an output
 * path with its drawing. Posters are made from lists of blocks, the table of player numbers is
 * drawn here by hand, and the three night and day orders come from the story table. Role ids are
 * looked up while the module loads, so the role list must be complete before this one is read.
 */
import { amber, evil, good, lilac, paper, sky, white, gold, night } from '../palette'
import { order, poster, type Block } from '../posters'
import { teamRoles } from '../roles'
import { box, edge, sheet, text, type Picture } from '../svg'
import { byDay, firstNight, laterNights } from './story'

/**
 * Turns a role id into a poster block. The exclamation mark only quiets the type checker: an id
 * that teamRoles lacks would put undefined into the block, so a renamed id must be changed here
 * too.
 */
const role = (id: string, say: string): Block => ({
  role: teamRoles.find((one) => one.id === id)!,
  say,
})

/** Number of players, then of townsfolk, outsiders, minions and demons. */
const roleCounts = [
  ['人数', '村民', '外来者', '爪牙', '恶魔'],
  ['7人', '5', '0', '1', '1'],
  ['8人', '5', '1', '1', '1'],
  ['9人', '5', '2', '1', '1'],
  ['10人', '7', '0', '2', '1'],
  ['11人', '7', '1', '2', '1'],
  ['12人', '7', '2', '2', '1'],
]

/**
 * Seven rows stand 63 apart, so the last one (y = 6) covers 388 to 450 and just fits inside the
 * border; an eighth needs a taller picture. Row 0 is the dark heading with white text, odd rows
 * get a darker stripe, and the first column is violet. Column centres run from 74 to 566, leaving
 * 74 at both sides. In the rows of numbers the last four add up to the first: 9 = 5 + 2 + 1 + 1.
 */
const boardTable: Picture = {
  path: 'static1/strategy/2.png',
  width: 640,
  height: 460,
  colours: 64,
  svg: sheet(
    640,
    460,
    box(2, 2, 636, 456, 20, paper.light, edge(gold.deep, 4)) +
      roleCounts
        .map(
          (row, y) =>
            (y % 2 ? box(8, 10 + y * 63, 624, 62, 8, paper.main) : '') +
            (y ? '' : box(8, 10, 624, 62, 12, night.indigo)) +
            row
              .map((cell, x) =>
                text(cell, 74 + x * 123, 41 + y * 63, 28, {
                  fill: y ? (x ? paper.ink : '#6238ad') : white,
                }),
              )
              .join(''),
        )
        .join(''),
  ),
}

/**
 * Posters and tables share numbers and differ only in the extension: 2.jpg is the poster of rules
 * while 2.png is the table of player numbers, so neither part of a path can be dropped.
 */
export const guides: Picture[] = [
  poster('static1/strategy/1-1.jpg', '邪恶方', [
    { say: '坏人开局就认识彼此（奥伯伦除外）。混进任务队伍，让三个任务失败，或者在最后刺中梅林。' },
    role('mgn', '派西维尔分不清你和梅林。像梅林一样说话，把他骗到你这边。'),
    role('ck', '好人完成三个任务后，你有一次刺杀的机会。整局都要留心谁知道得太多。'),
    role('hld', '梅林看不见你。放心去当一个最可信的忠臣。'),
    role('abl', '你不认识同伴，同伴也不认识你。梅林看得见你，用坏票证明自己。'),
    role('zy', '没有特别的能力，就替莫甘娜和刺客吸引怀疑。'),
  ]),
  poster('static1/strategy/1-2.jpg', '正义方', [
    { say: '好人靠发言和投票找出同伴，完成三个任务，还要藏好梅林。' },
    role('ml', '你看得见坏人（黑老大除外）。给线索，但别说得太明白，小心刺客。'),
    role('pxwe', '你看见梅林和莫甘娜，却分不清谁是谁。找出真正的梅林，替他挡刀。'),
    role('zc1', '你只知道自己是好人。听发言、看投票，敢于带队，也能迷惑刺客。'),
  ]),
  poster('static1/strategy/2.jpg', '规则流程', [
    { head: '获胜条件', hue: lilac },
    {
      sign: 'checked-shield',
      hue: good,
      name: '正义方',
      say: '三个任务成功，并且梅林没有被刺中。',
    },
    { sign: 'broken-shield', hue: evil, name: '邪恶方', say: '三个任务失败，或者最后刺中梅林。' },
    { head: '一个任务', hue: sky },
    {
      steps: [
        ['queen-crown', '队长组队'],
        ['talk', '轮流发言'],
        ['vote', '全员投票'],
        ['card-play', '队员出牌'],
      ],
    },
    {
      say: '队长挑选队员，大家依次发言，队长可以改一次队伍。超过半数同意，队伍出发；否则由下一位玩家当队长。',
    },
    {
      say: '队员暗中出牌。好人只能出好票，坏人可以选择。有一张坏票，任务就失败；保护轮要两张坏票才失败。',
    },
    { head: '女神与刺杀', hue: amber },
    {
      sign: 'crystal-ball',
      hue: lilac,
      name: '女神',
      say: '持有女神的玩家可以查看一人的阵营，之后女神交给被查看的人。',
    },
    {
      sign: 'plain-dagger',
      hue: evil,
      name: '刺杀',
      say: '好人完成三个任务后，坏人讨论并选出梅林。',
    },
  ]),
  poster('static1/strategy/3.jpg', '高阶玩法', [
    { head: '看票型', hue: sky },
    { say: '谁总是同意失败的队伍，谁总是反对成功的队伍，比他说的话更可靠。' },
    { head: '记任务', hue: good },
    { say: '成功任务里的队员不一定都是好人，坏人会藏一张好票。失败任务里至少有一个坏人。' },
    { head: '藏梅林', hue: lilac },
    { say: '忠臣可以装作知道得很多，派西维尔要站得比梅林更靠前。' },
    { head: '当坏人', hue: evil },
    { say: '第一个任务常常值得出好票。两个坏人同在队里时，先想好由谁出坏票。' },
    { head: '发言', hue: amber },
    { say: '说清楚你怀疑谁、为什么、下一队想带谁。时间不多，先说结论。' },
  ]),
  boardTable,
  order('static1/strategy/3.png', '首夜', firstNight, 760),
  order('static1/strategy/4.png', '之后每夜', laterNights, 760),
  order('static1/strategy/5.png', '白天', byDay, 760),
]
