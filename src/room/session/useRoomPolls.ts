import { sameId } from '@/records'
import { useDelay } from '@/utils/timers'
import { type Poll, startPoll } from '@/server/poll'
import { useGame } from '@/store'
import { clearLog } from './clearAllStatus'
import { applyMessages, lastMessagesHandler } from './messages'
import type { Ask, RoomPollSpec } from './roomSpec'

/** Keeps asking for the state and the messages of the store's game. */
export const useRoomPolls = <Reply>(room: RoomPollSpec<Reply>) => {
  let status: Poll | undefined
  let messages: Poll | undefined
  let isHidden = false
  let isPaused = false
  const resumeTimer = useDelay()

  const poll = <T>(ask: Ask<T>, take: (reply: T) => void, cursor = () => 0) =>
    startPoll({
      every: room.pollEvery ?? 2000,
      subject: () => (isPaused ? undefined : useGame().gameId || undefined),
      ask: (gameId, isTurn) => ask({ gameId, lastMId: isTurn ? cursor() : 0 }),
      take,
    })

  const refreshAll = async () => void (await Promise.all([status?.ask(), messages?.ask()]))
  const stop = () => {
    status?.stop()
    messages?.stop()
  }
  const restart = () => {
    isPaused = false
    void status?.askAnew()
    void messages?.askAnew()
  }
  const resume = () => {
    resumeTimer.cancel()
    // Also where the polls don't rest: the phone may have slept.
    if (isHidden) restart()
    isHidden = false
  }

  return {
    start() {
      stop()
      clearLog()
      status = poll(room.askStatus, room.applyStatus, room.statusCursor)
      messages =
        room.askMessages &&
        poll(room.askMessages, ({ data }) => {
          if (data && data !== 'ping') applyMessages(data, room.messageOptions)
        })
      void refreshAll()
    },
    stop,
    /** The room goes on to its next game, and what was said last in this one still shows. */
    async showLastMessages() {
      if (!room.askMessages) return
      const game = useGame()
      const { gameId } = game
      const read = lastMessagesHandler(room.messageOptions)
      const reply = await room.askMessages({ gameId, lastMId: 0 }).catch(() => undefined)
      const isHere = sameId(game.lastGameId, gameId)
      if (isHere && reply?.data && reply.data !== 'ping') read(reply.data)
    },
    /** The room goes on without its page: only its state still counts. */
    pollStatusOnly() {
      resume()
      messages?.stop()
      // What is given now shows nowhere, nor when he is back.
      useGame().setOnceMsg(true)
    },
    /** The page is hidden. */
    pause() {
      isHidden = true
      if (!room.restsHidden) return
      isPaused = true
      if (room.restsHidden !== true) resumeTimer.start(room.restsHidden, restart)
    },
    resume,
    /** Shows the effect of an own action at once. */
    refreshStatus: async () => status?.ask(),
    refreshAll,
  }
}
