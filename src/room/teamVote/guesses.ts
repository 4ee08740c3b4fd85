import { roleArr } from '@/store/modules/game/tables'

const good = [1, 3, 8, 9]

export const guessedRoleColour = (role: number) => (good.includes(role) ? '#769FF9' : '#F99999')

/** Returns one character of a role's name: 兰 for both Lancelots, the first character for others. */
export const guessedRoleLabel = (role: number) => {
  const [first, second] = roleArr[role]
  return second === '兰' ? second : first
}
