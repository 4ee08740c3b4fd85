import { report } from '@/api'
import { useGame } from '@/store'
import { shareRoom } from '@/room/people/shareRoom'

/** Invites a WeChat chat to the next game; a cancelled share changes nothing. */
export const shareGame = async (typeNmae: string, event: string) => {
  const summary = `房间号${useGame().roomId}，Tolvane精彩对决，就差你了，点我加入>>`
  try {
    await shareRoom(typeNmae, '来陪我一起Tolvane', summary)
  } catch (error) {
    return console.warn('the room was not shared', error)
  }
  report(event)
}
