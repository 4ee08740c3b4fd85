import { oneOf, type Random, shuffled } from '../chance'
import { Role, roleIds, rolesOf, RoleType, typeOf } from './roles'

export interface DealtRole {
  readonly role: number
  /** Role that the player is told. It differs from `role` only for the drunk. */
  readonly shown: number
}

/** Returns the number of roles of each type that a game must have. */
export const quotas = (players: number, hasBaron: boolean): Readonly<Record<number, number>> => {
  const minions = players >= 10 ? 2 : 1
  const fullTown = players >= 10 ? 7 : 5
  const townsfolk = Math.min(fullTown, players - minions - 1) - (hasBaron ? 2 : 0)
  return {
    [RoleType.townsfolk]: townsfolk,
    [RoleType.outsider]: players - townsfolk - minions - 1,
    [RoleType.minion]: minions,
    [RoleType.demon]: 1,
  }
}

export const isBoard = (roles: readonly number[], players: number) => {
  const needed = quotas(players, roles.includes(Role.baron))
  return (
    new Set(roles).size === roles.length &&
    roles.every((role) => roleIds.includes(role)) &&
    Object.entries(needed).every(
      ([type, count]) => roles.filter((role) => typeOf(role) === Number(type)).length === count,
    )
  )
}

export const randomBoard = (players: number, random: Random): number[] => {
  const some = (type: number, count: number) => shuffled(rolesOf(type), random).slice(0, count)
  const minions = some(RoleType.minion, quotas(players, false)[RoleType.minion])
  const needed = quotas(players, minions.includes(Role.baron))
  return [
    ...some(RoleType.townsfolk, needed[RoleType.townsfolk]),
    ...some(RoleType.outsider, needed[RoleType.outsider]),
    ...minions,
    Role.demon,
  ]
}

const offBoard = (board: readonly number[]) =>
  rolesOf(RoleType.townsfolk).filter((role) => !board.includes(role))

/** Whether the drunk can be told this role: it must be a townsfolk role that isn't in the game. */
export const isForDrunk = (board: readonly number[], role: number) => offBoard(board).includes(role)

/** Deals the roles. The drunk is told the role `drunkShown`, by default a random one. */
export const deal = (
  seats: readonly number[],
  board: readonly number[],
  random: Random,
  drunkShown?: number,
): Map<number, DealtRole> => {
  const roles = shuffled(board, random)
  const belief = drunkShown ?? oneOf(offBoard(board), random)
  return new Map(
    seats.map((seat, index) => {
      const role = roles[index]
      return [seat, { role, shown: role === Role.drunk ? belief : role }]
    }),
  )
}
