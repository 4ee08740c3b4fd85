/*
 * Plays the seats of robots: night actions, speeches, shots, nominations and votes. On each new
 * phase, `enter` plans moves at random moments through the game's timers, and the moves check the
 * state again when their time comes. Information from the night arrives through `learn`, which
 * fills the suspicions that later steer speeches, shots, nominations and votes. Random choices
 * draw on the host's generator, so a seeded game plays out the same way again.
 */
import { AutoStorytellerPhase as Phase } from '../../../src/records'
import { oneOf, shuffled } from '../chance'
import type { AutoGame } from './autoGame'
import { chooseTargets, picksTonight } from './choices'
import { claimOf, disguiseOf, type Finding } from './claims'
import { actionOf, nightActions } from './nightActions'
import { isEvilRole, Role, roleIds, roleName, seatName, seatsIn } from './roles'

/** Time for real players to nominate before a robot does, in seconds. */
const robotNominationDelay = 15
/**
 * Role names as they occur in texts for players; `learn` searches for them there.
 */
const evilNames = roleIds.filter(isEvilRole).map(roleName)

/** Robots in a game without a storyteller. They act and vote only by what a player would know. */
export class AutoPlayers {
  /** Seats that each player suspects because of information that the player got at night. */
  private readonly suspects = new Map<number, Set<number>>()
  /** Latest information that each player got at night, by seat. Good robots mention it. */
  private readonly findings = new Map<number, Finding>()
  /**
   * Seats that each robot diviner has already checked, so that it prefers new ones.
   */
  private readonly tested = new Map<number, Set<number>>()
  /**
   * Round for which `nominationsLeft` was last drawn.
   */
  private day = 0
  private nominationsLeft = 0

  constructor(private readonly game: AutoGame) {}

  /**
   * Call once when a phase begins. Planning an action in each phase other than the vote does no
   * harm, since `act` returns if the role has nothing to do.
   */
  enter() {
    const { phase, round, host } = this.game
    if (phase === Phase.vote) this.plan(1, 8, (seat) => this.vote(seat))
    else this.plan(1, 5, (seat) => this.act(seat))
    if (phase === Phase.freeTalk) this.plan(8, 20, (seat) => this.shoot(seat))
    if (phase !== Phase.freeTalk && phase !== Phase.lastTalk) return
    // Draws one to three nominations per round: a random value of 0.5 gives 1 + floor(1.5) = 2.
    // The comparison with `day` keeps the number from being renewed when the talk resumes in the
    // same round.
    if (this.day !== round) this.nominationsLeft = 1 + Math.floor(3 * host.random())
    this.day = round
    this.nominateLater()
  }

  /** Call when a player's turn to speak begins. Robots then speak after one second. */
  takeTurn(seat: number) {
    const { game } = this
    game.inPhase(1, () => {
      if (!game.isBot(seat)) return
      const { nomination, phase } = game
      const claim = this.claim(seat)
      // The texts are functions because `nomination` may be missing in other phases; it is read
      // only when the nominator speaks. Phases without an entry use the general speech with a
      // suspect.
      const texts: Readonly<Record<number, () => string>> = {
        [Phase.nominatorSpeaks]: () => `我提名${seatName(nomination!.seat)}，${claim}`,
        [Phase.nomineeSpeaks]: () => `${claim}，别投我`,
      }
      const text = texts[phase]?.() ?? `${claim}，我怀疑${seatName(this.target(seat))}`
      game.speak(seat, text)
    })
  }

  /** Returns what a robot says about its role and information. Evil robots lie. */
  private claim(seat: number) {
    const { town } = this.game
    if (town.isEvil(seat)) return claimOf(disguiseOf(seat, town.board))
    // Uses `shown`, the role that the player believes in, so a robot that is wrong about its role
    // doesn't give that away.
    return claimOf(town.person(seat).shown, this.findings.get(seat))
  }

  /** Stores information that a player got at night, and the players whom it makes suspicious. */
  learn(seat: number, text: string, targets: readonly number[] = []) {
    this.findings.set(seat, { text, targets })
    // The set is kept from night to night, so suspicions add up, while `findings` holds just the
    // latest text.
    const known = this.suspects.get(seat) ?? new Set()
    this.suspects.set(seat, known)
    // The first test compares the whole text, because '没有恶魔' also contains '有恶魔' but clears the
    // targets. Evil players store no suspicions, since they know their team.
    const isAgainst =
      text === '有恶魔' || evilNames.some((name) => text.includes(name)) || text.includes('有2名')
    if (!isAgainst || this.game.town.isEvil(seat)) return
    const { living } = this.game.town
    const at = living.indexOf(seat)
    // The neighbours are the nearest living players in a circle. With [0, 2, 5] alive and seat 0
    // asking, `at(-1)` gives 5 and the next index gives 2.
    const neighbours = [living.at(at - 1)!, living[(at + 1) % living.length]]
    // A text with '有2名' is about the neighbours. Otherwise the chosen targets are suspects, and
    // without targets the seats named in the text.
    const seats = text.includes('有2名') ? neighbours : targets.length ? targets : seatsIn(text)
    for (const suspect of seats) if (suspect !== seat) known.add(suspect)
  }

  private act(seat: number) {
    const { game } = this
    const { town, phase } = game
    const name = actionOf(town.person(seat).shown, phase)
    // The time was planned earlier, so the game is asked again whether it still waits for this
    // seat.
    if (!name || !game.night.isAwaited(seat)) return
    game.act(seat, name, nightActions[name].isChoice ? this.targets(seat) : [])
  }

  private targets(seat: number) {
    const { town, host } = this.game
    if (town.person(seat).shown !== Role.diviner) return chooseTargets(town, seat, host.random)
    const tested = this.tested.get(seat) ?? new Set()
    this.tested.set(seat, tested)
    const others = shuffled(
      town.living.filter((other) => other !== seat),
      host.random,
    )
    // The sort is stable and moves checked seats to the end without undoing the shuffle. With [4,
    // 2, 6], seat 4 checked and two picks, the result is [2, 6].
    const targets = others
      .sort((a, b) => Number(tested.has(a)) - Number(tested.has(b)))
      .slice(0, picksTonight(town, seat))
    for (const target of targets) tested.add(target)
    return targets
  }

  private shoot(seat: number) {
    const { town } = this.game
    const known = this.livingSuspects(seat)
    // Shoots only at a player whom it has reason to suspect, never at random.
    if (town.canShoot(seat) && known.length) this.game.shoot(seat, known[0])
  }

  private nominateLater() {
    const { game } = this
    // The delay starts when nominations open, not when the phase begins, so that real players get
    // their chance first.
    game.inPhase(game.secondsToOpen + robotNominationDelay, () => {
      const { town, host, nominations } = game
      const free = town.living.filter(
        (seat) => game.isBot(seat) && !nominations.some(({ by }) => by === seat),
      )
      // The count goes down only if some robot can still nominate; `free` is tested first.
      if (!free.length || this.nominationsLeft-- <= 0) return
      // Prefers a robot that suspects somebody alive, so that nominations rest on information
      // where there is any.
      const by =
        shuffled(free, host.random).find((seat) => this.livingSuspects(seat).length) ??
        oneOf(free, host.random)
      const open = town.living.filter(
        (seat) => seat !== by && !nominations.some((nomination) => nomination.seat === seat),
      )
      const seat = this.target(by, open)
      if (seat !== undefined) game.play(by, { do: 'nominate', seat })
    })
  }

  private vote(seat: number) {
    const { town, ballot, host, nomination } = this.game
    const nominee = ballot.last!.beVoteSeqId
    const { canVote, isDead } = town.person(seat)
    if (!canVote || ballot.hasVoted(seat)) return
    // The nominator counts as sure, so a robot backs its own nomination even without a suspicion.
    const isSure = nomination?.by === seat || this.livingSuspects(seat).includes(nominee)
    const isSpared = seat === nominee || (town.isEvil(seat) && town.isEvil(nominee))
    // Being spared beats being sure: robots don't vote against themselves, nor evil ones against
    // their team. An unsure robot agrees with a chance of 35%, a dead one with 10%.
    const agrees = !isSpared && (isSure || host.random() < (isDead ? 0.1 : 0.35))
    this.game.play(seat, { do: 'vote', agrees })
  }

  /** Returns the living players who are suspicious to the player on `seat`. */
  private livingSuspects(seat: number) {
    return this.game.town.living.filter((other) => this.suspects.get(seat)?.has(other))
  }

  /**
   * Picks a known suspect among the `open` seats if there is one, otherwise somebody else at
   * random, where evil robots leave out their team. If seat 3 suspects only seat 5 and 5 isn't
   * open, the choice falls back to the other open seats.
   */
  private target(seat: number, open: readonly number[] = this.game.town.living) {
    const { town, host } = this.game
    const known = this.livingSuspects(seat).filter((other) => open.includes(other))
    const others = open.filter(
      (other) => other !== seat && !(town.isEvil(seat) && town.isEvil(other)),
    )
    return oneOf(known.length ? known : others, host.random)
  }

  /**
   * Gives each robot its own moment, so that they don't all act at once. From 1 until 8, a random
   * value of 0.5 means 4.5 seconds.
   */
  private plan(from: number, until: number, act: (seat: number) => void) {
    const { game } = this
    for (const seat of game.town.seats.filter((seat) => game.isBot(seat)))
      game.inPhase(from + (until - from) * game.host.random(), () => act(seat))
  }
}
