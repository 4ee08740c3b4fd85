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
  /** When the ping left that has no answer yet. */
  pingedAt?: number
  /** Since when the player is missing from the room. */
  absentSince?: number
}

/** 20 ms of 16-bit mono at 16 kHz. */
const frameSize = 640
const notInRoom = 4403
/** Milliseconds, like those below. */
const checkInterval = 250
const heartbeatInterval = 2000
/** A ping waits behind the sound that the listener's network still holds. */
const pingLimit = 500
/** Spectators come to a room's next game after the last one has ended, on a slow connection some seconds. */
const absenceLimit = 10_000

/** Each player has one, for the room that he asked for last. */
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
  !absentSince && !(pingedAt && Date.now() - pingedAt > pingLimit)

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

/** Brings what a player says to everybody else in his room, as long as he is there. */
export function connectVoice(socket: WebSocket, token: string): void {
  const ticket = [...tickets.values()].find((one) => one.token === token)
  if (!ticket || !isThere(ticket)) return socket.close(notInRoom)
  const connection: Connection = { ...ticket, socket }
  connections.add(connection)
  const checks = setInterval(check, checkInterval, connection)
  // A browser's program hears of no ping.
  const heartbeats = setInterval(() => socket.send(Buffer.alloc(0)), heartbeatInterval)
  socket.on('pong', () => (connection.pingedAt = undefined))
  socket.on('message', (sound: Buffer) => broadcast(connection, sound))
  socket.on('close', () => {
    clearInterval(checks)
    clearInterval(heartbeats)
    connections.delete(connection)
  })
}
