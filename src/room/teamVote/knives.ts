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
  launchAttackRoleId === TeamVoteRole.assassin

/** The player whose knife decides. */
interface Killer {
  readonly role: number
  readonly seat: number
  /** He is always listed, and Merlin on his line needs no mark: the whole result says it. */
  readonly standsApart: boolean
}

const isOf =
  ({ role }: Killer) =>
  ({ launchAttackRoleId }: AttackMark) =>
    launchAttackRoleId === role

/** The killer who let the time pass has no mark; he is listed all the same. */
const withKiller = (marks: readonly AttackMark[], killer: Killer): readonly AttackMark[] => {
  const isKiller = isOf(killer)
  if (marks.length && !killer.standsApart) return marks
  if (marks.length === 1 || marks.some(isKiller)) {
    const last = marks[marks.length - 1]
    return isKiller(last) ? [last, ...marks.slice(0, -1)] : marks
  }
  const idle = {
    launchAttackSeqId: killer.seat,
    launchAttackRoleId: killer.role,
    acceptAttackSeqId: '',
    attackPoint: 0,
  } as const
  return [idle, ...marks]
}

/** The knives of a finished assassination, the heaviest first. */
export const knifeLines = (
  marks: readonly AttackMark[] = [],
  killer: Killer,
): readonly KnifeLine[] => {
  const counted = marks[0]?.attackPoint ? marks : []
  const listed = withKiller(
    [...counted].sort((a, b) => b.attackPoint - a.attackPoint),
    killer,
  )
  return listed.map((mark) => {
    const target = mark.acceptAttackSeqId
    return {
      role: mark.launchAttackRoleId,
      seat: mark.launchAttackSeqId,
      target: target === '' ? undefined : target,
      foundMerlin:
        mark.acceptAttackRoleId === TeamVoteRole.merlin &&
        !(killer.standsApart && isOf(killer)(mark)),
      isHeaviest: mark.attackPoint === listed[0].attackPoint,
    }
  })
}
