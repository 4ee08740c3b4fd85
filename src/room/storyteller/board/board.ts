import { StoryRole } from '@/records'
import { gameBRoleList, type StorytellerRole } from '@/store/modules/game/storytellerRoles'
import { rolePictures } from '../roles'

export type RoleType = StorytellerRole['roleType']
/** Townsfolk, outsiders, minions, demon. */
export const roleTypes = [1, 2, 3, 4] as const satisfies readonly RoleType[]

/** Role that can be chosen for a game. */
export interface BoardRole {
  readonly roleId: number
  readonly name: string
  readonly type: RoleType
  readonly picture: string
}

/** Roles of a game: their ids by type, in the order in which they were chosen. */
export type Board = Readonly<Record<RoleType, readonly number[]>>

/** Number of outsiders that the baron adds. They replace the same number of townsfolk. */
const outsidersAddedByBaron = 2

export const builtInRoles: readonly BoardRole[] = gameBRoleList.map(
  ({ roleId, roleName, roleType }) => ({
    roleId,
    name: roleName,
    type: roleType,
    picture: rolePictures.card(roleId),
  }),
)

export const emptyBoard: Board = { 1: [], 2: [], 3: [], 4: [] }
/** Roles at the beginning of the setup: the demon is already chosen, because there is only one. */
export const newBoard: Board = { ...emptyBoard, 4: [1] }

/** Returns how many roles of each type a game needs. A chosen baron changes these numbers. */
export const quotas = (players: number, board: Board): Readonly<Record<RoleType, number>> => {
  const extraOutsiders = board[3].includes(StoryRole.baron) ? outsidersAddedByBaron : 0
  const minions = players >= 10 ? 2 : 1
  // With fewer than 7 players there are no outsiders, except those that the baron adds.
  const townsfolk = players >= 10 ? 7 : players >= 7 ? 5 : players - 2
  return {
    1: townsfolk - extraOutsiders,
    2: players - townsfolk - minions - 1 + extraOutsiders,
    3: minions,
    4: 1,
  }
}

/**
 * Returns the chosen roles after a tap on a role, and a message for the player if the tap had no
 * effect or removed other roles.
 */
export const toggleRole = (
  board: Board,
  { roleId, type }: Pick<BoardRole, 'roleId' | 'type'>,
  players: number,
): { readonly board: Board; readonly message?: string } => {
  const isChosen = board[type].includes(roleId)
  if (!isChosen && board[type].length >= quotas(players, board)[type])
    return { board, message: '已到达选择上限' }
  const next: Board = {
    ...board,
    [type]: isChosen ? board[type].filter((id) => id !== roleId) : [...board[type], roleId],
  }
  if (roleId !== StoryRole.baron) return { board: next }
  // The baron changes how many townsfolk and outsiders are allowed: remove those that are too many.
  const [reducedType, name] = isChosen ? ([2, '外来者'] as const) : ([1, '村民'] as const)
  const limit = quotas(players, next)[reducedType]
  if (next[reducedType].length <= limit) return { board: next }
  return {
    board: { ...next, [reducedType]: next[reducedType].slice(0, limit) },
    message: `村民、外来者人数限制变更，${name}数量超出，已删除多选的${name}`,
  }
}

/** Groups role ids by type. The ids are numbered by type: the demon first, the townsfolk last. */
export const boardOf = (ids: readonly (number | string)[]): Board => {
  const board: Record<RoleType, number[]> = { 1: [], 2: [], 3: [], 4: [] }
  for (const id of ids.map(Number)) board[id < 2 ? 4 : id < 6 ? 3 : id < 10 ? 2 : 1].push(id)
  return board
}

/** Returns the first type with too few or too many roles; undefined if the setup is complete. */
export const unfinishedType = (board: Board, players: number) => {
  const neededCounts = quotas(players, board)
  return roleTypes.find((type) => board[type].length !== neededCounts[type])
}

export const hasDrunkard = (board: Board) => board[2].includes(StoryRole.drunk)

export const roleIds = (board: Board) => roleTypes.flatMap((type) => board[type])
