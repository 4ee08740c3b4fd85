import { CardGamePhase as Phase } from '@/records'
import { useGame } from '@/store'

/** Whether the player may play cards or challenge now. */
export const isOwnTurn = () => {
  const { gameStatus, bolSpectator, gameSelf, videoSeqId } = useGame()
  const own = gameSelf?.userGame
  return gameStatus === Phase.play && !bolSpectator && own?.seqId === videoSeqId && !own?.isDie
}

/** Whether no other player has cards left: then the player can only challenge the last play. */
export const holdsLastCards = () => {
  const others = useGame().gameUserList.user.filter(({ isEmpty }) => isEmpty === 0)
  return others.every(({ userGame }) => !userGame?.userCards?.length)
}
