import { useGame } from '@/store'

/** Opens the proposal of an early assassination, or closes the one that is open. */
export const readyKill = () => {
  const game = useGame()
  // The camp waits for his answer.
  if (game.killModalType === 'fKillQuestion') return
  const isTooEarly = Number(game.gameSelf?.userGame?.fAttackTTL ?? 0) !== 0
  if (isTooEarly) game.setKillModalType('fKillError')
  else game.setKillModalType(game.killModalType ? '' : 'fKill')
}
