// The store's index doesn't export this file: otherwise the first page would have to load it.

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
    '你知道三个不在场的普通村民身份。第二夜开始，你每晚可以杀死一名玩家。若你自杀，随机的一位爪牙将继任成为新的小恶魔。',
  ],
  [
    '男爵',
    3,
    minion,
    '若出现男爵，则将两名外来者身份替换两名普通村民。即外来者人数+2，村民人数-2。',
  ],
  [
    '投毒者',
    3,
    minion,
    '每夜，选择一名玩家下毒。其今晚和明天白天处于中毒状态。（获取信息可能错误，发动技能必定失效）',
  ],
  ['猩红女郎', 3, minion, '恶魔死亡时，若场上有不少于5名存活玩家，你成为新的恶魔。'],
  [
    '间谍',
    3,
    minion,
    '每夜，你可以观看“魔法书”。你有可能被玩家的技能视为一个属于好人的具体身份，即使你已经死了。(“魔法书”上记录了每位玩家的具体身份与所处状态等。）',
  ],
  ['酒鬼', 2, '', ''],
  [
    '管家',
    2,
    outsider,
    '每夜，选择追随一名其他玩家，第二天白天投票时，只有他投票的轮次，你投票有效。',
  ],
  ['隐士', 2, outsider, '你很有可能被玩家的技能视为一个邪恶方的具体角色，即使你已经死了。'],
  ['圣徒', 2, saint, '若你被处决，则善良阵营失败。'],
  ['洗衣妇', 1, townsfolk, '首夜，你会得知两名玩家中存在一名具体的村民角色，但你不知道具体是谁。'],
  [
    '图书管理员',
    1,
    townsfolk,
    '首夜，你会得知两名玩家中存在一名具体的外来者角色，但你不知道具体是谁。（如果没有外来者，你也会知道）',
  ],
  ['调查员', 1, townsfolk, '首夜，你会得知两名玩家中存在一名具体的爪牙角色，但你不知道具体是谁。'],
  ['厨师', 1, townsfolk, '首夜，你会得知有多少对邪恶角色相邻。'],
  ['共情者', 1, townsfolk, '每夜，你会得知与你相邻的两个存活玩家中有几个是邪恶的。'],
  [
    '占卜师',
    1,
    townsfolk,
    '每夜，你选择两名玩家，你查看其中是否有恶魔。注意：游戏开始时，随机一个玩家会被你的技能视为恶魔直到游戏结束，但你不知道是谁。',
  ],
  ['送葬者', 1, townsfolk, '每个夜晚(除首夜)你会得知今天因处决而死去的玩家的具体角色。'],
  ['僧侣', 1, townsfolk, '第二夜开始，你可以守护一名其他玩家，他今晚不会被恶魔杀死。'],
  ['守鸦人', 1, townsfolk, '若你在夜间死亡，你可以选择一名玩家，然后查看他的具体角色。'],
  ['圣女', 1, townsfolk, '你第一次被提名时，若提名者是村民，他立刻被处决。'],
  [
    '杀手',
    1,
    townsfolk,
    '每局游戏限一次，在白天任何时候，你可以公开刺杀一名玩家，如果他是恶魔，立刻死亡。如果不是，无事发生。',
  ],
  ['士兵', 1, townsfolk, '你不会被恶魔杀死。'],
  ['市长', 1, townsfolk, '若某个白天仅有三名玩家存活（包括你）且没有人被处决，善良阵营直接获胜。'],
]

/** The 22 roles of storyteller games. Those with ids 1 to 5 are evil. */
export const gameBRoleList: readonly StorytellerRole[] = roles.map(
  ([roleName, roleType, roleTip, roleSkill], index) => ({
    roleId: index + 1,
    roleName,
    roleTip,
    roleSkill,
    roleType,
  }),
)

/** Skill of the drunk, for lists of all roles. The drunk player's own card shows another role. */
export const drunkSkill = '你以为自己是一名村民，但你的技能不会生效，得到的信息也可能是错误的。'

const ofType = (type: StorytellerRole['roleType']) =>
  gameBRoleList.filter(({ roleType }) => roleType === type)

/** The roles of `gameBRoleList`, by type. */
export const gameBRoleTypeList = { 1: ofType(1), 2: ofType(2), 3: ofType(3), 4: ofType(4) } as const

/** Marks that a player can put on a seat, in the order of `StorytellerSeatNote.state`. */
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
