/*
 * Sends the ready and start actions to the server and lets the store's game state, not only the
 * reply, tell that an action has succeeded.
 */
import { $API } from '@/api'
import { toast } from '@/kit'
import { isAccepted, waitingPhase } from '@/records'
import { replyOrStatus } from '@/room/session/replyOrStatus'
import { dropWhileBusy } from '@/room/session/dropWhileBusy'
import type { Room } from '@/room/session/roomContext'
import { useGame } from '@/store'

/**
 * Created once for the module: all users of `useReadyAndStart` share one busy state, also across
 * getting ready and starting.
 */
const { busy, run } = dropWhileBusy()

/** Returns functions with which the player gets ready, and the host starts the game. */
export const useReadyAndStart = (room: Pick<Room, 'refreshStatus'>) => {
  const game = useGame()

  const send = async (
    actionType: 'ready' | 'start' | 'ostravelstart',
    text: string,
    isDone: () => boolean,
  ) => {
    const reply = await run(text, () => {
      game.setGameOverRes(null)
      const request = $API.game.submitAction({ gId: game.gameId, actionType })
      return replyOrStatus(room, request, isDone)
    })
    // Not awaited: the caller gets the reply without waiting for the refresh.
    void room.refreshStatus()
    return reply
  }

  return {
    busy,
    getReady: () => send('ready', '正在准备', () => game.gameSelf?.userGame?.isReady === 1),
    /** Resolves with whether the game has started. */
    async start(actionType: 'start' | 'ostravelstart') {
      const reply = await send(actionType, '正在开始游戏', () => game.phase > waitingPhase)
      // Without a reply there is no refusal to explain, so no toast appears here.
      if (reply && !isAccepted(reply)) toast(reply.error.usermsg || '操作失败')
      return isAccepted(reply)
    },
  }
}
