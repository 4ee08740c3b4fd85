import { TeamVotePhase as Phase } from '../../../src/records'
import type { GameHost, Viewer } from '../kind'
import type { Place } from '../lobby'
import { Game } from '../teamVote/game'
import { flag } from '../zroom'
import { line } from './lines'
import { rules } from './rules'
import { answerOf, merlinGuess, speechOf } from './speech'
import { say, typeAsRobot } from './talk'

const turn = 30_000
/** Number of speeches that a robot drafts. It writes the one with the fewest repeated clauses. */
const speechCandidates = 4

/** A team-vote game in which players write instead of speaking. Only robots wait for their turn. */
export class TypedGame extends Game {
  /** Players who have ended their part of the current discussion. */
  readonly finished = new Set<number>()
  /** Clauses that robots have written in the current discussion. */
  private readonly written = new Set<string>()
  private turnEndsAt = Infinity

  constructor(
    host: GameHost,
    now: number,
    private readonly place: Place,
  ) {
    super(host, now, rules)
  }

  get isDiscussion() {
    return this.phase === Phase.speeches || this.phase === Phase.evilDiscussion
  }

  override step(now: number) {
    while (this.isDiscussion && this.turnEndsAt <= now) {
      const end = this.turnEndsAt
      super.step(end)
      if (this.turnEndsAt === end) this.passTurn()
    }
    super.step(now)
  }

  mayWrite(seat: number) {
    return this.phase !== Phase.evilDiscussion || this.isEvil(seat)
  }

  beginDiscussion() {
    this.finished.clear()
    this.written.clear()
    this.speaker = -1
    this.passTurn()
  }

  /**
   * Ends a player's part of the discussion. This shortens the discussion by up to 30 seconds, but
   * never to less than 30 seconds.
   */
  endSpeech(seat: number) {
    if (this.finished.has(seat)) return
    this.finished.add(seat)
    this.endsAt = Math.min(this.endsAt, Math.max(this.endsAt - turn, this.now + turn))
    if (seat === this.speaker) this.passTurn()
  }

  /** Plays a seat's turn to speak: robots write a message, offline players just end their turn. */
  speak(seat: number) {
    if (this.isRobot(seat)) say(this.place, seat, this.newSpeechOf(seat))
    this.endSpeech(seat)
  }

  answer(seat: number) {
    if (this.isRobot(seat) && this.mayWrite(seat))
      typeAsRobot(this.place, seat, answerOf(this.viewOf(seat), this.host.random))
  }

  remarkOnFailure() {
    const robots = this.seats.filter((seat) => this.isRobot(seat))
    const seat = robots[Math.floor(this.host.random() * robots.length)]
    if (seat !== undefined) typeAsRobot(this.place, seat, line('failed', this.host.random))
  }

  override stateFor(viewer: Viewer) {
    const { phase, finished } = this
    const view = super.stateFor(viewer)
    return {
      ...view,
      ofSeat: (seat: number) => ({
        ...view.ofSeat(seat),
        overSpeech: flag(phase === Phase.speeches && finished.has(seat)),
        badOverSpeech: flag(phase === Phase.evilDiscussion && finished.has(seat)),
      }),
    }
  }

  private isRobot(seat: number) {
    return !!this.place.table.seats[seat]?.player.isBot
  }

  private newSpeechOf(seat: number) {
    const repeats = (clauses: readonly string[]) =>
      clauses.filter((clause) => this.written.has(clause)).length
    const [clauses] = Array.from({ length: speechCandidates }, () =>
      this.speechOf(seat).split('，'),
    ).sort((a, b) => repeats(a) - repeats(b))
    clauses.forEach((clause) => this.written.add(clause))
    return clauses.join('，')
  }

  private speechOf(seat: number) {
    const view = this.viewOf(seat)
    const { random } = this.host
    if (this.phase === Phase.evilDiscussion) return merlinGuess(view, random)
    // In `goddesses`, each holder is followed by the player whom that holder checked.
    const checked = this.goddesses[this.goddesses.indexOf(seat) + 1]
    const isFound = this.goddesses.includes(seat) && checked !== undefined
    const lastProposal = this.missions.flatMap(({ proposals }) => proposals).at(-1)
    return speechOf(
      view,
      {
        found: isFound ? { seat: checked, isEvil: this.isEvil(checked) } : undefined,
        lastProposal,
      },
      random,
    )
  }

  private passTurn() {
    const done = this.speakers.indexOf(this.speaker) + 1
    const order = [...this.speakers.slice(done), ...this.speakers.slice(0, done)]
    const next = order.find((seat) => !this.finished.has(seat))
    this.turnEndsAt = Infinity
    if (next === undefined) return
    this.speaker = next
    this.turnEndsAt = this.now + turn
    this.willReact(next)
  }
}
