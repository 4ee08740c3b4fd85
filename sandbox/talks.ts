import { randomInt } from 'node:crypto'
import type { ChatMessage, TalkItem } from '../src/records'
import { accountOf } from './accounts'
import { after, now } from './clock'
import { push } from './sockets'
import type { Player } from './world'

/** `msg_type` of a row, and how the conversation list sums it up. */
const kinds = {
  text: { code: 1, summary: '' },
  gift: { code: 11, summary: '[礼物]' },
  invite: { code: 12, summary: '[房间邀请]' },
  image: { code: 13, summary: '[图片]' },
} as const

export type Kind = keyof typeof kinds

/** One player's side of a conversation. */
interface Talk {
  readonly id: number
  readonly partner: Player
  rows: ChatMessage[]
  summary: string
  unread: number
  updated: number
  isListed: boolean
}

const talks = new WeakMap<Player, Map<Player, Talk>>()
let lastId = 0

const talksOf = (player: Player): Map<Player, Talk> => {
  const own = talks.get(player) ?? new Map<Player, Talk>()
  talks.set(player, own)
  return own
}

export function talkWith(player: Player, partner: Player): Talk {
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

export const talkItem = ({ id, partner, summary, unread, updated }: Talk): TalkItem => {
  const { tolvaneId, nickName, cdnPortraitUrl, sex } = partner.record.userBase
  return {
    id,
    talk_type: 1,
    receiver_id: tolvaneId,
    name: nickName,
    avatar: cdnPortraitUrl,
    sex,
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

function keep(player: Player, partner: Player, row: ChatMessage, summary: string): void {
  const talk = talkWith(player, partner)
  const isNew = row.sender_id !== player.record.userBase.tolvaneId
  Object.assign(talk, {
    isListed: true,
    updated: now(),
    summary,
    unread: talk.unread + (isNew ? 1 : 0),
  })
  talk.rows.push(row)
  const { sender_id, receiver_id } = row
  push(player, {
    event: 'event_talk',
    content: { sender_id, receiver_id, talk_type: 1, data: row },
  })
}

const answers = ['来一局吗？', '哈哈哈', '等我上线就来！', '上一局你演得真像', '开黑叫我～', '收到']

/** Puts a message into both sides; one to somebody who blocked the sender stays on his own. */
export function say(from: Player, to: Player, kind: Kind, fields: object): void {
  const { tolvaneId, nickName, cdnPortraitUrl, sex } = from.record.userBase
  const isBlocked = accountOf(to).blocked.has(from)
  const row: ChatMessage = {
    id: ++lastId,
    msg_type: kinds[kind].code,
    talk_type: 1,
    user_id: tolvaneId,
    sender_id: tolvaneId,
    receiver_id: to.record.userBase.tolvaneId,
    nickname: nickName,
    avatar: cdnPortraitUrl,
    sex,
    send_status: isBlocked ? 0 : 1,
    ...fields,
  }
  const summary = kinds[kind].summary || String('content' in fields ? fields.content : '')
  keep(from, to, row, summary)
  if (isBlocked || from === to) return
  keep(to, from, row, summary)
  // Players of the seed keep the conversation going.
  if (!to.signedIn && from.signedIn)
    after(1500, () => say(to, from, 'text', { content: answers[randomInt(answers.length)] }))
}
