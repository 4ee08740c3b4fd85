/*
 * Keeps the private messages between players at a table in memory. `say` stores a line and pushes
 * it to both players, `records` reads a pair's lines back, and `read` marks those that `list`
 * counts as unread. The lines hang on the table through a weak map, so they can be freed together
 * with it.
 */
import type { ChatMessage } from '../../src/records'
import { push } from '../sockets'
import { type Call, type Player, Refusal } from '../world'
import type { Place } from './lobby'
import type { Table } from './table'

interface Line {
  readonly row: ChatMessage
  readonly from: Player
  readonly to: Player
  isRead: boolean
}

const lines = new WeakMap<Table, Line[]>()
/**
 * Shared by all tables, so an id is not used twice while the process runs.
 */
let lastId = 0

const idOf = ({ record }: Player) => record.userBase.tolvaneId
const linesOf = (table: Table) => lines.get(table) ?? []

/**
 * Looks among the table's present sitters, so reading, marking and writing are refused once the
 * partner is no longer one of them.
 */
const partnerOf = ({ params }: Call, { table }: Place): Player => {
  const partner = table.sitters.find(({ player }) => idOf(player) === Number(params.receiver_id))
  if (!partner) throw new Refusal(500, '该玩家不在房间')
  return partner.player
}

/** What the players of one game write to each other. */
export const gameTalks = {
  list: ({ player }: Call, { table }: Place) =>
    table.sitters
      .filter((sitter) => sitter.player !== player)
      .map(({ player: partner }) => ({
        talk_type: 1,
        receiver_id: idOf(partner),
        name: partner.record.userBase.nickName,
        avatar: partner.record.userBase.cdnPortraitUrl,
        unread_num: linesOf(table).filter(
          ({ from, to, isRead }) => from === partner && to === player && !isRead,
        ).length,
      })),

  records(call: Call, place: Place) {
    const both = [call.player, partnerOf(call, place)]
    // A missing, zero or non-numeric limit becomes 30, and 500 becomes 100.
    const limit = Math.min(Number(call.params.limit) || 30, 100)
    const rows = linesOf(place.table)
      .filter(({ from, to }) => both.includes(from) && both.includes(to))
      .map(({ row }) => row)
    // Counts from the end: the newest rows, still with the oldest of them first.
    return { rows: rows.slice(-limit) }
  },

  read(call: Call, place: Place) {
    const partner = partnerOf(call, place)
    // Lines that the caller wrote keep their flag, which tells whether the partner has read them.
    for (const line of linesOf(place.table))
      if (line.from === partner && line.to === call.player) line.isRead = true
  },

  say(call: Call, place: Place) {
    const content = (call.params.text ?? '').trim().slice(0, 300)
    if (!content) throw new Refusal(500, '消息发送失败')
    const from = call.player
    const to = partnerOf(call, place)
    const ids = { talk_type: 1, sender_id: idOf(from), receiver_id: idOf(to) }
    const row: ChatMessage = { id: ++lastId, ...ids, content }
    lines.set(place.table, [...linesOf(place.table), { row, from, to, isRead: false }])
    for (const player of [from, to])
      push(player, { event: 'event_game_talk', content: { ...ids, data: row } })
  },
}
