import { ImCode } from '@/records'
import { useGame } from '@/store'

/** The server no longer has the player in the room. */
export const takeKick = (code: number) => {
  const game = useGame()
  if (code === ImCode.kickedOut) {
    game.setBolKickOut(1)
    game.setIsHistoryRequested(false)
    game.setOnceGameChat(true)
  }
  if (code === ImCode.offlineTooLong) {
    game.setBolKickOut(2)
    game.setIsHistoryRequested(true)
  }
}
