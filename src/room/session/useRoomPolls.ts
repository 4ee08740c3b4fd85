import { storage } from '@/kit'
import type { ImReply, MessageReply } from '@/records'
import { useGame } from '@/store'
import { type Poll, startPoll } from '@/server/poll'

type Ask<Reply> = (p: {
  uId: string
  gameId: string | number
  lastMId: number
}) => Promise<ImReply<Reply>>

export interface RoomPollSpec<Status> {
  readonly pollEvery: number
  readonly askStatus: Ask<Status>
  readonly askMessages: Ask<MessageReply>
  readonly applyStatus: (reply: ImReply<Status>) => void
  readonly applyMessages: (reply: ImReply<MessageReply>) => void
}

/** The messages of a game count from its beginning. */
const resetMessages = () => {
  const game = useGame()
  game.setOnceDanMu(true)
  game.setOnceGift(true)
  game.setOnceFKill(true)
  game.setOnceFailFKill(true)
  game.setOnceNoticeFKill(true)
  game.clearWatiDanMuList()
  game.clearWatiGiftList()
  game.clearProcessList()
  game.clearProcessBList()
  game.setLastMsgId(0)
  game.setLastGameMsgId(0)
}

/** Keeps asking for the state and the messages of the store's game. */
export const useRoomPolls = <Status>(room: RoomPollSpec<Status>) => {
  let polls: { status: Poll; messages: Poll } | undefined

  const poll = <Reply>(ask: Ask<Reply>, take: (reply: ImReply<Reply>) => void) =>
    startPoll({
      every: room.pollEvery,
      subject: () => useGame().gameId || undefined,
      ask: (gameId) => ask({ uId: storage.get('uid'), gameId, lastMId: 0 }),
      take,
    })

  const stop = () => {
    polls?.status.stop()
    polls?.messages.stop()
    polls = undefined
  }

  return {
    start() {
      stop()
      resetMessages()
      polls = {
        status: poll(room.askStatus, room.applyStatus),
        messages: poll(room.askMessages, room.applyMessages),
      }
    },
    stop,
    /** Shows the effect of an own action at once. */
    refreshStatus: () => void polls?.status.ask(),
    refreshAll() {
      void polls?.status.ask()
      void polls?.messages.ask()
    },
  }
}
