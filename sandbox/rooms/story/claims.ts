import { Role, roleName, seatName } from './roles'

/** What a player learnt last, and whom he had chosen for it. */
export interface Finding {
  readonly text: string
  readonly targets: readonly number[]
}

const names = (seats: readonly number[]) => seats.map(seatName).join('和')

/** What he says who learns nothing, or more than the others should know. */
const sayings: Readonly<Record<number, string>> = {
  [Role.hermit]: '查到我像坏人别当真',
  [Role.saint]: '处决我好人就输了',
  [Role.crowKeeper]: '我夜里死了能查一个人',
  [Role.maiden]: '村民提名我会被处决',
  [Role.killer]: '我能刺杀一次，找准恶魔再动手',
  [Role.soldier]: '恶魔杀不了我',
  [Role.mayor]: '剩三个人时别处决，好人就赢',
}
/** Nobody asks for the information that these would have. */
const disguises = [Role.soldier, Role.mayor, Role.maiden, Role.crowKeeper, Role.killer]

/** Whom an evil player pretends to be: somebody who isn't in the game, if he can. */
export const disguiseOf = (seat: number, board: readonly number[]) => {
  const absent = disguises.filter((role) => !board.includes(role))
  const open = absent.length ? absent : disguises
  return open[seat % open.length]
}

/** "我是…" with what speaks for it. */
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
