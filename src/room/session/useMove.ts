import { storage } from '@/kit'
import { ApiErrno, type ApiReply } from '@/records'
import { useGame } from '@/store'
import { useRoom } from './roomContext'

type Send = (who: { uId: string; gId: string | number }) => Promise<ApiReply>

export const isAccepted = (reply?: ApiReply) => reply?.error.errno === ApiErrno.ok

/** Sends a player's move; a lost one has no reply. What an accepted one changed shows at once. */
export const useMove = () => {
  const game = useGame()
  const room = useRoom()
  return async (send: Send): Promise<ApiReply | undefined> => {
    const who = { uId: storage.get('uid'), gId: game.gameId }
    const reply = await send(who).catch(() => undefined)
    if (isAccepted(reply)) room.refreshStatus()
    return reply
  }
}
