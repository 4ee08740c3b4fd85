import { useGame } from '@/store'

/**
 * Opens the dialog for proposing an early assassination, or closes the open dialog. If the player
 * must wait after an earlier proposal, always opens a dialog that says so.
 */
export const toggleAssassinationDialog = () => {
  const game = useGame()
  // Keep a teammate's proposal open: the evil players are waiting for this player's vote.
  if (game.killModalType === 'fKillQuestion') return
  if (game.gameSelf?.userGame?.fAttackTTL) game.setKillModalType('fKillError')
  else game.setKillModalType(game.killModalType ? '' : 'fKill')
}
