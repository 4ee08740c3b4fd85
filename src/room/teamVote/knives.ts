import { type AttackMark, TeamVoteRole } from '@/records'

/** One evil player's choice as the result of the assassination lists it. */
export interface KnifeLine {
  readonly role: number
  readonly seat: number
  /** none = he chose nobody */
  readonly target?: number
  readonly foundMerlin: boolean
  /** The heaviest knives decide; their targets stand out. */
  readonly isHeaviest: boolean
}

export const isAssassin = ({ launchAttackRoleId }: AttackMark) =>
  Number(launchAttackRoleId) === TeamVoteRole.assassin

/** The assassin who let the time pass has no mark; he is listed all the same. */
const withAssassin = (marks: readonly AttackMark[], assassinSeat: number): AttackMark[] => {
  if (marks.length === 1 || marks.some(isAssassin)) {
    const last = marks[marks.length - 1]
    return isAssassin(last) ? [last, ...marks.slice(0, -1)] : [...marks]
  }
  const idle = {
    launchAttackSeqId: assassinSeat,
    launchAttackRoleId: TeamVoteRole.assassin,
    acceptAttackSeqId: '',
    attackPoint: 0,
  } as const
  return [idle, ...marks]
}

/** The knives of a finished assassination, the heaviest first. */
export const knifeLines = (
  marks: readonly AttackMark[] = [],
  assassinSeat: number,
): readonly KnifeLine[] => {
  const counted = marks[0]?.attackPoint ? marks : []
  const listed = withAssassin(
    [...counted].sort((a, b) => b.attackPoint - a.attackPoint),
    assassinSeat,
  )
  return listed.map((mark) => {
    const target = mark.acceptAttackSeqId
    return {
      role: mark.launchAttackRoleId,
      seat: mark.launchAttackSeqId,
      target: target === '' || target === undefined ? undefined : Number(target),
      foundMerlin: Number(mark.acceptAttackRoleId) === TeamVoteRole.merlin && !isAssassin(mark),
      isHeaviest: mark.attackPoint === listed[0].attackPoint,
    }
  })
}
