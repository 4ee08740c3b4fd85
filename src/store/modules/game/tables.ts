import type { TeamVoteRoleSet } from '@/records'

/** Names of the team-vote roles by id. */
export const roleArr: Readonly<Record<number, string>> = {
  0: '?',
  1: '梅林',
  2: '黑老大',
  3: '派西维尔',
  4: '莫甘娜',
  5: '刺客',
  6: '奥伯伦',
  7: '爪牙',
  8: '忠臣',
  9: '好兰',
  10: '坏兰',
}

/** Extra roles by player count until the room sends its own. */
export const roleSet: TeamVoteRoleSet = { 5: '', 6: '', 7: '6', 8: '7', 9: '2', 10: '2,6' }

export interface LevelTitle {
  readonly name: string
  readonly color: string
  readonly bColor: string
  readonly borColor?: string
}

const glow = '#E7FF00'

/** Titles and badge colours of the player levels 1 to 18. */
export const levelArr: Readonly<Record<number, LevelTitle>> = {
  1: { name: '见习骑士', color: '#101010', bColor: '#6FF0C6' },
  2: { name: '青铜骑士', color: '#101010', bColor: '#6FF0C6' },
  3: { name: '白银骑士', color: '#101010', bColor: '#FFFFFF' },
  4: { name: '黄金骑士', color: '#101010', bColor: '#F6E620' },
  5: { name: '圣骑士', color: '#101010', bColor: '#FF8A31' },
  6: { name: '青铜领主', color: '#fff', bColor: '#FF8A31' },
  7: { name: '白银领主', color: '#fff', bColor: '#AEAEAE' },
  8: { name: '黄金领主', color: '#fff', bColor: '#F3D300' },
  9: { name: '钻石领主', color: '#fff', bColor: '#4F6CFF' },
  10: { name: '青铜王者', color: '#fff', bColor: '#00A156' },
  11: { name: '白银王者', color: '#fff', bColor: '#FA5A5A' },
  12: { name: '黄金王者', color: '#fff', bColor: '#FF9900' },
  13: { name: '钻石王者', color: '#fff', bColor: '#D7431F' },
  14: { name: '国王之手', color: '#fff', bColor: '#A460FE', borColor: glow },
  15: { name: '梅林之眼', color: '#fff', bColor: '#a3ceff', borColor: glow },
  16: { name: '至尊之王', color: '#fff', bColor: '#a3ceff', borColor: glow },
  17: { name: '亚瑟王', color: '#fff', bColor: '#F731BD', borColor: glow },
  18: { name: '神隐', color: '#fff', bColor: '#A460FE', borColor: glow },
}

export const StorytellerRoleType = { townsfolk: 1, outsider: 2, minion: 3, demon: 4 } as const

export interface StorytellerRole {
  readonly roleId: number
  readonly roleName: string
  readonly roleTip: string
  readonly roleSkill: string
  readonly roleType: 1 | 2 | 3 | 4
}

const demon = '你是邪恶方的恶魔，杀死好人并尽量存活到最后'
const minion = '你是邪恶方的爪牙，扰乱好人并保护恶魔'
const outsider = '你是善良的外来者，帮助好人找到并处决恶魔'
const saint = '你是善良的外来者，帮助好人找到并处决恶魔，防止自己被处决'
const townsfolk = '你是善良的村民，用技能找到并处决恶魔'

const roles: readonly (readonly [string, StorytellerRole['roleType'], string, string])[] = [
  [
    '小恶魔',
    4,
    demon,
    '你知道三个不在场的村民身份。从第二夜起，每晚杀死一名玩家；若杀死自己，一名随机爪牙成为新的恶魔。',
  ],
  ['男爵', 3, minion, '你在场时，两个外来者替换两个村民（外来者+2，村民-2）。'],
  ['投毒者', 3, minion, '每晚选择一名玩家，他当晚和次日白天中毒：得到的信息可能有误，技能失效。'],
  ['猩红女郎', 3, minion, '恶魔死亡时，若还有至少5名玩家存活，你成为恶魔。'],
  [
    '间谍',
    3,
    minion,
    '每晚可以查看“魔法书”，看到所有玩家的身份和状态。你可能被当作某个善良身份，死后也是如此。',
  ],
  ['酒鬼', 2, '', ''],
  ['管家', 2, outsider, '每晚选择另一名玩家作为主人。次日只有他投票的轮次，你的票才有效。'],
  ['隐士', 2, outsider, '你可能被当作某个邪恶身份，死后也是如此。'],
  ['圣徒', 2, saint, '如果你被处决，善良阵营失败。'],
  ['洗衣妇', 1, townsfolk, '首夜，你会得知两名玩家中有一名是某个村民身份。'],
  [
    '图书管理员',
    1,
    townsfolk,
    '首夜，你会得知两名玩家中有一名是某个外来者身份；没有外来者时，你会得知没有。',
  ],
  ['调查员', 1, townsfolk, '首夜，你会得知两名玩家中有一名是某个爪牙身份。'],
  ['厨师', 1, townsfolk, '首夜，你会得知有多少对邪恶玩家相邻而坐。'],
  ['共情者', 1, townsfolk, '每晚，你会得知左右两名存活的邻座中有几名邪恶玩家。'],
  [
    '占卜师',
    1,
    townsfolk,
    '每晚选择两名玩家，得知其中是否有恶魔。有一名随机玩家整局都会被当作恶魔。',
  ],
  ['送葬者', 1, townsfolk, '除首夜外，每晚得知当天被处决玩家的身份。'],
  ['僧侣', 1, townsfolk, '从第二夜起，每晚保护另一名玩家，当晚恶魔无法杀死他。'],
  ['守鸦人', 1, townsfolk, '如果你在夜里死亡，选择一名玩家并得知他的身份。'],
  ['圣女', 1, townsfolk, '你第一次被提名时，如果提名者是村民，他立刻被处决。'],
  ['杀手', 1, townsfolk, '每局一次，白天公开射击一名玩家，如果他是恶魔则死亡。'],
  ['士兵', 1, townsfolk, '恶魔无法杀死你。'],
  ['市长', 1, townsfolk, '如果某天只剩三名玩家存活（包括你）且无人被处决，善良阵营获胜。'],
]

/** The 22 storyteller roles; ids 1 to 5 are the evil ones. */
export const gameBRoleList: readonly StorytellerRole[] = roles.map(
  ([roleName, roleType, roleTip, roleSkill], index) => ({
    roleId: index + 1,
    roleName,
    roleTip,
    roleSkill,
    roleType,
  }),
)

const ofType = (type: StorytellerRole['roleType']) =>
  gameBRoleList.filter(({ roleType }) => roleType === type)

/** The same roles by their type. */
export const gameBRoleTypeList = { 1: ofType(1), 2: ofType(2), 3: ofType(3), 4: ofType(4) } as const

/** Marks that a player can put on a storyteller seat, in the order of a note's characters. */
export const stateSet = [
  { color: '#F37BFB', name: '醉酒' },
  { color: '#3AD533', name: '中毒' },
  { color: '#454545', name: '克星' },
  { color: '#73B0FF', name: '善良' },
  { color: '#B8B8B8', name: '失效' },
  { color: '#B8D3FF', name: '主人' },
  { color: '#FFE70E', name: '守护' },
  { color: '#F99999', name: '邪恶' },
  { color: '#E86161', name: '恶魔' },
] as const
