import { Role, roleName, seatName } from './roles'

/** A player's latest information from a night action, and the players chosen for that action. */
export interface Finding {
  readonly text: string
  readonly targets: readonly number[]
}

const names = (seats: readonly number[]) => seats.map(seatName).join('和')

/** Sentences that robots add to the role that they claim, instead of information from the night. */
const sayings: Readonly<Record<number, string>> = {
  [Role.hermit]: '查到我像坏人别当真',
  [Role.saint]: '处决我好人就输了',
  [Role.crowKeeper]: '我夜里死了能查一个人',
  [Role.maiden]: '村民提名我会被处决',
  [Role.killer]: '我能刺杀一次，找准恶魔再动手',
  [Role.soldier]: '恶魔杀不了我',
  [Role.mayor]: '剩三个人时别处决，好人就赢',
}
/** Roles that evil robots claim to have. Nobody expects information from these roles. */
const disguises = [Role.soldier, Role.mayor, Role.maiden, Role.crowKeeper, Role.killer]

/** Returns the role that an evil robot claims to have: if possible one that isn't in the game. */
export const disguiseOf = (seat: number, board: readonly number[]) => {
  const absent = disguises.filter((role) => !board.includes(role))
  const open = absent.length ? absent : disguises
  return open[seat % open.length]
}

/** Returns a robot's claim: "我是…", followed by its information or by a sentence for the role. */
export const claimOf = (role: number, { text, targets }: Finding = { text: '', targets: [] }) => {
  const chosen = names(targets)
  const told: Readonly<Record<number, string>> = {
    [Role.butler]: chosen && `今天跟着${chosen}投票`,
    [Role.monk]: chosen && `昨晚守护了${chosen}`,
    [Role.diviner]: chosen && `昨晚查了${chosen}，${text}`,
  }
  const news = told[role] ?? text.replace('今天', '昨天').replace('你', '我')
  return [`我是${roleName(role)}`, sayings[role] ?? news].filter(Boolean).join('，')
}
