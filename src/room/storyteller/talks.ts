import { $API } from '@/api'
import { type ChatMessage, ImCode, type PushContents, type TalkItem } from '@/records'
import { type Id, useGame } from '@/store'
import { firstOfEachId } from '@/utils/chatRows'

const rowsAtOnce = 30
const group = 2

const own = () => ({ gId: useGame().gameId })

/** Fetches the conversations of this game, once. A list that is still empty may be asked for again. */
export const fetchTalks = async ({ asksAgain = false } = {}) => {
  const game = useGame()
  game.setOnceGameChat(false)
  const reply = await $API.chat.getGameChatList(own()).catch(() => undefined)
  if (reply?.code === ImCode.ok && Array.isArray(reply.data) && reply.data.length)
    game.setGameChatPlayerList(reply.data as TalkItem[])
  else if (reply && asksAgain) game.setOnceGameChat(true)
}

type TalkPush = PushContents['event_game_talk']

const fetchRows = async (talk: Id, talk_type: number): Promise<readonly ChatMessage[]> => {
  const reply = await $API.chat.getGameChatRecords({
    ...own(),
    talk_type,
    receiver_id: talk,
    record_id: 0,
    limit: rowsAtOnce,
  })
  if (reply.code !== ImCode.ok) throw reply
  return (reply.data as { rows?: readonly ChatMessage[] }).rows ?? []
}

/** Adds a line to its conversation, which is fetched first when the player has not opened it yet. */
const keepLine = async (talk: Id, { talk_type, data }: TalkPush) => {
  const game = useGame()
  const earlier = game.localChatData[talk] ? [] : await fetchRows(talk, talk_type)
  // Other lines may have come during the request.
  const rows = [...earlier, ...(game.localChatData[talk] ?? []), data]
  game.setLocalChatDataSon({ key: talk, data: firstOfEachId(rows) })
}

const markRead = async () => {
  const game = useGame()
  const { currentReceiverId: receiver_id, currentTalkType: talk_type } = game
  const { code } = await $API.chat.setGameChatRead({ ...own(), receiver_id, talk_type })
  if (code === ImCode.ok) game.changeGameChatScrollNum()
}

const countUnread = (talk: Id) => {
  const game = useGame()
  game.setGameChatPlayerList(
    game.gameChatPlayerList.map((row) =>
      `${row.receiver_id}` === `${talk}` ? { ...row, unread_num: Number(row.unread_num) + 1 } : row,
    ),
  )
}

/** A line of an in-game conversation, of the own one as well. */
export const takeTalk = (push: TalkPush) => {
  const game = useGame()
  const isOwn = `${game.gameSelf?.userBase.tolvaneId ?? ''}` === `${push.sender_id}`
  const ofGroup = Number(push.talk_type) === group
  const talk = ofGroup || isOwn ? push.receiver_id : push.sender_id
  keepLine(talk, push).catch(() => {})
  if (`${game.currentReceiverId}` === `${talk}`) markRead().catch(() => {})
  else countUnread(ofGroup ? push.receiver_id : push.sender_id)
}
