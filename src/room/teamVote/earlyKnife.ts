import { useGame } from '@/store'

/** Opens the proposal of an early assassination, or closes the one that is open. */
export const toggleAssassinationProposal = () => {
  const game = useGame()
  // The camp waits for his answer.
  if (game.killModalType === 'fKillQuestion') return
  if (game.gameSelf?.userGame?.fAttackTTL) game.setKillModalType('fKillError')
  else game.setKillModalType(game.killModalType ? '' : 'fKill')
}
