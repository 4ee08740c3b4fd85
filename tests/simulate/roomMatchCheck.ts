import type { Phone } from './phone'
import { recoveryTime } from './rules'

/** Time for which a phone may show a room that the player isn't in, in seconds. */
const maxWrongRoomSeconds = 20

export interface Presence {
  /** Whether the phone has a room page open. */
  readonly showsRoom: boolean
  /** Whether the player is in the room that the phone shows, according to the servers. */
  readonly isInShownRoom: boolean
  /** Whether the player is in any room, according to the servers. */
  readonly isInAnyRoom: boolean
}

interface Situation {
  /** Seconds since the last trouble of the phone or its connection; 0 while there is one. */
  readonly secondsSinceTrouble: number
  /** Whether the player has just tapped a button that may lead out of the room. */
  readonly mayHaveLeft: boolean
  readonly turn: string
}

/**
 * Checks that phone and servers agree on the room in which the player is, and that the microphone
 * is closed if the player is in no room.
 */
export class RoomMatchCheck {
  private wrongRoomSeconds = 0
  private wronglyHeardSeconds = 0
  private lastPresence?: Presence

  constructor(private readonly report: (rule: string, detail: string) => void) {}

  check(phone: Phone, presence: Presence, { secondsSinceTrouble, mayHaveLeft, turn }: Situation) {
    const { showsRoom, isInShownRoom, isInAnyRoom } = presence
    if (phone.machine.isAsleep) return void (this.lastPresence = presence)
    this.wrongRoomSeconds =
      showsRoom && !isInShownRoom && secondsSinceTrouble ? this.wrongRoomSeconds + 1 : 0
    if (this.wrongRoomSeconds === maxWrongRoomSeconds)
      this.report('the phone shows a room that the player is not in', turn)
    this.wronglyHeardSeconds =
      phone.isSendingVoice && !isInAnyRoom && secondsSinceTrouble ? this.wronglyHeardSeconds + 1 : 0
    if (this.wronglyHeardSeconds === recoveryTime)
      this.report('the microphone is open although the player is in no room', turn)
    const { lastPresence } = this
    if (lastPresence?.showsRoom && lastPresence.isInShownRoom && !showsRoom && !mayHaveLeft)
      this.report('the phone leaves a room that the player is still in', turn)
    this.lastPresence = presence
  }
}
