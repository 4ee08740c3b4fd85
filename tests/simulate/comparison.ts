import type { RoomStatus } from '../../src/records'
import type { Person } from './person'
import { isInRoom } from './player'
import { recovery, type Rules } from './rules'
import { closePanels, difference, seatsOn, textsOn } from './screen'

/** Seconds that a phase must still last: its panels go by themselves before its end. */
const rest = 8
/** The servers must have told the same for so long before two clients are compared. */
const settling = 5

/** A phone must show what one does that joins now. */
export class Comparison {
  private isDone = true
  private next = 0
  private suspects: string[] = []

  constructor(
    private readonly person: Person,
    private readonly rules: Rules,
    private readonly find: (rule: string, detail: string) => void,
    private readonly pass: (ms: number) => Promise<void>,
  ) {}

  /** Asks for one as soon as the phone has caught up. */
  plan(second: number) {
    this.isDone = false
    this.next = second + recovery
    this.suspects = []
  }

  isDue(second: number) {
    const { rules } = this
    const { game } = this.person.truth()
    const left = game.overTime - game.serverTime
    const isSettled = rules.stableFor >= settling && !rules.isBehind && !(left > 0 && left < rest)
    return !this.isDone && second >= this.next && isSettled && !rules.isReading
  }

  async make(second: number) {
    const { person, rules, suspects } = this
    const pass = async (ms: number) => {
      await this.pass(ms)
      rules.look(person.phone)
    }
    const isClear = await closePanels(person.phone, pass, () => rules.isReading)
    // Closing took some time, and the game may have gone on.
    const now = person.truth()
    const isStill = isClear && rules.isStill(now)
    if (isStill && isInRoom(person.phone)) this.checkSeats(now)
    const afresh = isStill ? await person.joinAfresh() : undefined
    const different = afresh ? difference(textsOn(person.phone), afresh) : []
    // What the next poll mends is no fault: it must differ twice.
    const lasting = different.filter((text) => suspects.includes(text))
    this.isDone = !!afresh && (!different.length || suspects.length > 0)
    this.suspects = different
    this.next = second + 3
    const places = new Set(lasting.map((text) => /[\w-]{2,}/.exec(text)?.[0]))
    if (places.size)
      this.find(`differs from a fresh client in ${[...places].slice(0, 3)}`, lasting.join('\n'))
  }

  /** Whom the referee has on a seat, the phone must have there. */
  private checkSeats({ userList }: RoomStatus) {
    const seated = userList.user.flatMap((seat) =>
      seat.isEmpty ? [] : `${seat.userGame!.seqId + 1}号 ${seat.userBase.nickName}`,
    )
    // Who speaks may stand apart once more.
    const shown = seatsOn(this.person.phone)
    const wrong = difference([...new Set(shown)], seated)
    if (wrong.length) this.find('the seats are wrong', wrong.join('\n'))
  }
}
