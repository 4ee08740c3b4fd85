import { randomUUID } from 'node:crypto'
import type { WebSocket } from 'ws'
import { type Player, rooms } from './world'

interface Ticket {
  readonly token: string
  readonly player: Player
  readonly channel: string
}

interface Line extends Ticket {
  readonly socket: WebSocket
  /** When the ping left that has no answer yet. */
  pingedAt?: number
  /** Since when the player is missing from the room. */
  goneAt?: number
}

/** 20 ms of 16-bit mono at 16 kHz. */
const frameSize = 640
const notInRoom = 4403
/** Milliseconds, like those below. */
const checkEvery = 250
const beatEvery = 2000
/** A ping waits behind the sound that the listener's network still holds. */
const slowAfter = 500
/** Spectators come to a room's next game after the last one has ended, on a slow line some seconds. */
const closedAfter = 10_000

/** Each player has one, for the room that he asked for last. */
const tickets = new Map<Player, Ticket>()
const lines = new Set<Line>()

export function voiceToken(player: Player, channel: string): string {
  const token = randomUUID()
  tickets.set(player, { token, player, channel })
  return token
}

const isThere = ({ player, channel }: Ticket): boolean =>
  player.signedIn && rooms.admits(player, channel)

function check(line: Line): void {
  const now = Date.now()
  line.goneAt = isThere(line) ? undefined : (line.goneAt ?? now)
  if (line.goneAt && now - line.goneAt > closedAfter) return line.socket.close(notInRoom)
  if (line.pingedAt) return
  line.pingedAt = now
  line.socket.ping()
}

const canListen = ({ goneAt, pingedAt }: Line): boolean =>
  !goneAt && !(pingedAt && Date.now() - pingedAt > slowAfter)

function carry(speaker: Line, sound: Buffer): void {
  if (sound.length !== frameSize || !isThere(speaker)) return
  const frame = Buffer.allocUnsafe(4 + frameSize)
  frame.writeUInt32BE(speaker.player.record.userBase.tolvaneId)
  sound.copy(frame, 4)
  for (const line of lines) {
    const isOther = line.player !== speaker.player && line.channel === speaker.channel
    if (isOther && canListen(line)) line.socket.send(frame)
  }
}

/** Brings what a player says to everybody else in his room, as long as he is there. */
export function connectVoice(socket: WebSocket, token: string): void {
  const ticket = [...tickets.values()].find((one) => one.token === token)
  if (!ticket || !isThere(ticket)) return socket.close(notInRoom)
  const line: Line = { ...ticket, socket }
  lines.add(line)
  const checks = setInterval(check, checkEvery, line)
  // A browser's program hears of no ping.
  const beats = setInterval(() => socket.send(Buffer.alloc(0)), beatEvery)
  socket.on('pong', () => (line.pingedAt = undefined))
  socket.on('message', (sound: Buffer) => carry(line, sound))
  socket.on('close', () => {
    clearInterval(checks)
    clearInterval(beats)
    lines.delete(line)
  })
}
