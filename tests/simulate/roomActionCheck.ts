import type { Reply } from './server'

/** Matches the `actionType` of a request to join, watch or leave a room. */
const roomActionPattern = /^(?:join|spectate|leave|ostraveljoin)/
const exitPattern = /^(?:leave|spectateout)$/

interface SentRoomAction {
  readonly id: string
  readonly action: string
  /** Number of the room; undefined if the room no longer exists. */
  readonly room?: number
}

/**
 * Checks that a repeated request to join, switch or leave a room doesn't undo a newer action of the
 * player. The app repeats such a request if it gets no reply.
 */
export class RoomActionCheck {
  private readonly sent: SentRoomAction[] = []

  constructor(
    private readonly roomOf: (gId: number) => number | undefined,
    /** Returns the player's room and whether the player is seated, according to the servers. */
    private readonly placeOfPlayer: () => string,
    private readonly report: (rule: string, detail: string) => void,
  ) {}

  /** Call for each request and its repetitions. Returns undefined unless it is a room action. */
  send({ searchParams }: URL) {
    const action = searchParams.get('actionType') ?? ''
    const id = searchParams.get('requestId')
    if (!id || !roomActionPattern.test(action)) return
    const known = this.sent.findIndex((other) => other.id === id)
    const isFirst = known < 0
    const zId = Number(searchParams.get('zId')) || undefined
    const sentAction = { id, action, room: zId ?? this.roomOf(Number(searchParams.get('gId'))) }
    const newer = isFirst ? [] : this.sent.slice(known + 1)
    if (isFirst) this.sent.push(sentAction)
    // A repeated request to leave is wrong only if the player has entered that room again.
    const isUnwanted = exitPattern.test(action)
      ? newer.some((other) => !exitPattern.test(other.action) && other.room === sentAction.room)
      : newer.length > 0
    return { action, isFirst, isUnwanted }
  }

  /** Lets the servers handle a request. Reports a repeated room action that undoes a newer one. */
  async carryOut(
    action: ReturnType<RoomActionCheck['send']>,
    serve: () => Promise<Reply | undefined>,
  ) {
    const before = this.placeOfPlayer()
    const reply = await serve()
    const after = this.placeOfPlayer()
    if (action?.isUnwanted && after !== before)
      this.report(
        'a repeated room action undoes a newer one',
        `${action.action}: ${before} → ${after}`,
      )
    return reply
  }
}
