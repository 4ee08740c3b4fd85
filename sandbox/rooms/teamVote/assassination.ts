import { type AttackMark, TeamVoteRole as Role } from '../../../src/records'

export interface AssassinationChoice {
  readonly target: number
  readonly isLocked: boolean
}

export interface AssassinationResult {
  readonly marks: readonly AttackMark[]
  /** Seat that the assassin chose; -1 = none. */
  readonly killed: number
  readonly isMerlin: boolean
}

/**
 * Evaluates the assassination. Only the assassin's choice decides. Evil players who hit Merlin get
 * double experience; all but the assassin must confirm their choice for that.
 */
export const resolveAssassination = (
  attempts: ReadonlyMap<number, AssassinationChoice>,
  roles: ReadonlyMap<number, number>,
  assassin: number,
): AssassinationResult => {
  const counts = ([seat, { isLocked }]: [number, AssassinationChoice]) =>
    isLocked || roles.get(seat) === assassin
  const marks = [...attempts].filter(counts).map(([seat, { target }]) => ({
    launchAttackSeqId: seat,
    launchAttackRoleId: roles.get(seat)!,
    acceptAttackSeqId: target,
    acceptAttackRoleId: roles.get(target)!,
    attackPoint: roles.get(seat) === assassin ? 100 : 10,
  }))
  marks.sort((a, b) => b.attackPoint - a.attackPoint)
  const deadly = marks.find((mark) => mark.launchAttackRoleId === assassin)
  return {
    marks,
    killed: deadly?.acceptAttackSeqId ?? -1,
    isMerlin: deadly?.acceptAttackRoleId === Role.merlin,
  }
}
