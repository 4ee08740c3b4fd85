import { TeamVotePhase as Phase, TeamVoteRole as Role, type TeamVoteStatus } from '@/records'
import { useGame } from '@/store'

const swapped: Readonly<Record<number, number>> = {
  [Role.goodLancelot]: Role.evilLancelot,
  [Role.evilLancelot]: Role.goodLancelot,
}

export const isLancelot = (dealt: number) => dealt in swapped

/** Whether the two Lancelots change sides before this mission. */
export const isSwapMission = (mission: number) => useGame().roleChangeRule[mission - 1] === 1

/** Returns the role that a player has now: each change of sides so far swaps the Lancelots. */
export const currentRole = (dealt: number) => {
  const { roleChangeRule, gameGRound } = useGame()
  const swaps = roleChangeRule.slice(0, gameGRound).filter((digit) => digit === 1)
  return swaps.length % 2 ? (swapped[dealt] ?? dealt) : dealt
}

const swordPhases: readonly number[] = [Phase.swordGive, Phase.swordConfirm, Phase.swordCut]

/** Stores the mission, the changes of sides, and the server's announcement in sword phases. */
export const takeCamps = ({
  game: { status, round, roleChangeRule = '', announce },
}: TeamVoteStatus) => {
  const game = useGame()
  game.setGameGRound(round)
  game.setRoleChangeRule([...roleChangeRule].map(Number))
  if (announce && swordPhases.includes(status)) game.setTip(announce)
}
