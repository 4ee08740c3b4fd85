import type { IncomingMessage } from 'node:http'
import type { Duplex } from 'node:stream'
import { type WebSocket, WebSocketServer } from 'ws'
import type { Push, PushFrame } from '../src/records'
import { type Player, players, rooms } from './world'
import { isDown, shouldDrop } from './switches'
import { isTeenTimeUp } from './teenTime'
import { connectVoice } from './voice'

const server = new WebSocketServer({ noServer: true })
const connections = new Map<Player, Set<WebSocket>>()

/** Notices for players who had no connection. They are sent when the player connects. */
const unsentPushes = new WeakMap<Player, Push[]>()
const eventsKeptForLater = new Set(['BonusNotice', 'RegBonusNotice', 'LoginNotice', 'MedalNotice'])

function send(socket: WebSocket, frame: Partial<PushFrame>): void {
  if (shouldDrop()) socket.terminate()
  else socket.send(JSON.stringify({ code: 200, ...frame }))
}

export function push(player: Player, frame: Push): void {
  const sockets = connections.get(player)
  if (sockets) sockets.forEach((socket) => send(socket, frame))
  else if (eventsKeptForLater.has(frame.event))
    unsentPushes.set(player, [...(unsentPushes.get(player) ?? []), frame])
}

export const isConnected = (player: Player): boolean => connections.has(player)

/** Signs out all connected devices of the player. Called at each new sign-in. */
export function signOutDevices(player: Player): void {
  connections.get(player)?.forEach((socket) => {
    socket.send(JSON.stringify({ event: 'loginout', code: 200, content: '' }))
    socket.close()
  })
  connections.delete(player)
}

/** Closes the player's connections without signing out the devices. */
export function disconnect(player: Player): void {
  connections.get(player)?.forEach((socket) => socket.close())
  connections.delete(player)
}

export function dropConnections(): void {
  connections.clear()
  server.clients.forEach((socket) => socket.terminate())
}

/** Functions that are called each time a player connects. */
const connectListeners: ((player: Player) => void)[] = []
export const onConnect = (greet: (player: Player) => void): void =>
  void connectListeners.push(greet)

function handleConnection(socket: WebSocket, player: Player | undefined): void {
  if (!player?.signedIn) {
    // Tell the app to sign out. Otherwise it would reconnect for ever.
    socket.send(JSON.stringify({ event: 'loginout', code: 200, content: '' }))
    socket.close()
    return
  }
  const sockets = connections.get(player) ?? new Set()
  connections.set(player, sockets.add(socket))
  socket.on('close', () => {
    sockets.delete(socket)
    if (!sockets.size && connections.get(player) === sockets) connections.delete(player)
  })
  socket.on('message', (data) => {
    const text = String(data)
    if (text.includes('"heartbeat"')) {
      const young_limit = isTeenTimeUp(player) ? 0 : undefined
      send(socket, { event: 'heartbeat', content: 'pong', young_limit })
    }
    if (text.includes('"OstravelGameVoteDataRequest"'))
      send(socket, { event: 'OstravelGameVoteDataResponse', content: rooms.votesSeenBy(player) })
  })
  connectListeners.forEach((greet) => greet(player))
  unsentPushes.get(player)?.forEach((frame) => push(player, frame))
  unsentPushes.delete(player)
}

export function acceptSocket(request: IncomingMessage, socket: Duplex, head: Buffer): void {
  if (isDown()) {
    socket.destroy()
    return
  }
  const { searchParams } = new URL(request.url ?? '/', 'http://sandbox')
  const voice = searchParams.get('voice')
  server.handleUpgrade(request, socket, head, (ws) => {
    // Without a listener, the error from an invalid message would end the whole process.
    ws.on('error', () => ws.terminate())
    if (voice === null) handleConnection(ws, players.get(searchParams.get('uId') ?? ''))
    else connectVoice(ws, voice)
  })
}
