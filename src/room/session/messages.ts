import {
  type BarrageMessage,
  type GameMessage,
  type GameMessageList,
  type GiftMessage,
  type MessageReply,
  MessageType,
  received,
  type Sent,
} from '@/records'
import { useGame } from '@/store'
import { correctFullScreenFlag, receivedGift, showGift } from './giftItem'

/** Returns the messages in the order in which they were sent. Servers list the newest first. */
export const oldestFirst = <Message = GameMessage>(
  list: (Pick<GameMessageList, 'msgNum'> & { readonly msg: readonly Message[] }) | undefined,
): readonly Message[] =>
  list && list.msgNum > 0 && Array.isArray(list.msg) ? [...list.msg].reverse() : []

export const ofKind = <Message extends GameMessage>(list: readonly GameMessage[], kind: number) =>
  list.filter((message): message is Message => message.mType === kind)

/** Returns the id of the newest message; 0 if the list is empty. */
export const newestId = (list: readonly GameMessage[]) =>
  list.reduce((id, { mId }) => Math.max(id, mId), 0)

export interface MessageOptions {
  /** Whether gift texts may begin with a label, e.g. "[观众]" for spectators. */
  readonly hasLabels?: boolean
  /** Whether to skip the player's own gifts: the gift panel has already shown them. */
  readonly skipsOwnGifts?: boolean
}

type Sending = Partial<Sent<MessageReply>>

/** Messages that were handled: all up to `lastMsgId`, and later ones that were pushed. */
interface ReadPosition {
  readonly lastMsgId: number
  readonly pushedMsgIds: readonly number[]
}

const unseenIn = ({ msgList }: Sending, { lastMsgId, pushedMsgIds }: ReadPosition = useGame()) =>
  oldestFirst(msgList)
    .map((sent) => received<GameMessage>(correctFullScreenFlag(sent)))
    .filter(({ mId }) => mId > lastMsgId && !pushedMsgIds.includes(mId))

/** Queues gifts and bullet comments, which are then shown one after another. */
const queueForDisplay = (messages: readonly GameMessage[], options: MessageOptions = {}) => {
  const game = useGame()
  for (const gift of ofKind<GiftMessage>(messages, MessageType.gift)) {
    if (!gift.user || !gift.yuser || (gift.user.isSelf && options.skipsOwnGifts)) continue
    showGift(receivedGift(gift, options.hasLabels))
  }
  ofKind<BarrageMessage>(messages, MessageType.barrage).forEach(game.pushWaitDanMuList)
}

/**
 * Handles the messages in a poll's reply, or in a status of the card game. The first reply after
 * entering contains old messages: its gifts and bullet comments aren't shown. `onMessages` gets all
 * messages that weren't handled before; `areOld` says whether they are those of the first reply.
 */
export const showNewMessages = (
  sending: Sending,
  options: MessageOptions = {},
  onMessages?: (messages: readonly GameMessage[], areOld: boolean) => void,
) => {
  const { lastMId } = sending
  if (typeof lastMId !== 'number') return
  const game = useGame()
  game.underLock('msgLock', () => {
    const unseen = unseenIn(sending)
    onMessages?.(unseen, game.onceMsg)
    if (!game.onceMsg) queueForDisplay(unseen, options)
  })
  game.setLastMsgId(Math.max(game.lastMsgId, lastMId))
  game.setPushedMsgIds(game.pushedMsgIds.filter((mId) => mId > lastMId))
  game.setOnceMsg(false)
  game.setIgnoresPushes(false)
}

const isOwnGift = ({ mType, user }: GameMessage & Partial<Pick<GiftMessage, 'user'>>) =>
  mType === MessageType.gift && !!user?.isSelf

/**
 * Shows messages that are pushed before a poll returns them. Doesn't change `lastMsgId`, because
 * the next poll may return earlier messages. Before the first poll, pushes are ignored: they may be
 * old. Skips the player's own gifts: only the `MessageOptions` of a poll say whether to show them.
 */
export const showPushedMessages = (sending: Sending) => {
  const game = useGame()
  if (game.onceMsg || game.ignoresPushes) return
  const unseen = unseenIn(sending).filter((message) => !isOwnGift(message))
  game.setPushedMsgIds([...game.pushedMsgIds, ...unseen.map(({ mId }) => mId)])
  queueForDisplay(unseen)
}

/**
 * Call before the room goes on to its next game. Returns a function that shows the old game's last
 * messages. Pushes are ignored until the next game's first poll.
 */
export const createLastMessagesHandler = (options?: MessageOptions) => {
  const game = useGame()
  const { onceMsg, lastMsgId, pushedMsgIds } = game
  game.setIgnoresPushes(true)
  return (sending: Sending) => {
    if (!onceMsg) queueForDisplay(unseenIn(sending, { lastMsgId, pushedMsgIds }), options)
  }
}

/** Types of the log entries in games with a human storyteller, parties and the card game. */
const logKinds: readonly number[] = [
  MessageType.log,
  MessageType.storytellerEntry,
  MessageType.publicChat,
  MessageType.voteResult,
]

/** Types of the log entries in the typed game. Its log also contains the votes on each team. */
export const typedLogKinds = [...logKinds, MessageType.typedVoteResult]

/** Adds a status's new entries to the log. The first status normally contains the whole log. */
export const applyLog = ({ msgList, lastMId }: MessageReply, kinds = logKinds) => {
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
