import { $API } from '@/api'
import { useGame } from '@/store'

/** Lets spectators start and stop the server's search for another room that waits for players. */
export const useRoomPool = () => {
  const game = useGame()
  const sendSearch = (type: 1 | 2) =>
    void $API.game.gameBSpell({ zId: game.roomId, type }).catch(() => {})
  return {
    start() {
      game.setShareHousePeople(true)
      sendSearch(1)
    },
    stop() {
      game.setShareHousePeople(false)
      sendSearch(2)
    },
  }
}
