import {
  gameBRoleList,
  type StorytellerRole,
  StorytellerRoleType,
} from '@/store/modules/game/storytellerRoles'

type Colours = Readonly<Record<StorytellerRole['roleType'], string>>

/** Names and colours by role type: townsfolk, outsiders, minions, demons. */
export const typeNames: Colours = { 1: '村民', 2: '外来者', 3: '爪牙', 4: '恶魔' }
export const seatColours: Colours = { 1: '#73B0FF', 2: '#27D723', 3: '#FFAF1A', 4: '#FF6969' }
export const noteColours: Colours = { 1: '#769FF9', 2: '#45DB3E', 3: '#FFB50E', 4: '#FF6969' }
/** Colours on a dark background. */
export const paleColours: Colours = { 1: '#99D2FF', 2: '#83E89D', 3: '#FFD399', 4: '#FFADAD' }

export const roleOf = (id: number | string | undefined) => gameBRoleList[Number(id) - 1]

export const isEvilRole = (id: number | undefined) =>
  (roleOf(id)?.roleType ?? 0) >= StorytellerRoleType.minion

interface Camp {
  /** 1 = good, 2 = evil. */
  readonly camp: 1 | 2
  readonly roleName: string
}

/** Ids that stand for all roles of a type. */
const groups: Readonly<Record<number, Camp>> = {
  100: { camp: 1, roleName: '外来者' },
  101: { camp: 1, roleName: '村民' },
  102: { camp: 2, roleName: '爪牙' },
}

/** Returns the side and the name of a role or role type; {} for an unknown id. */
export const campJudgment = (id: number): Partial<Camp> => {
  const role = roleOf(id)
  return role ? { camp: isEvilRole(id) ? 2 : 1, roleName: role.roleName } : (groups[id] ?? {})
}

export const rolePictures = {
  card: (id: number) => `/static/static1/gameb/setRole/${id}.png`,
  portrait: (id: number) => `/static/static1/gameb/setRole/empty_${id}.png`,
}
