import { StoryRole as Role } from '../../../src/records'

export { Role }
/** Types of roles, with the numbers that clients use. */
export const RoleType = { townsfolk: 1, outsider: 2, minion: 3, demon: 4 } as const

interface RoleText {
  readonly name: string
  readonly skill: string
}

const texts: readonly RoleText[] = [
  {
    name: '小恶魔',
    skill:
      '你知道三个不在场的普通村民身份。第二夜开始，你每晚可以杀死一名玩家。若你自杀，随机的一位爪牙将继任成为新的小恶魔。',
  },
  {
    name: '男爵',
    skill: '若出现男爵，则将两名外来者身份替换两名普通村民。即外来者人数+2，村民人数-2。',
  },
  {
    name: '投毒者',
    skill:
      '每夜，选择一名玩家下毒。其今晚和明天白天处于中毒状态。（获取信息可能错误，发动技能必定失效）',
  },
  { name: '猩红女郎', skill: '恶魔死亡时，若场上有不少于5名存活玩家，你成为新的恶魔。' },
  {
    name: '间谍',
    skill:
      '每夜，你可以观看“魔法书”。你有可能被玩家的技能视为一个属于好人的具体身份，即使你已经死了。(“魔法书”上记录了每位玩家的具体身份与所处状态等。）',
  },
  { name: '酒鬼', skill: '你以为自己是一名村民，但其实你的技能不会生效。' },
  {
    name: '管家',
    skill: '每夜，选择追随一名其他玩家，第二天白天投票时，只有他投票的轮次，你投票有效。',
  },
  { name: '隐士', skill: '你很有可能被玩家的技能视为一个邪恶方的具体角色，即使你已经死了。' },
  { name: '圣徒', skill: '若你被处决，则善良阵营失败。' },
  {
    name: '洗衣妇',
    skill: '首夜，你会得知两名玩家中存在一名具体的村民角色，但你不知道具体是谁。',
  },
  {
    name: '图书管理员',
    skill:
      '首夜，你会得知两名玩家中存在一名具体的外来者角色，但你不知道具体是谁。（如果没有外来者，你也会知道）',
  },
  {
    name: '调查员',
    skill: '首夜，你会得知两名玩家中存在一名具体的爪牙角色，但你不知道具体是谁。',
  },
  { name: '厨师', skill: '首夜，你会得知有多少对邪恶角色相邻。' },
  { name: '共情者', skill: '每夜，你会得知与你相邻的两个存活玩家中有几个是邪恶的。' },
  {
    name: '占卜师',
    skill:
      '每夜，你选择两名玩家，你查看其中是否有恶魔。注意：游戏开始时，随机一个玩家会被你的技能视为恶魔直到游戏结束，但你不知道是谁。',
  },
  { name: '送葬者', skill: '每个夜晚(除首夜)你会得知今天因处决而死去的玩家的具体角色。' },
  { name: '僧侣', skill: '第二夜开始，你可以守护一名其他玩家，他今晚不会被恶魔杀死。' },
  {
    name: '守鸦人',
    skill: '若你在夜间死亡，你可以选择一名玩家，然后查看他的具体角色。',
  },
  { name: '圣女', skill: '你第一次被提名时，若提名者是村民，他立刻被处决。' },
  {
    name: '杀手',
    skill:
      '每局游戏限一次，在白天任何时候，你可以公开刺杀一名玩家，如果他是恶魔，立刻死亡。如果不是，无事发生。',
  },
  { name: '士兵', skill: '你不会被恶魔杀死。' },
  {
    name: '市长',
    skill: '若某个白天仅有三名玩家存活（包括你）且没有人被处决，善良阵营直接获胜。',
  },
]

/** Role ids in the order of waking up: in the first night, and in all later nights. */
const wakingOrder: readonly (readonly number[])[] = [
  [3, 1, 7, 10, 11, 12, 13, 14, 15, 5],
  [3, 17, 1, 4, 18, 16, 14, 15, 7, 5],
]

export const roleIds = texts.map((_, index) => index + 1)

export const roleName = (role: number) => texts[role - 1]?.name ?? ''

export const roleSkill = (role: number) => texts[role - 1]?.skill ?? ''

/** Returns a role's place in the order of waking up, from 1; 0 if the role doesn't wake up. */
export const wakesAt = (role: number, night: 0 | 1) => wakingOrder[night].indexOf(role) + 1

export const typeOf = (role: number) => {
  if (role >= Role.washerwoman) return RoleType.townsfolk
  if (role >= Role.drunk) return RoleType.outsider
  return role === Role.demon ? RoleType.demon : RoleType.minion
}

export const isEvilRole = (role: number) => role >= Role.demon && role <= Role.spy

export const rolesOf = (type: number) => roleIds.filter((role) => typeOf(role) === type)

/** Returns the name of a seat as players see it: seat 0 is "1号". */
export const seatName = (seat: number) => `${seat + 1}号`

/**
 * Returns the seats that a text mentions, as "5号" or "5". Every number in the text counts as a
 * seat, even that in "2名" (two players).
 */
export const seatsIn = (text: string) =>
  [...text.matchAll(/\d+/g)].map(([number]) => Number(number) - 1)
