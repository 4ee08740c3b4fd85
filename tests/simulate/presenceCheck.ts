import type { Phone } from './phone'
import { recoveryTime } from './rules'

/** Seconds of good line until a phone leaves a room in which its player no longer is. */
const exitTimeout = 20

export interface Presence {
  /** The phone shows a room. */
  readonly showsRoom: boolean
  /** The servers have the player in that one. */
  readonly isInShownRoom: boolean
  /** They have him in some room. */
  readonly isInAnyRoom: boolean
}

interface Situation {
  /** Seconds of good line since the last trouble; 0 during one. */
  readonly secondsSinceTrouble: number
  /** It was his own wish to go. */
  readonly hasLeft: boolean
  readonly turn: string
}

/** Phone and servers must agree on where a player is. */
export class PresenceCheck {
  private wrongRoomSeconds = 0
  private wronglyHeardSeconds = 0
  private lastPresence?: Presence

  constructor(private readonly report: (rule: string, detail: string) => void) {}

  check(phone: Phone, presence: Presence, { secondsSinceTrouble, hasLeft, turn }: Situation) {
    const { showsRoom, isInShownRoom, isInAnyRoom } = presence
    if (phone.machine.isAsleep) return void (this.lastPresence = presence)
    this.wrongRoomSeconds =
      showsRoom && !isInShownRoom && secondsSinceTrouble ? this.wrongRoomSeconds + 1 : 0
    if (this.wrongRoomSeconds === exitTimeout)
      this.report('the phone shows a room that the player is not in', turn)
    this.wronglyHeardSeconds =
      phone.isSendingVoice && !isInAnyRoom && secondsSinceTrouble ? this.wronglyHeardSeconds + 1 : 0
    if (this.wronglyHeardSeconds === recoveryTime)
      this.report('the microphone is open although the player is in no room', turn)
    const { lastPresence } = this
    if (lastPresence?.showsRoom && lastPresence.isInShownRoom && !showsRoom && !hasLeft)
      this.report('the phone leaves a room that the player is still in', turn)
    this.lastPresence = presence
  }
}
