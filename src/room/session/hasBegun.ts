import { StorytellerPhase } from '@/records'
import { useGame } from '@/store'

/** Nobody sits down or leaves his seat any more: the game runs, or its roles are being picked. */
export const hasBegun = () => {
  const { isStart, gameStatus } = useGame()
  return isStart || gameStatus === StorytellerPhase.roleBoard
}
