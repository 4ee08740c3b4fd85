import { between, type Chance, pick } from './chance'
import type { State } from './line'
import type { Person } from './person'

export interface Trouble {
  readonly kind: State | 'locked' | 'reload'
  /** seconds */
  readonly lasts: number
}

/** Short outages of a good line find the most. */
const kinds: readonly (readonly [kind: Trouble['kind'], from: number, to: number])[] = [
  ['losesCalls', 1, 6],
  ['losesCalls', 1, 12],
  ['losesAnswers', 1, 6],
  ['losesAnswers', 1, 4],
  ['losesSteps', 10, 40],
  ['dead', 2, 15],
  ['dead', 3, 150],
  ['slow', 5, 20],
  ['locked', 3, 30],
  ['locked', 20, 150],
  ['reload', 0, 0],
]

/** Seconds until the next trouble, and what it is. */
const nextTrouble = (chance: Chance) => {
  const [kind, from, to] = pick(chance, kinds)
  const trouble: Trouble = { kind, lasts: Math.round(between(chance, from, to)) }
  return { trouble, after: Math.round(between(chance, 15, 60)) }
}

/** What happens to one person's phone and line, one thing after the other. */
export class Troubles {
  /** The second in which the last one ended. */
  calmSince = 0
  private plan: ReturnType<typeof nextTrouble>
  private startsAt: number
  private endsAt = Infinity

  constructor(
    private readonly person: Person,
    private readonly chance: Chance,
    private readonly note: (what: string) => void,
  ) {
    this.plan = nextTrouble(chance)
    this.startsAt = this.plan.after
  }

  get areOver() {
    return this.endsAt === Infinity
  }

  /** Seconds of good line since the last one; 0 during one. */
  calmFor(second: number) {
    return this.areOver ? second - this.calmSince : 0
  }

  /** Tells what begins and what ends in this second. A reload waits until nobody reads a result. */
  async step(second: number, isReading: boolean) {
    const { trouble } = this.plan
    // A result that somebody was reading doesn't come again.
    if (second === this.startsAt && trouble.kind === 'reload' && isReading) this.startsAt += 1
    const begins = second === this.startsAt && trouble.kind
    if (begins) {
      this.note(`--- ${trouble.kind} for ${trouble.lasts} s`)
      this.endsAt = second + trouble.lasts
      await this.person.suffer(trouble)
    }
    const ends = second === this.endsAt
    if (ends) {
      this.note(`--- end of ${trouble.kind}`)
      await this.person.recover(trouble)
      this.plan = nextTrouble(this.chance)
      this.startsAt = second + this.plan.after
      this.endsAt = Infinity
      this.calmSince = second
    }
    return { begins, ends }
  }
}
