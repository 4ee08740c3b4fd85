import { sameId } from '@/records'
import { useDelay } from '@/utils/timers'
import { type Poll, startPoll } from '@/server/poll'
import { useGame } from '@/store'
import { clearLog } from './clearAllStatus'
import { createLastMessagesHandler, showNewMessages } from './messages'
import type { Ask, RoomPollSpec } from './roomSpec'

/** Polls the status and the messages of the open game. */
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
    void status?.restart()
    void messages?.restart()
  }
  const resume = () => {
    resumeTimer.cancel()
    // Restart the polls even if they weren't paused: the phone may have slept.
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
          if (data && data !== 'ping') showNewMessages(data, room.messageOptions)
        })
      void refreshAll()
    },
    stop,
    /** Call when the room changes to its next game: shows the last messages of the old one. */
    async showLastMessages() {
      if (!room.askMessages) return
      const game = useGame()
      const { gameId } = game
      const showMessages = createLastMessagesHandler(room.messageOptions)
      const reply = await room.askMessages({ gameId, lastMId: 0 }).catch(() => undefined)
      const isHere = sameId(game.lastGameId, gameId)
      if (isHere && reply?.data && reply.data !== 'ping') showMessages(reply.data)
    },
    /** Call when the page of a minimised room closes: only the room's status is still polled. */
    pollStatusOnly() {
      resume()
      messages?.stop()
      // Gifts that are sent while the room is minimised count as old messages: they aren't shown.
      useGame().setOnceMsg(true)
    },
    /** Call when the page is hidden. The polls pause only in rooms with `pausesWhenHidden`. */
    pause() {
      isHidden = true
      if (!room.pausesWhenHidden) return
      isPaused = true
      if (room.pausesWhenHidden !== true) resumeTimer.start(room.pausesWhenHidden, restart)
    },
    resume,
    /** Requests the status at once, e.g. to show the player's own action without delay. */
    refreshStatus: async () => status?.ask(),
    refreshAll,
  }
}
