import { roleArr } from '@/store/modules/game/tables'

export type Camp = 'good' | 'evil' | 'unclear'

export interface Role {
  readonly name: string
  /** A shorter name for the tag of a seat. */
  readonly tag?: string
  readonly camp: Camp
  /** Stem of the picture files; what a player only suspects of another seat has none. */
  readonly stem?: string
}

/** Tag colours of the camps. */
export const campColour: Readonly<Record<Camp, string>> = {
  good: '#5EA2FF',
  evil: '#F25E5E',
  unclear: '#C271FF',
}

const dealt = (id: number, camp: Camp, stem: string): Role => ({ name: roleArr[id], camp, stem })

/** The roles of the team-vote games by id; 9 to 11 only tell what is known of a seat. */
export const roles: Readonly<Record<number, Role>> = {
  1: dealt(1, 'good', 'ml'),
  2: dealt(2, 'evil', 'hld'),
  3: dealt(3, 'good', 'pxwe'),
  4: dealt(4, 'evil', 'mgn'),
  5: dealt(5, 'evil', 'ck'),
  6: dealt(6, 'evil', 'abl'),
  7: dealt(7, 'evil', 'zy'),
  8: dealt(8, 'good', 'zc1'),
  9: { name: '好人', camp: 'good' },
  10: { name: '坏人', camp: 'evil' },
  11: { name: '梅/莫', camp: 'unclear' },
  12: { name: '好兰斯洛特', tag: '好兰', camp: 'good', stem: 'haolan' },
  13: { name: '坏兰斯洛特', tag: '坏兰', camp: 'evil', stem: 'huailan' },
}

/** A role that somebody plays, and no mere suspicion. */
export const isDealt = (role: number) => !!roles[role]?.stem

/** The roles that a room's setting lists; one that the app doesn't know plays without being told of. */
export const listedRoles = (list = '') => list.split(',').map(Number).filter(isDealt)

export const roleNames = (ids: readonly number[]) => ids.map((id) => roles[id].name).join('，')

/** The side on which a role begins. */
export const startsEvil = (role = 0) => roles[role]?.camp === 'evil'

/** Roles that are evil for good: they may fail missions and propose an early assassination. */
export const isAlwaysEvil = (role = 0) => role <= 8 && startsEvil(role)

const picture = (prefix: string, stem?: string, type = 'png') =>
  stem && `/static/static1/game/${prefix}${stem}.${type}`

export const rolePictures = {
  portrait: (role: number) => picture('empty_', roles[role]?.stem),
  card: (role: number) => picture('', roles[role]?.stem, 'jpg'),
  /** The servants have several portraits and one name. */
  lettering: (role: number) => picture('font_', roles[role]?.stem?.replace(/\d$/, '')),
}
