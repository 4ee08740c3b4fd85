import type { RoomStatus } from '../../src/records'
import type { Person } from './person'
import { isInRoom } from './player'
import { recoveryTime, type Rules } from './rules'
import { closePanels, difference, seatsOn, textsOn } from './screen'

/** Time that must be left in a phase for a comparison, in seconds: panels close before its end. */
const minPhaseTimeLeft = 8
/** Time that the servers' status must be unchanged before a comparison, in seconds. */
const minStableSeconds = 5

/** Checks that the phone shows the same as a new phone on which the app has just been opened. */
export class Comparison {
  private isDone = true
  private nextSecond = 0
  private lastDifferences: string[] = []

  constructor(
    private readonly person: Person,
    private readonly rules: Rules,
    private readonly report: (rule: string, detail: string) => void,
    private readonly pass: (ms: number) => Promise<void>,
  ) {}

  /** Plans a comparison: `isDue` returns true as soon as it can take place. */
  plan(second: number) {
    this.isDone = false
    this.nextSecond = second + recoveryTime
    this.lastDifferences = []
  }

  isDue(second: number) {
    const { rules } = this
    const { game } = this.person.serverStatus()
    const left = game.overTime - game.serverTime
    const isSettled =
      rules.stableSeconds >= minStableSeconds &&
      !rules.isBehind &&
      !(left > 0 && left < minPhaseTimeLeft)
    return !this.isDone && second >= this.nextSecond && isSettled && !rules.isReading
  }

  async run(second: number) {
    const { person, rules, lastDifferences } = this
    const pass = async (ms: number) => {
      await this.pass(ms)
      rules.checkRepeats(person.phone)
    }
    const isClosed = await closePanels(person.phone, pass, () => rules.isReading)
    // Closing the panels took time: the game may have continued, or another page may have opened.
    const now = person.serverStatus()
    const isUnchanged = isClosed && isInRoom(person.phone) && rules.isUnchanged(now)
    if (isUnchanged) this.checkSeats(now)
    const textsOnNewPhone = isUnchanged ? await person.textsOnNewPhone() : undefined
    const different = textsOnNewPhone ? difference(textsOn(person.phone), textsOnNewPhone) : []
    // Report only texts that differ in two comparisons: the next poll may correct a difference.
    const confirmed = different.filter((text) => lastDifferences.includes(text))
    this.isDone = !!textsOnNewPhone && (!different.length || lastDifferences.length > 0)
    this.lastDifferences = different
    this.nextSecond = second + 3
    const places = new Set(confirmed.map((text) => /[\w-]{2,}/.exec(text)?.[0]))
    if (places.size)
      this.report(
        `the screen differs from that of a new phone in ${[...places].slice(0, 3)}`,
        confirmed.join('\n'),
      )
  }

  /** Checks that the phone shows the same players on the seats as the servers. */
  private checkSeats({ userList }: RoomStatus) {
    const seated = userList.user.flatMap((seat) =>
      seat.isEmpty ? [] : `${seat.userGame!.seqId + 1}号 ${seat.userBase.nickName}`,
    )
    // The current speaker may be shown a second time, outside the seats.
    const shown = seatsOn(this.person.phone)
    const wrong = difference([...new Set(shown)], seated)
    if (wrong.length) this.report('the wrong players are on the seats', wrong.join('\n'))
  }
}
