import { roleArr } from '@/store/modules/game/tables'

export type Camp = 'good' | 'evil' | 'unclear'

export interface Role {
  readonly name: string
  /** Shorter name for the tag at a seat; by default `name`. */
  readonly tag?: string
  readonly camp: Camp
  /** Part of the picture's file names; undefined for ids 9 to 11, which aren't roles. */
  readonly stem?: string
}

/** Colours of the camps, e.g. for the role tags at the seats. */
export const campColour: Readonly<Record<Camp, string>> = {
  good: '#5EA2FF',
  evil: '#F25E5E',
  unclear: '#C271FF',
}

const dealt = (id: number, camp: Camp, stem: string): Role => ({ name: roleArr[id], camp, stem })

/** Roles by id. 9 to 11 aren't roles: they say what a player knows about another seat. */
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

/** Whether players can have this role. Ids 9 to 11 only say what a player knows about a seat. */
export const isRealRole = (role: number) => !!roles[role]?.stem

/** Returns the role ids in a text like "2,6", without those that aren't roles. */
export const listedRoles = (list = '') => list.split(',').map(Number).filter(isRealRole)

export const roleNames = (ids: readonly number[]) => ids.map((id) => roles[id].name).join('，')

/** Whether a role begins on the evil side. The Lancelots may change sides later. */
export const startsEvil = (role = 0) => roles[role]?.camp === 'evil'

/** Whether a role stays evil: its player may fail missions and propose an early assassination. */
export const isAlwaysEvil = (role = 0) => role <= 8 && startsEvil(role)

const picture = (prefix: string, stem?: string, type = 'png') =>
  stem && `/static/static1/game/${prefix}${stem}.${type}`

export const rolePictures = {
  portrait: (role: number) => picture('empty_', roles[role]?.stem),
  card: (role: number) => picture('', roles[role]?.stem, 'jpg'),
  /** Picture of the role's name. Its file name lacks the digit at the end of `stem`, if any. */
  lettering: (role: number) => picture('font_', roles[role]?.stem?.replace(/\d$/, '')),
}
