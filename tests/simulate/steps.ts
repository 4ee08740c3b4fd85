import type { Answer } from './server'

/** They change where a player is. */
const isStep = /^(?:join|spectate|leave|ostraveljoin)/
const isWayOut = /^(?:leave|spectateout)$/

interface Step {
  readonly id: string
  readonly action: string
  /** the room's number */
  readonly room?: number
}

/**
 * A player's steps into a room, through it and out of it. The app sends one again that got no answer:
 * it must still be what he wants.
 */
export class Steps {
  private readonly taken: Step[] = []

  constructor(
    private readonly roomOf: (gId: number) => number | undefined,
    /** Where the servers have him. */
    private readonly place: () => string,
    private readonly find: (rule: string, detail: string) => void,
  ) {}

  /** What the phone sends now, or sends again; nothing of other calls. */
  send({ searchParams }: URL) {
    const action = searchParams.get('actionType') ?? ''
    const id = searchParams.get('requestId')
    if (!id || !isStep.test(action)) return
    const known = this.taken.findIndex((step) => step.id === id)
    const isFirst = known < 0
    const zId = Number(searchParams.get('zId')) || undefined
    const step = { id, action, room: zId ?? this.roomOf(Number(searchParams.get('gId'))) }
    const newer = isFirst ? [] : this.taken.slice(known + 1)
    if (isFirst) this.taken.push(step)
    // Whoever goes on elsewhere still wants to be out of the room that he left.
    const isUnwanted = isWayOut.test(action)
      ? newer.some((other) => !isWayOut.test(other.action) && other.room === step.room)
      : newer.length > 0
    return { action, isFirst, isUnwanted }
  }

  /** Does on the servers what was sent. */
  async carryOut(step: ReturnType<Steps['send']>, serve: () => Promise<Answer | undefined>) {
    const before = this.place()
    const answer = await serve()
    const after = this.place()
    if (step?.isUnwanted && after !== before)
      this.find('a step sent again undoes a newer one', `${step.action}: ${before} → ${after}`)
    return answer
  }
}
