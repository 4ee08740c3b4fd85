import type { IncomingMessage } from 'node:http'
import type { Duplex } from 'node:stream'
import { type WebSocket, WebSocketServer } from 'ws'
import { type Player, players, rooms } from './world'
import { isDown, unlucky } from './switches'

export interface Frame {
  readonly event: string
  readonly code?: number
  readonly content?: unknown
  /** 0 tells the client that the teen-mode play time is used up */
  readonly young_limit?: 0 | 1
}

const server = new WebSocketServer({ noServer: true })
const connections = new Map<Player, Set<WebSocket>>()

/** Notices that came while the player had no connection; they go out with the next one. */
const waiting = new WeakMap<Player, Frame[]>()
const keeps = new Set(['BonusNotice', 'RegBonusNotice', 'LoginNotice', 'MedalNotice'])

function send(socket: WebSocket, frame: Frame): void {
  if (unlucky()) socket.terminate()
  else socket.send(JSON.stringify({ code: 200, ...frame }))
}

export const isConnected = (player: Player): boolean => connections.has(player)

export function push(player: Player, frame: Frame): void {
  const sockets = connections.get(player)
  if (sockets) sockets.forEach((socket) => send(socket, frame))
  else if (keeps.has(frame.event)) waiting.set(player, [...(waiting.get(player) ?? []), frame])
}

/** Tells every device of the player that the account is in use elsewhere. */
export function signOutDevices(player: Player): void {
  connections.get(player)?.forEach((socket) => {
    socket.send(JSON.stringify({ event: 'loginout', code: 200, content: '' }))
    socket.close()
  })
  connections.delete(player)
}

/** Ends the player's connections without a word: he signed out himself. */
export function disconnect(player: Player): void {
  connections.get(player)?.forEach((socket) => socket.close())
  connections.delete(player)
}

export function dropConnections(): void {
  connections.clear()
  server.clients.forEach((socket) => socket.terminate())
}

/** Called with every connection of a player. */
const greeters: ((player: Player) => void)[] = []
export const onConnect = (greet: (player: Player) => void): void => void greeters.push(greet)

function connected(socket: WebSocket, player: Player | undefined): void {
  if (!player?.signedIn) {
    // Without the order to sign out, the client would come back for ever.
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
  socket.on('error', () => socket.terminate())
  socket.on('message', (data) => {
    const text = String(data)
    if (text.includes('"heartbeat"')) send(socket, { event: 'heartbeat', content: 'pong' })
    if (text.includes('"OstravelGameVoteDataRequest"'))
      send(socket, { event: 'OstravelGameVoteDataResponse', content: rooms.votesSeenBy(player) })
  })
  greeters.forEach((greet) => greet(player))
  waiting.get(player)?.forEach((frame) => push(player, frame))
  waiting.delete(player)
}

export function acceptSocket(request: IncomingMessage, socket: Duplex, head: Buffer): void {
  if (isDown()) {
    socket.destroy()
    return
  }
  const { searchParams } = new URL(request.url ?? '/', 'http://sandbox')
  server.handleUpgrade(request, socket, head, (ws) =>
    connected(ws, players.get(searchParams.get('uId') ?? '')),
  )
}
