import type { Phone } from './phone'
import { recovery } from './rules'

/** Seconds of good line until a phone leaves a room in which its player no longer is. */
const farewell = 20

export interface Place {
  /** The phone shows a room. */
  readonly isInside: boolean
  /** The servers have the player in that one. */
  readonly isThere: boolean
  /** They have him in some room. */
  readonly isSomewhere: boolean
}

interface Situation {
  /** Seconds of good line since the last trouble; 0 during one. */
  readonly calm: number
  /** It was his own wish to go. */
  readonly hasLeft: boolean
  readonly turn: string
}

/** Phone and servers must agree on where a player is. */
export class Whereabouts {
  private strangeFor = 0
  private heardFor = 0
  private last?: Place

  constructor(private readonly find: (rule: string, detail: string) => void) {}

  check(phone: Phone, place: Place, { calm, hasLeft, turn }: Situation) {
    const { isInside, isThere, isSomewhere } = place
    if (phone.machine.isAsleep) return void (this.last = place)
    this.strangeFor = isInside && !isThere && calm ? this.strangeFor + 1 : 0
    if (this.strangeFor === farewell) this.find('a phone shows a room without its player', turn)
    this.heardFor = phone.isHeard && !isSomewhere && calm ? this.heardFor + 1 : 0
    if (this.heardFor === recovery) this.find('he is heard in a room that he is not in', turn)
    const { last } = this
    if (last?.isInside && last.isThere && !isInside && !hasLeft)
      this.find('a phone leaves a room that its player is in', turn)
    this.last = place
  }
}
