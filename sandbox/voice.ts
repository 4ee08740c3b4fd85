import { randomUUID } from 'node:crypto'
import type { WebSocket } from 'ws'
import { type Player, rooms } from './world'

interface Ticket {
  readonly token: string
  readonly player: Player
  readonly channel: string
}

interface Connection extends Ticket {
  readonly socket: WebSocket
  /** Time at which a ping was sent; undefined once its reply has arrived. */
  pingedAt?: number
  /** Time since which the player has not been in the room; undefined while the player is there. */
  absentSince?: number
}

/** Number of bytes in 20 ms of sound: 16-bit mono at 16 kHz. */
const frameSize = 640
const notInRoom = 4403
/** Time between two checks of a connection. All times in this file are in ms. */
const checkInterval = 250
const heartbeatInterval = 2000
/** Limit for the reply to a ping. If it takes longer, the player gets no sound until it arrives. */
const pongTimeout = 500
/** Time until absent players are disconnected. Spectators are absent briefly between two games. */
const absenceLimit = 10_000

/** The latest ticket of each player. It is valid for one room. */
const tickets = new Map<Player, Ticket>()
const connections = new Set<Connection>()

export function voiceToken(player: Player, channel: string): string {
  const token = randomUUID()
  tickets.set(player, { token, player, channel })
  return token
}

const isThere = ({ player, channel }: Ticket): boolean =>
  player.signedIn && rooms.admits(player, channel)

function check(connection: Connection): void {
  const now = Date.now()
  connection.absentSince = isThere(connection) ? undefined : (connection.absentSince ?? now)
  if (connection.absentSince && now - connection.absentSince > absenceLimit)
    return connection.socket.close(notInRoom)
  if (connection.pingedAt) return
  connection.pingedAt = now
  connection.socket.ping()
}

const canListen = ({ absentSince, pingedAt }: Connection): boolean =>
  !absentSince && !(pingedAt && Date.now() - pingedAt > pongTimeout)

function broadcast(speaker: Connection, sound: Buffer): void {
  if (sound.length !== frameSize || !isThere(speaker)) return
  const frame = Buffer.allocUnsafe(4 + frameSize)
  frame.writeUInt32BE(speaker.player.record.userBase.tolvaneId)
  sound.copy(frame, 4)
  for (const connection of connections) {
    const isOther = connection.player !== speaker.player && connection.channel === speaker.channel
    if (isOther && canListen(connection)) connection.socket.send(frame)
  }
}

/** Lets a player speak and listen to all others in the room, as long as the player is there. */
export function connectVoice(socket: WebSocket, token: string): void {
  const ticket = [...tickets.values()].find((one) => one.token === token)
  if (!ticket || !isThere(ticket)) return socket.close(notInRoom)
  const connection: Connection = { ...ticket, socket }
  connections.add(connection)
  const checks = setInterval(check, checkInterval, connection)
  // The app needs messages to notice a lost connection: browsers don't report pings to scripts.
  const heartbeats = setInterval(() => socket.send(Buffer.alloc(0)), heartbeatInterval)
  socket.on('pong', () => (connection.pingedAt = undefined))
  socket.on('message', (sound: Buffer) => broadcast(connection, sound))
  socket.on('close', () => {
    clearInterval(checks)
    clearInterval(heartbeats)
    connections.delete(connection)
  })
}
