import { watch } from 'vue'
import { $API } from '@/api'
import {
  type ChatMessage,
  type GameTalkPush as TalkPush,
  hostSeat,
  type Id,
  ImCode,
  received,
  type Sent,
  type TalkItem,
} from '@/records'
import { useGame } from '@/store'
import { firstOfEachId, pushTimeout } from '@/utils/chatRows'

const rowsAtOnce = 30
const groupTalkType = 2

export const isGroup = ({ talk_type }: TalkItem) => talk_type === groupTalkType
export const seatOfTalk = ({ seq_id }: TalkItem) => seq_id ?? -1
/** Returns the seat of the other player in the conversation, with the data of the last status. */
export const userOf = (talk: TalkItem) => {
  const { storyPlayer, gameUserList } = useGame()
  const seat = seatOfTalk(talk)
  return seat === hostSeat ? storyPlayer : gameUserList.user[seat]
}

const gameParameter = () => ({ gId: useGame().gameId })
/**
 * Returns a function that checks whether the same game is still open: late replies must not change
 * the conversations of the next game.
 */
const createSameGameCheck = () => {
  const { gameId } = useGame()
  return () => useGame().gameId === gameId
}
const isOpen = (talk: Id) => `${useGame().currentReceiverId}` === `${talk}`

const retryDelay = 2000
let retry: ReturnType<typeof setTimeout> | undefined

/** Time after loading the list of conversations until pushed messages stop reloading it, in ms. */
const reloadOnPushFor = 1000
/**
 * Time until which a pushed message reloads the list of conversations, instead of adding 1 to an
 * unread number: the list may already count that message.
 */
let reloadOnPushUntil = 0

/** Loads the list of conversations of this game. If there is no reply, it tries again later. */
export const fetchTalks = async () => {
  const game = useGame()
  const isSameGame = createSameGameCheck()
  game.setOnceGameChat(false)
  reloadOnPushUntil = Infinity
  const reply = await $API.chat.getGameChatList(gameParameter()).catch(() => undefined)
  reloadOnPushUntil = Date.now() + reloadOnPushFor
  if (!isSameGame()) return
  const rows =
    reply?.code === ImCode.ok && Array.isArray(reply.data) ? received<TalkItem[]>(reply.data) : []
  // Skip free seats: their name is null.
  const talks = rows.filter((row: TalkItem | { name: null }): row is TalkItem => row.name !== null)
  if (talks.length) return game.setGameChatPlayerList(talks)
  game.setOnceGameChat(true)
  if (reply) return
  const isMissing = () => isSameGame() && game.isStart && game.onceGameChat
  clearTimeout(retry)
  retry = setTimeout(() => isMissing() && void fetchTalks(), retryDelay)
}

const fetchMessages = async (talk: Id, talk_type: number): Promise<readonly ChatMessage[]> => {
  const reply = await $API.chat.getGameChatRecords({
    ...gameParameter(),
    talk_type,
    receiver_id: talk,
    record_id: 0,
    limit: rowsAtOnce,
  })
  if (reply.code !== ImCode.ok) throw reply
  return (reply.data as { rows?: readonly ChatMessage[] }).rows ?? []
}

/** Adds messages to a conversation. They may arrive repeatedly and in any order. */
const storeMessages = (talk: Id, rows: readonly ChatMessage[]) => {
  const game = useGame()
  const known = game.localChatData[talk]
  const all = firstOfEachId([...rows, ...(known ?? [])])
  // Without new messages, change nothing: the list would scroll away from what the player reads.
  if (all.length === known?.length) return
  game.setLocalChatDataSon({ key: talk, data: all.sort((a, b) => a.id - b.id) })
}

const fetchAndStoreMessages = async (talk: Id, talk_type: number) => {
  const isSameGame = createSameGameCheck()
  const rows = await fetchMessages(talk, talk_type)
  if (isSameGame()) storeMessages(talk, rows)
}

/** Loads the messages of a conversation, unless they are already loaded. */
const loadMessagesOnce = async (talk: Id, talk_type: number) => {
  if (!useGame().localChatData[talk]) await fetchAndStoreMessages(talk, talk_type)
}

const storePushedMessage = async (talk: Id, { talk_type, data }: TalkPush) => {
  const isSameGame = createSameGameCheck()
  await loadMessagesOnce(talk, talk_type)
  if (isSameGame()) storeMessages(talk, [data])
}

const setUnread = (talk: Id, change: (unread: number) => number) => {
  const game = useGame()
  game.setGameChatPlayerList(
    game.gameChatPlayerList.map((row) =>
      `${row.receiver_id}` === `${talk}` ? { ...row, unread_num: change(row.unread_num) } : row,
    ),
  )
}

const markRead = async () => {
  const game = useGame()
  const isSameGame = createSameGameCheck()
  const { currentReceiverId: receiver_id, currentTalkType: talk_type } = game
  const { code } = await $API.chat.setGameChatRead({ ...gameParameter(), receiver_id, talk_type })
  if (code !== ImCode.ok || !isSameGame()) return
  setUnread(receiver_id, () => 0)
  game.changeGameChatScrollNum()
}

/** Called when a private message is pushed, also one that the player has sent. */
export const onPrivateMessage = (sent: Sent<TalkPush>) => {
  const push = received<TalkPush>(sent)
  const game = useGame()
  // A pushed message doesn't name its game. If no conversations are loaded, the message may belong
  // to the last game: don't store it, but load the list of conversations, whose unread numbers
  // include new messages.
  if (!game.gameChatPlayerList.length) return void (game.isStart && fetchTalks())
  const isOwn = `${game.gameSelf?.userBase.tolvaneId ?? ''}` === `${push.sender_id}`
  const ofGroup = push.talk_type === groupTalkType
  const talk = ofGroup || isOwn ? push.receiver_id : push.sender_id
  storePushedMessage(talk, push).catch(() => {})
  if (isOpen(talk)) markRead().catch(() => {})
  else if (isOwn) return
  else if (Date.now() < reloadOnPushUntil) void fetchTalks()
  else setUnread(talk, (unread) => unread + 1)
}

/** Loads private messages that may not have been pushed, e.g. because the connection was lost. */
export const catchUpTalks = async () => {
  const game = useGame()
  if (!game.gameChatPlayerList.length) return
  const { currentReceiverId: open, currentTalkType: talk_type, localChatData } = game
  // Delete the messages of other conversations: they are loaded again when the player opens them.
  game.setLocalChatData(open in localChatData ? { [open]: localChatData[open] } : {})
  await fetchTalks()
  if (!open || !isOpen(open)) return
  await fetchAndStoreMessages(open, talk_type)
  await markRead()
}

/** Opens a conversation. Resolves with false if its messages could not be loaded. */
export const openConversation = async ({ receiver_id: talk, talk_type }: TalkItem) => {
  const game = useGame()
  game.setCurrentTalkType(talk_type)
  game.setCurrentReceiverId(`${talk}`)
  try {
    await loadMessagesOnce(talk, talk_type)
  } catch {
    return false
  }
  const row = game.gameChatPlayerList.find(({ receiver_id }) => `${receiver_id}` === `${talk}`)
  if (isOpen(talk) && row?.unread_num) markRead().catch(() => {})
  return true
}

/**
 * Sends a message to this conversation, even if the player opens another one. Resolves with whether
 * the server accepted the message; undefined if there was no reply. In that case, `onLate` is
 * called if the message appears in the conversation later.
 */
export const sendMessage = async (
  { receiver_id, talk_type }: TalkItem,
  text: string,
  onLate: () => void,
) => {
  const game = useGame()
  const isSameGame = createSameGameCheck()
  const self = `${game.gameSelf?.userBase.tolvaneId}`
  const rows = () => game.localChatData[receiver_id]
  // The sent message is newer than all messages that are loaded now. If none are loaded yet, an old
  // message with the same text could be mistaken for it: `Infinity` prevents that.
  const newest = rows() ? (rows().at(-1)?.id ?? 0) : Infinity
  const isSentMessage = ({ id, user_id, content }: ChatMessage) =>
    id > newest && `${user_id}` === self && `${content}`.trim() === text.trim()
  let stop = () => {}
  // If the message appears in the conversation, it was sent, even if the reply is lost.
  const arrival = new Promise<true>((resolve) => {
    stop = watch(rows, (now) => now?.some(isSentMessage) && resolve(true), { flush: 'sync' })
  })
  const answer = $API.chat
    .sendGameChatMessage({ ...gameParameter(), receiver_id, talk_type, text })
    .then(
      ({ code }) => code === ImCode.ok,
      () => undefined,
    )
  const isSent = await Promise.race([arrival, answer])
  if (isSent === undefined) void arrival.then(onLate).then(stop)
  else stop()
  // Load the message if it isn't pushed in time.
  const isMissing = () => isSameGame() && !rows()?.some(isSentMessage)
  const fetchIfMissing = () =>
    isMissing() && fetchAndStoreMessages(receiver_id, talk_type).catch(() => {})
  if (isSent !== false) setTimeout(fetchIfMissing, pushTimeout)
  return isSent
}
