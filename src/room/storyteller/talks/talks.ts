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
const groupType = 2

export const isGroup = ({ talk_type }: TalkItem) => talk_type === groupType
export const seatOfTalk = ({ seq_id }: TalkItem) => seq_id ?? -1
/** Who sits on the seat of a conversation. */
export const userOf = (talk: TalkItem) => {
  const { storyPlayer, gameUserList } = useGame()
  const seat = seatOfTalk(talk)
  return seat === hostSeat ? storyPlayer : gameUserList.user[seat]
}

const gameParameter = () => ({ gId: useGame().gameId })
/** The next game of the room has the same players, so answers must not come to its conversations. */
const createGameCheck = () => {
  const { gameId } = useGame()
  return () => useGame().gameId === gameId
}
const isOpen = (talk: Id) => `${useGame().currentReceiverId}` === `${talk}`

const retryDelay = 2000
let retry: ReturnType<typeof setTimeout> | undefined

/** ms */
const overlapTime = 1000
/** Until then a pushed line may have crossed the list, and nobody knows whether it counts there. */
let listMayOverlapUntil = 0

/** Fetches the conversations of this game, again when the answer is lost. */
export const fetchTalks = async () => {
  const game = useGame()
  const isSameGame = createGameCheck()
  game.setOnceGameChat(false)
  listMayOverlapUntil = Infinity
  const reply = await $API.chat.getGameChatList(gameParameter()).catch(() => undefined)
  listMayOverlapUntil = Date.now() + overlapTime
  if (!isSameGame()) return
  const rows =
    reply?.code === ImCode.ok && Array.isArray(reply.data) ? received<TalkItem[]>(reply.data) : []
  // A seat that nobody holds has no name.
  const talks = rows.filter((row: TalkItem | { name: null }): row is TalkItem => row.name !== null)
  if (talks.length) return game.setGameChatPlayerList(talks)
  game.setOnceGameChat(true)
  if (reply) return
  const isMissing = () => isSameGame() && game.isStart && game.onceGameChat
  clearTimeout(retry)
  retry = setTimeout(() => isMissing() && void fetchTalks(), retryDelay)
}

const fetchRows = async (talk: Id, talk_type: number): Promise<readonly ChatMessage[]> => {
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

/** Adds lines to a conversation: they may come by several ways, and in any order. */
const storeRows = (talk: Id, rows: readonly ChatMessage[]) => {
  const game = useGame()
  const known = game.localChatData[talk]
  const all = firstOfEachId([...rows, ...(known ?? [])])
  // Who reads back is not taken to the end by what stood there already.
  if (all.length === known?.length) return
  game.setLocalChatDataSon({ key: talk, data: all.sort((a, b) => a.id - b.id) })
}

const updateRows = async (talk: Id, talk_type: number) => {
  const isSameGame = createGameCheck()
  const rows = await fetchRows(talk, talk_type)
  if (isSameGame()) storeRows(talk, rows)
}

/** Fetches a conversation that the player has not opened yet. */
const loadRowsOnce = async (talk: Id, talk_type: number) => {
  if (!useGame().localChatData[talk]) await updateRows(talk, talk_type)
}

const storePushed = async (talk: Id, { talk_type, data }: TalkPush) => {
  const isSameGame = createGameCheck()
  await loadRowsOnce(talk, talk_type)
  if (isSameGame()) storeRows(talk, [data])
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
  const isSameGame = createGameCheck()
  const { currentReceiverId: receiver_id, currentTalkType: talk_type } = game
  const { code } = await $API.chat.setGameChatRead({ ...gameParameter(), receiver_id, talk_type })
  if (code !== ImCode.ok || !isSameGame()) return
  setUnread(receiver_id, () => 0)
  game.changeGameChatScrollNum()
}

/** A line of an in-game conversation, of the own one as well. */
export const takeTalk = (sent: Sent<TalkPush>) => {
  const push = received<TalkPush>(sent)
  const game = useGame()
  // A line doesn't name its game: those of the last one still come when this one has no conversations
  // yet. Their list brings its own lines along.
  if (!game.gameChatPlayerList.length) return void (game.isStart && fetchTalks())
  const isOwn = `${game.gameSelf?.userBase.tolvaneId ?? ''}` === `${push.sender_id}`
  const ofGroup = push.talk_type === groupType
  const talk = ofGroup || isOwn ? push.receiver_id : push.sender_id
  storePushed(talk, push).catch(() => {})
  if (isOpen(talk)) markRead().catch(() => {})
  else if (isOwn) return
  else if (Date.now() < listMayOverlapUntil) void fetchTalks()
  else setUnread(talk, (unread) => unread + 1)
}

/** Lines that were pushed while there was no connection: somebody's only information, perhaps. */
export const catchUpTalks = async () => {
  const game = useGame()
  if (!game.gameChatPlayerList.length) return
  const { currentReceiverId: open, currentTalkType: talk_type, localChatData } = game
  // The others are fetched again when the player opens them.
  game.setLocalChatData(open in localChatData ? { [open]: localChatData[open] } : {})
  await fetchTalks()
  if (!open || !isOpen(open)) return
  await updateRows(open, talk_type)
  await markRead()
}

/** Opens a conversation; false when its lines could not be fetched. */
export const openTalk = async ({ receiver_id: talk, talk_type }: TalkItem) => {
  const game = useGame()
  game.setCurrentTalkType(talk_type)
  game.setCurrentReceiverId(`${talk}`)
  try {
    await loadRowsOnce(talk, talk_type)
  } catch {
    return false
  }
  const row = game.gameChatPlayerList.find(({ receiver_id }) => `${receiver_id}` === `${talk}`)
  if (isOpen(talk) && row?.unread_num) markRead().catch(() => {})
  return true
}

/**
 * Sends a line to one conversation, whichever is open by then; undefined when there was no answer. It
 * may have got through all the same: `onLate` is called when it shows.
 */
export const sendMessage = async (
  { receiver_id, talk_type }: TalkItem,
  text: string,
  onLate: () => void,
) => {
  const game = useGame()
  const isSameGame = createGameCheck()
  const self = `${game.gameSelf?.userBase.tolvaneId}`
  const rows = () => game.localChatData[receiver_id]
  // While none are known, nobody can tell which ones are new.
  const newest = rows() ? (rows().at(-1)?.id ?? 0) : Infinity
  const isSentMessage = ({ id, user_id, content }: ChatMessage) =>
    id > newest && `${user_id}` === self && `${content}`.trim() === text.trim()
  let stop = () => {}
  // The line itself tells as well as its answer, which may be lost.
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
  // Where no push brings it, it is read.
  const isMissing = () => isSameGame() && !rows()?.some(isSentMessage)
  const fetchIfMissing = () => isMissing() && updateRows(receiver_id, talk_type).catch(() => {})
  if (isSent !== false) setTimeout(fetchIfMissing, pushTimeout)
  return isSent
}
