import {
  type BarrageMessage,
  type GameMessage,
  type GameMessageList,
  type GiftMessage,
  type Id,
  type MessageReply,
  MessageType,
  received,
  type Sent,
} from '@/records'
import { useGame } from '@/store'
import { takeChallenges } from '@/room/cards/challenges'
import { decideScreen, fillsScreen, receivedGift, showGift } from '@/room/gifts/giftItem'

/** The messages in the order in which they happened; the servers send the newest first. */
export const oldestFirst = <Message = GameMessage>(
  list: (Pick<GameMessageList, 'msgNum'> & { readonly msg: readonly Message[] }) | undefined,
): readonly Message[] =>
  list && list.msgNum > 0 && Array.isArray(list.msg) ? [...list.msg].reverse() : []

export const ofKind = <Message extends GameMessage>(list: readonly GameMessage[], kind: number) =>
  list.filter((message): message is Message => message.mType === kind)

/** 0 when there is none. */
export const newestId = (list: readonly GameMessage[]) =>
  list.reduce((id, { mId }) => Math.max(id, mId), 0)

const idOf = ({ mId }: { readonly mId: Id }) => `${mId}`

export interface IntakeOptions {
  /** Gift banners carry a label before the sender's name. */
  readonly hasLabels?: boolean
  /** The player's own gifts are left out: the gift panel shows them when they are given. */
  readonly skipsOwnGifts?: boolean
  /** Challenges and revealed cards are taken as well. */
  readonly isCardGame?: boolean
}

/** Where the messages of one kind go. */
interface Channel<Message> {
  readonly kind: number
  /** The first batch after entering is history. */
  readonly isFirst: boolean
  readonly newest: number
  readonly setNewest: (mId: number) => void
  readonly shown: readonly Id[]
  readonly waiting: readonly { readonly mId: Id }[]
  readonly show: (message: Message) => void
  readonly countAsSeen: (history: readonly Message[]) => void
}

const gifts = ({ hasLabels, skipsOwnGifts }: IntakeOptions): Channel<GiftMessage> => {
  const game = useGame()
  return {
    kind: MessageType.gift,
    isFirst: game.onceGift,
    newest: game.lastGiftId,
    setNewest: game.setLastGiftId,
    shown: [...game.overGiftIdList, ...game.overSvgaGiftIdList],
    waiting: [...game.waitGiftList, ...game.waitSvgaGiftList],
    show(gift) {
      if (!gift.user || !gift.yuser) return
      if (!(gift.user.isSelf && skipsOwnGifts)) showGift(receivedGift(gift, hasLabels))
    },
    countAsSeen(history) {
      game.setOverGiftIdList(history.filter((gift) => !fillsScreen(gift)).map(idOf))
      game.setOverSvgaGiftIdList(history.filter(fillsScreen).map(idOf))
      game.setOnceGift(false)
    },
  }
}

const barrage = (): Channel<BarrageMessage> => {
  const game = useGame()
  return {
    kind: MessageType.barrage,
    isFirst: game.onceDanMu,
    newest: game.lastDanMuId,
    setNewest: game.setLastDanMuId,
    shown: game.overDanMuIdList,
    waiting: game.waitDanMuList,
    show: game.pushWaitDanMuList,
    countAsSeen(history) {
      game.setOverDanMuIdList(history.map(idOf))
      game.setOnceDanMu(false)
    },
  }
}

const reveals = (): Channel<GameMessage> => {
  const game = useGame()
  return {
    kind: MessageType.challengeReveal,
    isFirst: game.onceQuery,
    newest: game.lastQueryId,
    setNewest: game.setLastQueryId,
    shown: game.overQueryIdList,
    waiting: game.waitQueryList,
    show: game.pushWaitQueryList,
    countAsSeen(history) {
      game.setOverQueryIdList(history.map(idOf))
      game.setOnceQuery(false)
    },
  }
}

const takeMessages = (messages: readonly GameMessage[], options: IntakeOptions) => {
  const game = useGame()
  const unseen = messages.filter(({ mId }) => mId > game.lastMsgId)
  /** A message that comes all by itself is news even in the first batch. */
  const isAlone = messages.length === 1 && !game.onceMsg

  const take = <Message extends GameMessage>(channel: Channel<Message>) => {
    const list = ofKind<Message>(unseen, channel.kind)
    // A reply that a push has overtaken moves the cursor back: only the ids tell what was shown.
    const isHandled = (message: Message) =>
      channel.shown.some((id) => `${id}` === idOf(message)) ||
      channel.waiting.some((item) => idOf(item) === idOf(message))
    const news = list.filter(
      (message) =>
        (channel.isFirst ? isAlone : message.mId > channel.newest) && !isHandled(message),
    )
    channel.setNewest(newestId(list))
    news.forEach(channel.show)
    if (channel.isFirst) channel.countAsSeen(list)
  }
  take(gifts(options))
  take(barrage())
  if (!options.isCardGame) return
  takeChallenges(unseen)
  take(reveals())
}

/** After an empty list nothing that comes is history. */
const expectNews = () => {
  const game = useGame()
  game.setOnceGift(false)
  game.setOnceDanMu(false)
  game.setOnceQuery(false)
}

/**
 * Queues the new gifts and barrage lines of a message poll, a push or a card game's status. What
 * comes by two ways shows once, and what happened before the player came does not show.
 */
export const readMessages = (
  { msgList, lastMId }: Partial<Sent<MessageReply>>,
  options: IntakeOptions = {},
) => {
  if (typeof lastMId !== 'number') return
  const game = useGame()
  const messages = oldestFirst(msgList).map((sent) => received<GameMessage>(decideScreen(sent)))
  if (messages.length) game.underLock('msgLock', () => takeMessages(messages, options))
  else expectNews()
  // Ids begin anew with each game, so the cursor also moves back.
  game.setLastMsgId(lastMId)
  game.setOnceMsg(false)
}

/** Log entries of the storyteller family and the card game. */
const logKinds: readonly number[] = [
  MessageType.log,
  MessageType.storytellerEntry,
  MessageType.publicChat,
  MessageType.voteResult,
]

/** A typed room writes the votes on each team into its log as well. */
export const typedLogKinds = [...logKinds, MessageType.typedVoteResult]

/** Adds the new entries of a status to the game log; entering a room brings the whole log. */
export const readLog = ({ msgList, lastMId }: MessageReply, kinds = logKinds) => {
  const game = useGame()
  const messages = oldestFirst(msgList)
  if (messages.length) {
    game.underLock('gameMsgLock', () => {
      const unseen = messages.filter(({ mId }) => mId > game.lastProcessBId)
      const entries = unseen.filter(({ mType }) => kinds.includes(mType))
      if (entries.length) game.setProcessBList([...game.processBList, ...entries])
      if (unseen.length) game.setLastProcessBId(newestId(unseen))
    })
  }
  game.setLastGameMsgId(lastMId)
  game.setOnceGameMsg(false)
}
