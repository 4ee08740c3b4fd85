import { CardGamePhase as Phase } from '@/records'
import { useGame } from '@/store'

/** The player may play or challenge now. */
export const isOwnTurn = () => {
  const { gameStatus, bolSpectator, gameSelf, videoSeqId } = useGame()
  const own = gameSelf?.userGame
  return gameStatus === Phase.play && !bolSpectator && own?.seqId === videoSeqId && !own?.isDie
}

/** Nobody else holds cards: the last play can only be challenged. */
export const holdsLastCards = () => {
  const others = useGame().gameUserList.user.filter(({ isEmpty }) => isEmpty === 0)
  return others.every(({ userGame }) => !userGame?.userCards?.length)
}
