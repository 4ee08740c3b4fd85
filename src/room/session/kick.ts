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

/** What the player is told, by `bolKickOut`. */
export const kickTexts = { 1: '您已被踢出房间', 2: '因长时间离线，您已离开房间' } as const
