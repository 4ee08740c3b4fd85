import type { ScriptRole } from '@/records'

/** Role types, each with its two values of `roleTypeId`: the server may send either. */
export const scriptRoleTypes = [
  { name: '村民', types: ['4', '16'], colour: '#73B0FF' },
  { name: '外来者', types: ['5', '15'], colour: '#67c23a' },
  { name: '爪牙', types: ['6', '14'], colour: '#F99999' },
  { name: '恶魔', types: ['7', '13'], colour: '#E86161' },
] as const

const isOf = ({ roleTypeId }: ScriptRole, { types }: (typeof scriptRoleTypes)[number]) =>
  (types as readonly string[]).includes(`${roleTypeId}`)

export const colourOf = (role: ScriptRole) =>
  scriptRoleTypes.find((roleType) => isOf(role, roleType))?.colour

export const rolesOf = (roles: readonly ScriptRole[], roleType: (typeof scriptRoleTypes)[number]) =>
  roles.filter((role) => isOf(role, roleType))

/** Returns the roles with a position in a night's order of actions, sorted by that position. */
const inOrder = (
  roles: readonly ScriptRole[],
  placeOf: (role: ScriptRole) => number | string | undefined,
) =>
  roles
    .map((role) => ({ role, place: Number(placeOf(role)) }))
    .filter(({ place }) => place > 0)
    .sort((a, b) => a.place - b.place)

/**
 * Returns the rows of a table that shows in which order roles act at night. First night: row 1 has
 * all roles at position 1, row 2 those at position 2, and so on; a row may have several or none.
 * Later nights: each row has one role, but the last rows may have none.
 */
export const actionRows = (roles: readonly ScriptRole[]) => {
  const first = inOrder(roles, ({ actionOrder1 }) => actionOrder1)
  const later = inOrder(roles, ({ actionOrder2 }) => actionOrder2)
  const length = Math.max(1, first.at(-1)?.place ?? 0, later.length)
  return Array.from({ length: Math.floor(length) }, (_, index) => ({
    first: first.filter(({ place }) => place === index + 1).map(({ role }) => role),
    later: later[index]?.role,
  }))
}
