/*
 * Decides which roles a game of a given size has, deals them to the seats, and checks the roles
 * chosen for a room. A role set maps a number of players to the ids of the extra roles, separated
 * by commas. `lineUp` adds these to four fixed roles and fills the other places with servants;
 * `deal` then hands out that list.
 */
import { TeamVoteRole as Role, type TeamVoteRoleSet } from '../../../src/records'
import { type Random, shuffled } from '../chance'
import type { RoomConfig } from '../kind'

export const minPlayers = 5
export const maxPlayers = 10

export const defaultRoleSet: TeamVoteRoleSet = {
  5: '',
  6: '',
  7: '6',
  8: '7',
  9: '2',
  10: '2,6',
}

const evilRoles: readonly number[] = [
  Role.boss,
  Role.morgana,
  Role.assassin,
  Role.oberon,
  Role.minion,
]
const extraRoles: readonly number[] = [Role.boss, Role.oberon, Role.minion]

export const isEvil = (role: number) => evilRoles.includes(role)

const idsOf = (text: string) => text.split(',').filter(Boolean).map(Number)

export const lineUp = (players: number, roleSet: TeamVoteRoleSet): number[] => {
  const evil = [Role.assassin, Role.morgana, ...idsOf(roleSet[players])]
  // The 2 is for Merlin and Percival. Seven players with one extra role have 3 evil roles, so 7 -
  // 3 - 2 = 2 servants.
  const servants = players - evil.length - 2
  return [...evil, Role.merlin, Role.percival, ...Array<number>(servants).fill(Role.servant)]
}

/** Deals the roles to the seats. Players who have bought a role get it. */
export const deal = (
  roles: readonly number[],
  seats: readonly number[],
  bought: ReadonlyMap<number, number>,
  random: Random,
): Map<number, number> => {
  const rest = [...roles]
  // Each bought role must be in `roles`: for a missing one `indexOf` gives -1, and `splice` takes
  // out the last entry.
  for (const role of bought.values()) rest.splice(rest.indexOf(role), 1)
  const pile = shuffled(rest, random)
  return new Map(seats.map((seat) => [seat, bought.get(seat) ?? pile.pop()!]))
}

/**
 * The number of extra roles must match the default, so a choice can change the evil roles but not
 * how many there are.
 */
const isExtraSet = (players: string, ids: readonly number[]) =>
  ids.length === idsOf(defaultRoleSet[players]).length &&
  new Set(ids).size === ids.length &&
  ids.every((id) => extraRoles.includes(id))

/** Reads the chosen room size and roles; undefined if the rules don't allow them. */
export const readRoleConfig = (text: string): Required<RoomConfig> | undefined => {
  try {
    const { max, roleData } = JSON.parse(text) as Required<RoomConfig>
    if (!(Number.isInteger(max) && max >= minPlayers && max <= maxPlayers)) return
    const checked = Object.entries(defaultRoleSet).map(([players, byDefault]) => {
      // A size that isn't mentioned gets its default. Without `roleData` this line throws, which
      // also refuses the text.
      const ids = idsOf(String(roleData[players] ?? byDefault))
      return isExtraSet(players, ids) ? [players, ids.join(',')] : undefined
    })
    // One bad entry refuses the whole configuration, even if it is for a size other than `max`.
    if (checked.every((entry) => entry)) {
      return { max, roleData: Object.fromEntries(checked as string[][]) }
    }
  } catch {
    // The text can't be read: return undefined.
  }
}
