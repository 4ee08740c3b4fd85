import { byTolvaneId, type Call, type Player, Refusal, type Routes } from '../world'
import { ownsBackground } from './backgrounds'
import { gameTalks } from './gameTalks'
import { readRoleConfig } from './lineUp'
import type { Lobby, Place } from './lobby'
import type { Move } from './moves'
import { resultFor } from './result'
import { spectatorList } from './seats'
import { statusFor } from './status'
import { Removal } from './table'
import { roomListItem, zroomOf } from './zroom'

export const testRoom = 8264
const barragePrice = 5

const seatsOf = (text = '') => text.split(',').filter(Boolean).map(Number)

const otherPlayer = ({ params }: Call): Player => {
  const player = byTolvaneId(params.yUId ?? '')
  if (!player) throw new Refusal(500, '用户不存在')
  return player
}

const oneOf = <Action>(actions: Readonly<Record<string, Action>>, name = ''): Action => {
  if (!Object.hasOwn(actions, name)) throw new Refusal(500, '暂不支持该操作')
  return actions[name]
}

type InRoom = (call: Call, place: Place) => object | void

export const roomRoutes = (lobby: Lobby): Routes => {
  /** Time may have ended phases since the last call, and the call itself may end one. */
  const upToDate =
    (handle: (call: Call) => object | string | void) =>
    (call: Call): object | string | void => {
      lobby.step()
      const answer = handle(call)
      lobby.step()
      return answer
    }
  const allUpToDate = (routes: Record<string, (call: Call) => object | string | void>): Routes =>
    Object.fromEntries(Object.entries(routes).map(([path, handle]) => [path, upToDate(handle)]))

  const placeOf = ({ params }: Call) => lobby.byGame(Number(params.gId))

  /** For the place that the caller sits at or watches. */
  const inRoom = (handle: InRoom) => (call: Call) => {
    const place = placeOf(call)
    if (!place.table.has(call.player)) throw new Refusal(500, '你不在该房间')
    return handle(call, place)
  }

  const inTestRoom = (handle: InRoom) =>
    inRoom((call, place) => {
      if (place.room.zId !== testRoom) throw new Refusal(403, '仅限测试房间')
      return handle(call, place)
    })

  const move = (read: (params: Call['params']) => Move) =>
    inRoom(({ params, player }, { room, table }) => room.play(table, player, read(params)))

  const enter = (how: 'join' | 'spectate') => (call: Call) => {
    const { gId, zId } = call.params
    const room = gId ? placeOf(call).room : lobby.byNumber(Number(zId))
    if (gId && room.table.gId !== Number(gId)) throw new Refusal(500, '该局游戏已经结束')
    lobby.enter(call.player, room, how)
    return { gId: room.table.gId, zroom: zroomOf(room) }
  }

  const leave = (call: Call) => {
    const place = lobby.find(Number(call.params.gId))
    place?.room.leave(place.table, call.player)
    lobby.setPooling(call.player, false)
  }

  const submitActions: Record<string, (call: Call) => object | void> = {
    join: enter('join'),
    joinroom: enter('join'),
    ostraveljoin: enter('join'),
    spectate: enter('spectate'),
    leave,
    spectateout: leave,
    spectatetree: inRoom(({ player }, { room }) => room.standUp(player)),
    spectatesit: inRoom(({ params, player }, { room }) =>
      room.sitDown(player, Number(params.seqId)),
    ),
    ready: inRoom(({ player }, { room }) => room.ready(player)),
    start: inRoom(({ player }, { room }) => room.start(player)),
    kickout: inRoom((call, { room }) => room.kick(call.player, otherPlayer(call))),
    changehost: inRoom((call, { room }) => room.handOver(call.player, otherPlayer(call))),
    vover: move(() => ({ do: 'vover' })),
    fattack: move(() => ({ do: 'fattack' })),
    fattackvote: move(({ vote }) => ({ do: 'fattackvote', vote: vote === '1' })),
  }

  const teamActions: Record<string, (call: Call) => object | void> = {
    tmsubmit: move(({ seqIds }) => ({ do: 'tmsubmit', team: seatsOf(seqIds) })),
    tmconfirm: move(({ seqIds }) => ({ do: 'tmconfirm', team: seatsOf(seqIds) })),
    tmvote: move(({ vote }) => ({ do: 'tmvote', vote: vote === '1' })),
    tkvote: move(({ vote }) => ({ do: 'tkvote', vote: vote === '1' })),
  }

  const isFlagship = ({ gameType = '1', zType = '0' }: Call['params']) =>
    gameType === '1' && zType === '0'

  const roomActions: Record<string, (call: Call) => object> = {
    search: ({ params }) => ({ zroom: zroomOf(lobby.byNumber(Number(params.zId))) }),
    create: ({ params }) => ({
      zroom: zroomOf(
        lobby.open({
          max: params.fastType === '1' ? 6 : 10,
          zType: Number(params.zType ?? 0),
          gameType: Number(params.gameType ?? 1),
        }),
      ),
    }),
    createostravel({ params }) {
      const gameType = Number(params.gameType)
      const name = gameType === 4 ? '娱乐房' : undefined
      return { zroom: zroomOf(lobby.open({ name, zType: 2, gameType })) }
    },
    fast({ params, player }) {
      if (!isFlagship(params)) throw new Refusal(500, '暂无房间类型')
      return { zroom: zroomOf(lobby.waitingRooms(player)[0] ?? lobby.open()) }
    },
  }

  /** What the host changes; the room is named by its number. */
  const hostTool =
    (change: (call: Call, room: Place['room']) => void) =>
    (call: Call): void => {
      const room = lobby.byNumber(Number(call.params.zId))
      room.checkHost(call.player)
      change(call, room)
    }

  const polled = (answer: (place: Place, player: Player) => object | string) => (call: Call) => {
    const { params, player } = call
    const gId = Number(params.gameId)
    if (!gId) return 'ping'
    const place = lobby.find(gId)
    // A room without people is gone after a while, and so is its place for a sleeping phone.
    const removed = place ? place.table.removed.get(player) : Removal.offline
    if (removed) throw new Refusal(removed, '你已离开房间')
    if (!place?.table.has(player)) return 'ping'
    place.room.see(place.table, player)
    return answer(place, player)
  }

  const status = polled((place, player) => statusFor(lobby, place, player))
  /** A storyteller's room or a party, in which nobody hosts. */
  const hostlessStatus = polled((place, player) => ({
    ...statusFor(lobby, place, player),
    storyPlayer: null,
    hotPoint: 0,
  }))
  const messages = polled(({ table }, player) => ({
    msgList: table.messages.shownTo(player),
    lastMId: table.messages.lastId,
  }))

  return allUpToDate({
    'g/submitaction': (call) => oneOf(submitActions, call.params.actionType)(call),
    'g/tsubmit': (call) => oneOf(teamActions, call.params.actionType)(call),
    'g/selectrole': move(({ roleId }) => ({ do: 'selectrole', role: Number(roleId) })),
    'g/check': move(({ seqId }) => ({ do: 'check', seat: Number(seqId) })),
    'g/preattack': move(({ seqId }) => ({ do: 'preattack', seat: Number(seqId) })),
    'g/attack': move(({ seqId }) => ({ do: 'attack', seat: Number(seqId) })),
    'g/vaddtime': move(() => ({ do: 'vaddtime' })),
    'g/spectatorlist': inRoom(({ player }, place) => ({
      userList: spectatorList(lobby, place, player),
    })),
    'g/sdan': inRoom(({ params, player }, { table }) => {
      const content = (params.content ?? '').trim().slice(0, 100)
      if (!content) throw new Refusal(500, '请输入文字')
      lobby.services.charge(player, barragePrice)
      table.messages.postBarrage(player, content)
    }),
    'g/parcel': ({ params, player }) => lobby.setPooling(player, params.type === '1'),

    'z/zroomaction': (call) => oneOf(roomActions, call.params.actionType)(call),
    'z/roomlist': ({ params, player }) => ({
      zroomList: lobby.listed(player, params.firendStatus === '1').map(roomListItem),
    }),
    'z/changeroomtype': hostTool(({ params }, room) => {
      room.isPrivate = params.type === '1'
    }),
    'z/changeroomrole': hostTool(({ params, player }, room) => {
      const config = readRoleConfig(params.roleConfig ?? '')
      if (!config) throw new Refusal(500, '角色配置不正确')
      room.configure(player, config)
    }),
    'z/changeroombackground': hostTool(({ params }, room) => {
      const index = Number(params.goods_index)
      if (!ownsBackground(index)) throw new Refusal(500, '未购买该背景')
      room.background = index
    }),

    'api/v1/game/status': status,
    'api/v1/game/lansstatus': status,
    'api/v1/game/statusbycharacters': status,
    'api/v1/game/statusbyofflinemeeting': status,
    'api/v1/morvantigame/status': status,
    'api/v1/ostravelgame/status': hostlessStatus,
    'api/v1/ostravelgame/disstatus': hostlessStatus,
    'g/ostravelstatus': inRoom(({ player }, place) => {
      place.room.see(place.table, player)
      return statusFor(lobby, place, player)
    }),
    'api/v1/game/msg': messages,
    'api/v1/ostravelgame/msg': messages,
    'api/v1/ostravelgame/votedata': () => [],
    'api/v1/talk/gamelist': inRoom(gameTalks.list),
    'api/v1/records/gamerecords': inRoom(gameTalks.records),
    'api/v1/talk/message/gametext': inRoom(gameTalks.say),
    'api/v1/talk/game/unread/clear': inRoom(gameTalks.read),
    'api/v1/game/overdata': polled((place, player) => resultFor(lobby, place, player)),

    'g/closegame': inTestRoom((_call, { room }) => room.abort()),
    'g/closestage': inTestRoom((_call, { table }) => table.game?.skipPhase()),
    'g/addrobot': inTestRoom((_call, { room }) => room.addBot()),
    'g/getrole': inTestRoom(({ player }, { table }) => void table.knowsRoles.add(player)),
    'z/settimetype': inTestRoom(({ params }, { room }) => {
      room.hasShortSpeeches = params.type === '2'
    }),
  })
}
