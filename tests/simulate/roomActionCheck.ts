import type { Reply } from './server'

/** They change where a player is. */
const isRoomAction = /^(?:join|spectate|leave|ostraveljoin)/
const isExit = /^(?:leave|spectateout)$/

interface SentAction {
  readonly id: string
  readonly action: string
  /** the room's number */
  readonly room?: number
}

/**
 * A player's steps into a room, through it and out of it. The app sends one again that got no answer:
 * it must still be what he wants.
 */
export class RoomActionCheck {
  private readonly sent: SentAction[] = []

  constructor(
    private readonly roomOf: (gId: number) => number | undefined,
    /** Where the servers have him. */
    private readonly placeOfPlayer: () => string,
    private readonly report: (rule: string, detail: string) => void,
  ) {}

  /** What the phone sends now, or sends again; nothing of other calls. */
  send({ searchParams }: URL) {
    const action = searchParams.get('actionType') ?? ''
    const id = searchParams.get('requestId')
    if (!id || !isRoomAction.test(action)) return
    const known = this.sent.findIndex((other) => other.id === id)
    const isFirst = known < 0
    const zId = Number(searchParams.get('zId')) || undefined
    const sentAction = { id, action, room: zId ?? this.roomOf(Number(searchParams.get('gId'))) }
    const newer = isFirst ? [] : this.sent.slice(known + 1)
    if (isFirst) this.sent.push(sentAction)
    // Whoever goes on elsewhere still wants to be out of the room that he left.
    const isUnwanted = isExit.test(action)
      ? newer.some((other) => !isExit.test(other.action) && other.room === sentAction.room)
      : newer.length > 0
    return { action, isFirst, isUnwanted }
  }

  /** Does on the servers what was sent. */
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
