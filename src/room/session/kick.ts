import { ImCode } from '@/records'
import { useGame } from '@/store'

/** Stores that the player was removed from the room, if the reply's code says so. */
export const storeIfRemoved = (code: number) => {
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

/** Messages for a player who was removed, by the value of `bolKickOut`. */
export const kickTexts = { 1: '您已被踢出房间', 2: '因长时间离线，您已离开房间' } as const
