/*
 * Holds constant lookup tables for team-vote roles and for player levels. The values of `roleSet`
 * are comma-separated keys of `roleArr`: "2,6" for ten players means 黑老大 and 奥伯伦, and "" means no
 * optional evil role. `roleSet` is also the initial value of the room field with the same name in
 * `roomState`. Tables typed as `Record<number, …>` accept any number as a key, but a level such as
 * 19 has no entry and gives undefined.
 */
import type { TeamVoteRoleSet } from '@/records'

/** Names of the team-vote roles by id. */
export const roleArr: Readonly<Record<number, string>> = {
  0: '?',
  1: '梅林',
  2: '黑老大',
  3: '派西维尔',
  4: '莫甘娜',
  5: '刺客',
  6: '奥伯伦',
  7: '爪牙',
  8: '忠臣',
  9: '好兰',
  10: '坏兰',
}

/** Ids of the optional evil roles in the default setup, by number of players. */
export const roleSet: TeamVoteRoleSet = { 5: '', 6: '', 7: '6', 8: '7', 9: '2', 10: '2,6' }

export interface LevelTitle {
  readonly name: string
  readonly color: string
  readonly bColor: string
  /**
   * Set only for levels 14 to 18, so readers must handle undefined for the lower ones.
   */
  readonly borColor?: string
}

/**
 * Shared border colour of levels 14 to 18: a change here affects all five.
 */
const glow = '#E7FF00'

/** Titles and badge colours of the player levels 1 to 18. */
export const levelArr: Readonly<Record<number, LevelTitle>> = {
  1: { name: '见习骑士', color: '#101010', bColor: '#6FF0C6' },
  2: { name: '青铜骑士', color: '#101010', bColor: '#6FF0C6' },
  3: { name: '白银骑士', color: '#101010', bColor: '#FFFFFF' },
  4: { name: '黄金骑士', color: '#101010', bColor: '#F6E620' },
  5: { name: '圣骑士', color: '#101010', bColor: '#FF8A31' },
  6: { name: '青铜领主', color: '#fff', bColor: '#FF8A31' },
  7: { name: '白银领主', color: '#fff', bColor: '#AEAEAE' },
  8: { name: '黄金领主', color: '#fff', bColor: '#F3D300' },
  9: { name: '钻石领主', color: '#fff', bColor: '#4F6CFF' },
  10: { name: '青铜王者', color: '#fff', bColor: '#00A156' },
  11: { name: '白银王者', color: '#fff', bColor: '#FA5A5A' },
  12: { name: '黄金王者', color: '#fff', bColor: '#FF9900' },
  13: { name: '钻石王者', color: '#fff', bColor: '#D7431F' },
  14: { name: '国王之手', color: '#fff', bColor: '#A460FE', borColor: glow },
  15: { name: '梅林之眼', color: '#fff', bColor: '#a3ceff', borColor: glow },
  16: { name: '至尊之王', color: '#fff', bColor: '#a3ceff', borColor: glow },
  17: { name: '亚瑟王', color: '#fff', bColor: '#F731BD', borColor: glow },
  18: { name: '神隐', color: '#fff', bColor: '#A460FE', borColor: glow },
}
