import { type AttackMark, TeamVoteRole } from '@/records'

/** An evil player's choice, as the result of the assassination lists it. */
export interface AssassinationResultEntry {
  readonly role: number
  readonly seat: number
  /** Seat of the chosen player; undefined = nobody was chosen. */
  readonly target?: number
  readonly foundMerlin: boolean
  /** Whether this choice has as many points as the first in the list; then its target is red. */
  readonly isHighlighted: boolean
}

export const isAssassin = ({ launchAttackRoleId }: AttackMark) =>
  launchAttackRoleId === TeamVoteRole.assassin

/** The player whose choice decides whether the assassination succeeds. */
interface Killer {
  readonly role: number
  readonly seat: number
  /**
   * Whether the killer's entry in the result is special: `withKiller` moves or adds it, and it
   * never says that Merlin was found, because the title of the result says so.
   */
  readonly hasSpecialEntry: boolean
}

const isOf =
  ({ role }: Killer) =>
  ({ launchAttackRoleId }: AttackMark) =>
    launchAttackRoleId === role

/**
 * Adds the killer's entry to an empty list. Other lists change only with `hasSpecialEntry`: the
 * killer's entry moves from the end to the beginning. If the killer chose nobody, an entry without
 * a target is added at the beginning, unless the list has exactly one entry.
 */
const withKiller = (marks: readonly AttackMark[], killer: Killer): readonly AttackMark[] => {
  const isKiller = isOf(killer)
  if (marks.length && !killer.hasSpecialEntry) return marks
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

/**
 * Returns the choices by descending points, or none if the first one in `marks` has no points.
 * `withKiller` may add the killer's entry or put it first.
 */
export const assassinationResultEntries = (
  marks: readonly AttackMark[] = [],
  killer: Killer,
): readonly AssassinationResultEntry[] => {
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
        !(killer.hasSpecialEntry && isOf(killer)(mark)),
      isHighlighted: mark.attackPoint === listed[0].attackPoint,
    }
  })
}
