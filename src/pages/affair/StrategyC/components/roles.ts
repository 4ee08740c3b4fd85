/*
 * Prepares the roles for the guide: each group gets its name, its colour and the roles of its
 * type, in the order of `gameBRoleList`.
 */
import {
  drunkSkill,
  gameBRoleList,
  StorytellerRoleType as Type,
  type StorytellerRole,
} from '@/store/modules/game/storytellerRoles'

/** Role types in the order of the guide, each with its colour. */
const groups = [
  { type: Type.townsfolk, showName: '村民', colour: '#7fc2ff' },
  { type: Type.outsider, showName: '外来者', colour: '#96c2a9' },
  { type: Type.minion, showName: '爪牙', colour: '#eeca7a' },
  { type: Type.demon, showName: '恶魔', colour: '#f19898' },
] as const

/**
 * `||` also replaces an empty skill text, not just a missing one, with `drunkSkill`.
 */
const entry = ({ roleId, roleName, roleSkill }: StorytellerRole) => ({
  id: roleId,
  name: roleName,
  image: `/static/static1/gameC/skill/${roleId}.png`,
  roleSkill: roleSkill || drunkSkill,
})

export const roleGroups = groups.map((group) => ({
  ...group,
  roles: gameBRoleList.filter(({ roleType }) => roleType === group.type).map(entry),
}))
