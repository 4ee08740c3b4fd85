/*
 * Turns the text parameters of room requests into calls on the room or table. Handlers get the
 * call and a place; two wrappers put a check in front of a handler, one for the host's settings
 * and one for test tools. Where a handler here refuses a request itself, it throws before it
 * changes anything.
 */
import { otherPlayer } from '../people'
import { type Call, Refusal } from '../world'
import { ownsBackground } from './backgrounds'
import type { RoomCall, RoomCalls } from './kind'
import type { Place } from './lobby'
import { spectatorList } from './seats'

const barragePrice = 5

/** Reads a whole number, e.g. a seat; returns NaN for any other text. */
export const wholeNumber = (text = '') => (/^\d+$/.test(text) ? Number(text) : NaN)

/** Reads whole numbers separated by commas, e.g. seats. */
export const wholeNumbers = (text = '') => text.split(',').filter(Boolean).map(wholeNumber)

/**
 * The result of `checkHost` is ignored, so it can stop `change` only by throwing.
 */
const hostTool =
  (change: (call: Call, room: Place['room']) => void): RoomCall<void> =>
  (call, { room }) => {
    room.checkHost(call.player)
    change(call, room)
  }

const testTool =
  (handle: RoomCall<void>): RoomCall<void> =>
  (call, place) => {
    if (!place.room.options.hasTestTools) throw new Refusal(403, '仅限测试房间')
    return handle(call, place)
  }

/** Requests from people in a room. All room types share these, but may replace some. */
export const roomCalls: RoomCalls = {
  'g/submitaction spectatetree': ({ player }, { room }) => room.standUp(player),
  'g/submitaction spectatesit': ({ params, player }, { room }) =>
    room.sitDown(player, wholeNumber(params.seqId)),
  'g/submitaction ready': ({ player }, { room }) => room.ready(player),
  'g/submitaction start': ({ player }, { room }) => room.start(player),
  'g/submitaction ostravelstart': ({ player }, { room }) => room.start(player),
  'g/submitaction kickout': (call, { room }) =>
    room.kick(call.player, otherPlayer(call.params.yUId)),
  'g/submitaction changehost': (call, { room }) =>
    room.handOver(call.player, otherPlayer(call.params.yUId)),

  'g/spectatorlist': ({ player }, place) => ({ userList: spectatorList(place, player) }),
  'g/sdan'({ params, player }, { room }) {
    // Trim before cutting, so that leading spaces don't use up the 100 characters and a text of
    // spaces alone counts as empty.
    const content = (params.content ?? '').trim().slice(0, 100)
    if (!content) throw new Refusal(500, '请输入文字')
    // Charge first: if the charge throws, no comment is posted. The refusal above comes earlier
    // still, so empty text costs nothing.
    room.services.charge(player, `barrage ${content}`, barragePrice)
    // Post the comment in the current game: the sender's phone may still show the previous one.
    room.table.messages.postBarrage(player, content)
  },

  'z/changeroomtype': hostTool(({ params }, room) => {
    // Any value but '1', even a missing one, sets this to false.
    room.isPrivate = params.type === '1'
  }),
  'z/changeroomrole': hostTool(({ params, player }, room) => {
    // A room kind without `readConfig` gives undefined here, as unreadable text does for the card
    // rooms, so both end in the same refusal and `configure` isn't reached.
    const config = room.kind.readConfig?.(params.roleConfig ?? '')
    if (!config) throw new Refusal(500, '角色配置不正确')
    room.configure(player, config)
  }),
  'z/changeroombackground': hostTool(({ params, player }, room) => {
    const index = Number(params.goods_index)
    if (!ownsBackground(player, index)) throw new Refusal(500, '未购买该背景')
    room.background = index
  }),

  'g/closegame': testTool((_call, { room }) => room.abort()),
  'g/closestage': testTool((_call, { table }) => table.game?.skipPhase()),
  'g/addrobot': testTool((_call, { room }) => room.addBot()),
  'g/getrole': testTool(({ player }, { table }) => void table.knowsRoles.add(player)),
  'z/settimetype': testTool(({ params }, { room }) => {
    room.hasShortSpeeches = params.type === '2'
  }),
}
