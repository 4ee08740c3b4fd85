/*
 * Makes the numbered pictures of the tutorial. Each slide holds its heading, text and a scene that
 * is already a string of SVG, built from a group of roles, a row of medals or a small imitation of
 * the lobby. Those strings are made while the table is read, so the helpers and the lobby picture
 * must be defined above it. The last step passes each slide to the lesson layout in table order.
 */
import {
  amber,
  evil,
  gold,
  good,
  leaf,
  lilac,
  line,
  paper,
  sky,
  steel,
  white,
  type Hue,
} from '../palette'
import { box, circle, edge, icon, paint, text } from '../svg'
import { group, lesson, medals } from '../posters'
import { teamRoles } from '../roles'

/**
 * Keeps the order of the ids given, not that of teamRoles, so a scene decides who comes first. An
 * unknown id would leave undefined in the group, as the exclamation mark checks nothing at run
 * time.
 */
const cast = (...ids: string[]) => ids.map((id) => teamRoles.find((role) => role.id === id)!)

/** Picture of the lobby's list of popular rooms, where a new player finds a game. */
const hotRooms = [
  { name: '风吹麦浪', seats: 6, taken: 5 },
  { name: '冬日暖炉', seats: 10, taken: 4 },
]
  .map(({ name, seats, taken }, i) => {
    // Cards are 315 wide and 335 apart: the first covers 50 to 365, the second 385 to 700. A third
    // would start at 720, so the row is meant for two.
    const x = 50 + 335 * i
    // Seats below the taken count are filled and the rest are rings: 6 seats with 5 taken give
    // five full dots and one ring. Ten seats end at x + 284, still inside the card.
    const dots = Array.from({ length: seats }, (_, seat) =>
      circle(x + 32 + 27 * seat, 638, 9, seat < taken ? amber.deep : 'none', edge(amber.deep, 3)),
    )
    // The card must come first, as later shapes are painted over it. The button of the first card
    // covers 220 to 344 by 676 to 742, and the white ring added after the cards surrounds it with
    // 12 to spare on each side. If the button or the card moves, the ring and the click icon must
    // move too.
    return (
      box(x, 528, 315, 236, 28, paint('v', paper.light, paper.main), edge(paper.deep, 4)) +
      text(name, x + 24, 582, 32, { fill: paper.ink, anchor: 'start' }) +
      dots.join('') +
      text(`${seats - taken}个空位`, x + 24, 710, 28, { fill: paper.ink, anchor: 'start' }) +
      box(x + 170, 676, 124, 66, 33, paint('v', gold.light, gold.main, gold.deep), edge(line, 4)) +
      text('加入', x + 232, 708, 32, { fill: paper.ink })
    )
  })
  .concat(
    text('热门房间', 50, 480, 40, { fill: gold.main, anchor: 'start' }),
    box(208, 664, 148, 90, 45, 'none', edge(white, 7)),
    icon('click', 360, 764, 84, white, edge(line, 20)),
  )
  .join('')

/** Pictures of the tutorial in order: heading, text, scene, colours, and text of the tap hint. */
const slides: [heading: string, say: string, scene: string, hue?: Hue, tap?: string][] = [
  [
    '欢迎入座',
    '这是一张圆桌，\n也是一场靠发言和推理\n找出同伴的游戏。',
    group(cast('pxwe', 'ml', 'mgn'), 300, 360),
  ],
  [
    '两个阵营',
    '好人想完成任务，\n坏人想让任务失败。\n坏人彼此认识。',
    group(cast('ml', 'zc1', 'ck', 'mgn'), 330, 300),
    lilac,
  ],
  [
    '好人阵营',
    '梅林看得见坏人，\n派西维尔保护梅林，\n忠臣靠推理找同伴。',
    group(cast('zc1', 'ml', 'pxwe'), 300, 360),
    good,
  ],
  [
    '坏人阵营',
    '莫甘娜假扮梅林，\n刺客最后可以刺杀，\n他们要混进队伍里。',
    group(cast('zy', 'mgn', 'ck'), 300, 360),
    evil,
  ],
  [
    '五个任务',
    '一局最多做五个任务。\n先成功三次，好人领先；\n失败三次，坏人获胜。',
    medals([
      ['checked-shield', good],
      ['broken-shield', evil],
      ['checked-shield', good],
    ]),
    gold,
  ],
  [
    '队长组队',
    '每一轮由队长\n挑选做任务的队员，\n盾牌上写着需要几人。',
    group(cast('pxwe'), 300, 400) + medals([['queen-crown', gold]], 350, 120),
    gold,
  ],
  [
    '轮流发言',
    '轮到你时打开麦克风，\n说说你信任谁、怀疑谁。',
    medals(
      [
        ['microphone', sky],
        ['talk', leaf],
      ],
      520,
      230,
    ),
    sky,
  ],
  [
    '全员投票',
    '队长确认队伍后，\n所有人同时投票。\n超过半数同意才能出发。',
    medals(
      [
        ['thumb-up', leaf],
        ['thumb-down', evil],
      ],
      520,
      240,
    ),
    leaf,
  ],
  [
    '投票没通过',
    '同意不到半数，\n就由下一位玩家当队长，\n重新挑选队员。',
    medals([
      ['queen-crown', steel],
      ['cycle', amber],
      ['queen-crown', gold],
    ]),
    amber,
  ],
  [
    '队员做任务',
    '队员暗中出一张牌。\n好人只能出好票，\n坏人可以选择出坏票。',
    medals(
      [
        ['checked-shield', good],
        ['broken-shield', evil],
      ],
      520,
      240,
    ),
    good,
  ],
  [
    '任务结果',
    '只要有一张坏票，\n任务就会失败。\n没人知道是谁出的。',
    medals(
      [
        ['holy-grail', gold],
        ['bloody-sword', evil],
      ],
      520,
      240,
    ),
    evil,
  ],
  [
    '女神查验',
    '女神可以查看\n一名玩家的阵营，\n说真话还是假话由她决定。',
    medals([['crystal-ball', lilac]], 520, 320),
    lilac,
  ],
  [
    '三次成功',
    '好人完成三个任务，\n离胜利还差一步：\n别让梅林被认出来。',
    group(cast('zc1', 'ml', 'pxwe'), 300, 360),
    gold,
  ],
  [
    '刺杀梅林',
    '坏人商量之后，\n刺客选出他心中的梅林。\n刺中了，坏人反败为胜。',
    group(cast('ck', 'ml'), 300, 400),
    evil,
  ],
  [
    '准备好了吗',
    '大厅的热门房间里，\n点一下加入，\n就能和大家边说边玩！',
    group(cast('abl', 'ml', 'haolan', 'mgn', 'hld'), 90, 230) + hotRooms,
    gold,
    '点一下回到大厅',
  ],
]

/**
 * File numbers come from the position in the table, starting at 1, so inserting a slide renames
 * all that follow. Slides without a hue or a tap hint pass undefined for them; only the last one
 * has a hint.
 */
export const lessons = slides.map(([heading, say, scene, hue, tap], i) =>
  lesson(`static1/tutorial/tutorial${i + 1}.jpg`, heading, say, scene, hue, tap),
)
