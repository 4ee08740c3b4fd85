import { type Chance, pick, randomBetween } from './chance'
import type { NetworkState } from './network'
import type { Person } from './person'

export interface Trouble {
  readonly kind: NetworkState | 'locked' | 'reload'
  readonly seconds: number
}

/** Troubles with their shortest and longest duration in seconds. Short ones find most faults. */
const troubleKinds: readonly (readonly [kind: Trouble['kind'], from: number, to: number])[] = [
  ['losesRequests', 1, 6],
  ['losesRequests', 1, 12],
  ['losesReplies', 1, 6],
  ['losesReplies', 1, 4],
  ['losesRoomActions', 10, 40],
  ['offline', 2, 15],
  ['offline', 3, 150],
  ['slow', 5, 20],
  ['locked', 3, 30],
  ['locked', 20, 150],
  ['reload', 0, 0],
]

/** Chooses the next trouble, and the pause before it in seconds. */
const nextTrouble = (chance: Chance) => {
  const [kind, from, to] = pick(chance, troubleKinds)
  const trouble: Trouble = { kind, seconds: Math.round(randomBetween(chance, from, to)) }
  return { trouble, pause: Math.round(randomBetween(chance, 15, 60)) }
}

/** Causes trouble for a player's phone and its connection, again and again. */
export class TroubleSimulator {
  /** Second in which the last trouble ended. */
  lastEnd = 0
  private plan: ReturnType<typeof nextTrouble>
  private startsAt: number
  private endsAt = Infinity

  constructor(
    private readonly person: Person,
    private readonly chance: Chance,
    private readonly note: (what: string) => void,
  ) {
    this.plan = nextTrouble(chance)
    this.startsAt = this.plan.pause
  }

  get isNoneActive() {
    return this.endsAt === Infinity
  }

  /** Returns the seconds since the last trouble ended; 0 while there is one. */
  secondsSinceLast(second: number) {
    return this.isNoneActive ? second - this.lastEnd : 0
  }

  /** Call every second. Returns which trouble begins, and whether one ends. */
  async step(second: number, isReading: boolean) {
    const { trouble } = this.plan
    // A reload closes the game's result for good: wait until the player has read it.
    if (second === this.startsAt && trouble.kind === 'reload' && isReading) this.startsAt += 1
    const begins = second === this.startsAt && trouble.kind
    if (begins) {
      this.note(`--- ${trouble.kind} for ${trouble.seconds} s`)
      this.endsAt = second + trouble.seconds
      await this.person.startTrouble(trouble)
    }
    const ends = second === this.endsAt
    if (ends) {
      this.note(`--- end of ${trouble.kind}`)
      await this.person.endTrouble(trouble)
      this.plan = nextTrouble(this.chance)
      this.startsAt = second + this.plan.pause
      this.endsAt = Infinity
      this.lastEnd = second
    }
    return { begins, ends }
  }
}
