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
import { takeChallenges } from '@/room/cards/challenges'
import { decideScreen, receivedGift, showGift } from '@/room/gifts/giftItem'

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

export interface MessageOptions {
  /** Gift banners carry a label before the sender's name. */
  readonly hasLabels?: boolean
  /** The player's own gifts are left out: the gift panel shows them when they are given. */
  readonly skipsOwnGifts?: boolean
  /** Challenges and revealed cards are taken as well. */
  readonly isCardGame?: boolean
}

type Sending = Partial<Sent<MessageReply>>

/** How far the player has read. */
interface ReadPosition {
  readonly lastMsgId: number
  readonly pushedMsgIds: readonly number[]
}

const unseenIn = ({ msgList }: Sending, { lastMsgId, pushedMsgIds }: ReadPosition = useGame()) =>
  oldestFirst(msgList)
    .map((sent) => received<GameMessage>(decideScreen(sent)))
    .filter(({ mId }) => mId > lastMsgId && !pushedMsgIds.includes(mId))

/** Queues gifts, barrage lines and revealed cards for the screen. */
const queueForDisplay = (messages: readonly GameMessage[], options: MessageOptions = {}) => {
  const game = useGame()
  for (const gift of ofKind<GiftMessage>(messages, MessageType.gift)) {
    if (!gift.user || !gift.yuser || (gift.user.isSelf && options.skipsOwnGifts)) continue
    showGift(receivedGift(gift, options.hasLabels))
  }
  ofKind<BarrageMessage>(messages, MessageType.barrage).forEach(game.pushWaitDanMuList)
  if (options.isCardGame)
    ofKind(messages, MessageType.challengeReveal).forEach(game.pushWaitQueryList)
}

/**
 * Takes the messages of a poll or of a card game's status. The first answer after entering tells
 * what happened before the player came: that is history.
 */
export const applyMessages = (sending: Sending, options: MessageOptions = {}) => {
  const { lastMId } = sending
  if (typeof lastMId !== 'number') return
  const game = useGame()
  game.underLock('msgLock', () => {
    const unseen = unseenIn(sending)
    if (options.isCardGame) takeChallenges(unseen)
    if (!game.onceMsg) queueForDisplay(unseen, options)
  })
  game.setLastMsgId(Math.max(game.lastMsgId, lastMId))
  game.setPushedMsgIds(game.pushedMsgIds.filter((mId) => mId > lastMId))
  game.setOnceMsg(false)
  game.setLeavesPushes(false)
}

const isOwnGift = ({ mType, user }: GameMessage & Partial<Pick<GiftMessage, 'user'>>) =>
  mType === MessageType.gift && !!user?.isSelf

/**
 * Takes messages that are pushed ahead of the next poll. They don't move its place: it may bring
 * others that came between them. Before the first answer nobody can tell what is history. Own gifts
 * are left to the poll, which knows whether they show already.
 */
export const applyPushedMessages = (sending: Sending) => {
  const game = useGame()
  if (game.onceMsg || game.leavesPushes) return
  const unseen = unseenIn(sending).filter((message) => !isOwnGift(message))
  game.setPushedMsgIds([...game.pushedMsgIds, ...unseen.map(({ mId }) => mId)])
  queueForDisplay(unseen)
}

/** A reader for the last messages of the present game, which come when the next one is there. */
export const lastMessagesHandler = (options?: MessageOptions) => {
  const game = useGame()
  const { onceMsg, lastMsgId, pushedMsgIds } = game
  game.setLeavesPushes(true)
  return (sending: Sending) => {
    if (!onceMsg) queueForDisplay(unseenIn(sending, { lastMsgId, pushedMsgIds }), options)
  }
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
