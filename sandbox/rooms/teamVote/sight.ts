import { TeamVoteRole as Role } from '../../../src/records'
import { isEvil } from './lineUp'

const evilFriends: readonly number[] = [Role.boss, Role.morgana, Role.assassin, Role.minion]
const merlinOrMorgana: readonly number[] = [Role.merlin, Role.morgana]

/** Returns what a player with role `own` learns about role `other` when roles are dealt. */
export const seenAtDeal = (own: number, other: number): number => {
  if (own === Role.merlin)
    return isEvil(other) && other !== Role.boss ? Role.knownEvil : Role.hidden
  if (own === Role.percival) {
    return merlinOrMorgana.includes(other) ? Role.merlinOrMorgana : Role.hidden
  }
  return evilFriends.includes(own) && evilFriends.includes(other) ? other : Role.hidden
}

/** Texts for the values of `seenAtDeal`: roles, and hints such as "Merlin or Morgana". */
export const roleLabels: Readonly<Record<number, string>> = {
  [Role.boss]: '黑老大',
  [Role.morgana]: '莫甘娜',
  [Role.assassin]: '刺客',
  [Role.minion]: '爪牙',
  [Role.evilLancelot]: '坏兰斯洛特',
  [Role.knownEvil]: '坏人',
  [Role.merlinOrMorgana]: '梅林或莫甘娜',
}

/** Returns a text with the players whose role or camp the player on `ownSeat` knows at first. */
export const dealText = (
  own: number,
  roles: ReadonlyMap<number, number>,
  ownSeat: number,
  see = seenAtDeal,
) =>
  [...roles]
    .filter(([seat]) => seat !== ownSeat)
    .map(([seat, role]) => [seat, roleLabels[see(own, role)]] as const)
    .filter(([, name]) => name)
    .map(([seat, name]) => `${seat + 1}号（${name}）`)
    .join('、')
