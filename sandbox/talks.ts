import { randomInt } from 'node:crypto'
import type { ChatMessage, TalkItem, Zroom } from '../src/records'
import { accountOf, service } from './accounts'
import { after, now } from './clock'
import { weakMemoize } from './weakMemoize'
import { countAction } from './progress'
import { push } from './sockets'
import { type Player, players, rooms } from './world'

/** `msg_type` of each type of message, and its text in the conversation list ("" = its content). */
const messageTypes = {
  text: { code: 1, summary: '' },
  gift: { code: 11, summary: '[礼物]' },
  invite: { code: 12, summary: '[房间邀请]' },
  image: { code: 13, summary: '[图片]' },
} as const

export type MessageType = keyof typeof messageTypes

/** A group chat. */
export interface Group {
  readonly groupId: number
  readonly name: string
  readonly avatar: string
  readonly members: readonly Player[]
}

type Partner = Player | Group
const isGroup = (partner: Partner): partner is Group => 'members' in partner

export const groups = new Map<number, Group>()

/** A conversation as one of its members sees it. */
interface Talk {
  readonly id: number
  readonly partner: Partner
  rows: ChatMessage[]
  summary: string
  unread: number
  updated: number
  isListed: boolean
}

const talksOf = weakMemoize<Player, Map<Partner, Talk>>(() => new Map())
let lastId = 0

export function talkWith(player: Player, partner: Partner): Talk {
  const own = talksOf(player)
  const talk = own.get(partner) ?? {
    id: ++lastId,
    partner,
    rows: [],
    summary: '',
    unread: 0,
    updated: now(),
    isListed: true,
  }
  own.set(partner, talk)
  return talk
}

/**
 * Returns the player with the number `id`, if `player` has a conversation with that player. Also
 * finds players whose account is deleted.
 */
export const pastPartner = (player: Player, id: number): Player | undefined =>
  [...talksOf(player).keys()].find(
    (partner): partner is Player => !isGroup(partner) && partner.record.userBase.tolvaneId === id,
  )

const hasAccount = ({ uId }: Player): boolean => players.has(uId)

const faceOf = (partner: Partner) => {
  if (isGroup(partner)) {
    const { groupId, name, avatar } = partner
    return { talk_type: 2, receiver_id: groupId, name, avatar }
  }
  const { tolvaneId, nickName, cdnPortraitUrl, sex } = partner.record.userBase
  return { talk_type: 1, receiver_id: tolvaneId, name: nickName, avatar: cdnPortraitUrl, sex }
}

export const talkItem = ({ id, partner, summary, unread, updated }: Talk): TalkItem => {
  return {
    id,
    ...faceOf(partner),
    msg_text: summary,
    unread_num: unread,
    updated_at: new Date(updated).toLocaleString('sv-SE'),
    updated_timestamp: Math.floor(updated / 1000),
  }
}

export const talkList = (player: Player): TalkItem[] =>
  [...talksOf(player).values()]
    .filter(({ isListed }) => isListed)
    .sort((a, b) => b.updated - a.updated)
    .map(talkItem)

export function unlistTalk(player: Player, id: number): void {
  for (const talk of talksOf(player).values())
    if (talk.id === id) Object.assign(talk, { isListed: false, unread: 0 })
}

function addMessage(player: Player, partner: Partner, row: ChatMessage, summary: string): void {
  const talk = talkWith(player, partner)
  const isNew = row.sender_id !== player.record.userBase.tolvaneId
  Object.assign(talk, {
    isListed: true,
    updated: now(),
    summary,
    unread: talk.unread + (isNew ? 1 : 0),
  })
  talk.rows.push(row)
  const { sender_id } = row
  const receiver_id = isGroup(partner) ? player.record.userBase.tolvaneId : row.receiver_id
  push(player, { event: 'event_talk', content: { sender_id, receiver_id, data: row } })
}

const replies = ['来一局吗？', '哈哈哈', '等我上线就来！', '上一局你演得真像', '开黑叫我～', '收到']
const serviceReplies = [
  '您好，已收到您的留言，我们会尽快核实',
  '您好，请告诉我们发生的时间和房间号，方便查询',
  '感谢您的反馈，祝您游戏愉快！',
]
const robotReplyDelay = 1500

/** Returns the content of an invitation to a room; undefined if there is no room. */
export const invitation = (room: Zroom | undefined) =>
  room && {
    zroom_id: room.zId,
    game_id: room.gId,
    game_type: room.zType === 2 ? 2 : 1,
    ztype: room.zType,
    zroom_game_type: room.gameType ?? 1,
  }

interface Fields {
  readonly content?: unknown
  readonly game_id?: unknown
}

/** Sends a robot's reply to a message. If the robot is invited to a game, it tries to join. */
function replyAsRobot(from: Player, to: Partner, type: MessageType, fields: Fields): void {
  if (type === 'invite') {
    const comes = rooms.invite(from, Number(fields.game_id))
    return sendMessage(from, to, 'text', { content: comes ? '来了！' : '这会儿来不了，下次叫我' })
  }
  // If the message mentions a game or room, send an invitation to the robot's current room.
  const card = /局|房/.test(`${fields.content ?? ''}`) && invitation(rooms.of(from))
  if (card) return sendMessage(from, to, 'invite', card)
  const texts = from === service ? serviceReplies : replies
  const content = type === 'gift' ? '谢谢你的礼物！' : texts[randomInt(texts.length)]
  sendMessage(from, to, 'text', { content })
}

/**
 * Adds a message to the conversations of the sender and all receivers. If the receiver has blocked
 * the sender or deleted the account, only the sender gets the message.
 */
export function sendMessage(from: Player, to: Partner, type: MessageType, fields: object): void {
  const { tolvaneId, nickName, cdnPortraitUrl, sex } = from.record.userBase
  const isLost = !isGroup(to) && (accountOf(to).blocked.has(from) || !hasAccount(to))
  const { talk_type, receiver_id } = faceOf(to)
  const row: ChatMessage = {
    id: ++lastId,
    msg_type: messageTypes[type].code,
    talk_type,
    user_id: tolvaneId,
    sender_id: tolvaneId,
    receiver_id,
    nickname: nickName,
    avatar: cdnPortraitUrl,
    sex,
    send_status: isLost ? 0 : 1,
    ...fields,
  }
  const summary = messageTypes[type].summary || String('content' in fields ? fields.content : '')
  countAction(from, 'chat')
  addMessage(from, to, row, summary)
  if (isLost || from === to) return
  const others = isGroup(to)
    ? to.members.filter((member) => member !== from && hasAccount(member))
    : [to]
  for (const other of others) addMessage(other, isGroup(to) ? to : from, row, summary)
  // One of the robots in the conversation replies.
  const idle = others.filter(({ isBot }) => isBot)
  if (!idle.length || !from.signedIn) return
  const speaker = idle[randomInt(idle.length)]
  after(robotReplyDelay, () => replyAsRobot(speaker, isGroup(to) ? to : from, type, fields))
}
