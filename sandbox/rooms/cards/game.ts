/*
 * Runs a card game as a chain of timed phases. `step` moves the game's clock forward and runs each
 * event that is due: the end of a phase, or a move for a robot or an offline player. Moves of
 * people enter through `play`, and both ways lead to the same checks and phase changes. A
 * challenge fixes its outcome at once in `challenge`; later phases announce it and then carry it
 * out. Deadlines count from `now`, which only `step` advances, so the caller has to step to the
 * current time before it passes on a move.
 */
import { CardGamePhase as Phase, MessageType, type TakenSeat } from '../../../src/records'
import { Refusal } from '../../world'
import { oneOf } from '../chance'
import { seatsAfter } from '../circle'
import type { GameHost, RoomGame, Viewer } from '../kind'
import { flag } from '../zroom'
import { deal, faces, isLuckyCard, maxCardsPerPlay, without } from './deck'
import { hitChance, luckAfter } from './luck'
import { type CardMove, decide, timeoutMove, type TableView } from './robots'

const second = 1000
/** Length of each phase, in seconds. A player's turn ends earlier if the player moves. */
const lengths: Readonly<Record<number, number>> = {
  [Phase.start]: 6,
  [Phase.luckyCard]: 5,
  [Phase.deal]: 6,
  [Phase.play]: 14,
  [Phase.challenge]: 6,
  [Phase.challengeResult]: 4,
  [Phase.trigger]: 9,
  [Phase.shot]: 5,
  [Phase.over]: Infinity,
}
const experience = [12, 8, 4, 2]

interface Hand {
  cards: readonly string[]
  /** Number of times that the player has pulled the trigger. */
  pulls: number
  /**
   * Added to the chance of a hit, so a value above zero is worse for the player. A new round
   * doesn't reset it.
   */
  luck: number
}

interface Play {
  readonly seat: number
  readonly cards: readonly string[]
}

interface Challenge {
  readonly challenger: number
  readonly accused: number
  readonly isBluff: boolean
  readonly loser: number
  /**
   * Drawn when the challenge is made and applied in the shot phase, so gifts received in between
   * come too late.
   */
  readonly isHit: boolean
}

/** A bluffing game with cards. The loser of each challenge pulls the trigger of a revolver. */
export class CardGame implements RoomGame {
  phase: number = Phase.start
  private endsAt = 0
  private round = 0
  private lucky = ''
  private turn = -1
  private lastPlay?: Play
  private challenge?: Challenge
  private readonly hands: ReadonlyMap<number, Hand>
  /** Seats of the players who were shot, in this order. */
  private readonly out: number[] = []
  /** Time at which the server makes the move for a robot or an offline player whose turn it is. */
  private reactsAt = 0

  constructor(
    private readonly host: GameHost,
    private now: number,
  ) {
    this.hands = new Map(host.seats.map((seat) => [seat, { cards: [], pulls: 0, luck: 0 }]))
    this.enter(Phase.start)
  }

  get isOver() {
    return this.phase === Phase.over
  }

  step(now: number) {
    // Ask for the next event again after each run, because the run changes the phase or the turn.
    // A first step to 12 seconds after the start ends the start phase at 6 and the lucky card
    // phase at 11, then stops before the deal's end at 17. After the game, the next event lies at
    // Infinity, which ends the loop.
    for (let next = this.nextEvent(); next.at <= now; next = this.nextEvent()) {
      // An event can lie in the past: if a player goes offline after `reactsAt`, the move is due
      // at once. The maximum keeps the clock from running backwards.
      this.now = Math.max(this.now, next.at)
      next.run()
    }
    this.now = Math.max(this.now, now)
  }

  play(seat: number, move: CardMove) {
    if (this.phase !== Phase.play || seat !== this.turn) throw new Refusal(500, '还没轮到你')
    if (move.do === 'question') this.question(seat)
    else this.produce(seat, move.cards)
  }

  /**
   * In the play phase, this makes the timeout move for the current player, so the turn may just
   * pass to the next seat.
   */
  skipPhase() {
    if (!this.isOver) this.endPhase()
  }

  takeGift(seat: number, gift: string, count: number) {
    const hand = this.hands.get(seat)
    if (hand) hand.luck = luckAfter(hand.luck, gift, count)
  }

  /**
   * `overTime` is in whole seconds. It is left out once the game is over, when `endsAt` is
   * Infinity, for which JSON has no number.
   */
  stateFor(viewer: Viewer) {
    return {
      game: {
        round: this.round,
        curRoundLuckCard: this.lucky,
        statusData: {
          videoSeqId: this.turn,
          lastProduceCount: this.lastPlay?.cards.length ?? 0,
        },
        ...(!this.isOver && { overTime: Math.floor(this.endsAt / second) }),
      },
      ofSeat: (seat: number) => {
        const hand = this.hands.get(seat)
        if (!hand) return {}
        const isOpen = viewer.seat === seat || viewer.knowsRoles
        return {
          // For other viewers, each card is an empty text: they only see the number of cards.
          userCards: isOpen ? hand.cards : hand.cards.map(() => ''),
          failCount: hand.pulls,
          isDie: flag(this.out.includes(seat)),
        }
      },
    }
  }

  resultFor({ seat }: Viewer, players: readonly TakenSeat[]) {
    const ranking = this.ranking()
    // `flatMap` walks the ranking, not the player list, so the users come out best first and
    // `place` selects their experience.
    const user = ranking.flatMap((ranked, place) =>
      players
        .filter(({ userGame }) => userGame!.seqId === ranked)
        .map((player) => ({
          ...player,
          userGame: { ...player.userGame!, addExperience: experience[place] },
        })),
    )
    return {
      gameResult: 1,
      bolSelfRank: flag(seat === ranking[0]),
      addExperience: seat === undefined ? 0 : this.scoreOf(seat).experience,
      allUser: { userNum: user.length, user },
    }
  }

  scoreOf(seat: number) {
    const place = this.ranking().indexOf(seat)
    return { isWin: place === 0, experience: experience[place], contest: experience[place] }
  }

  private get alive() {
    return this.host.seats.filter((seat) => !this.out.includes(seat))
  }

  private get holders() {
    return this.alive.filter((seat) => this.cardsOf(seat).length > 0)
  }

  private cardsOf(seat: number) {
    return this.hands.get(seat)!.cards
  }

  /** Returns all seats by rank: first the surviving player, last the player who was shot first. */
  private ranking() {
    return [...this.alive, ...[...this.out].reverse()]
  }

  private produce(seat: number, cards: readonly string[]) {
    const left = without(this.cardsOf(seat), cards)
    if (!left || !cards.length || cards.length > maxCardsPerPlay)
      throw new Refusal(500, '出牌不正确')
    // This also makes sure that the turn passes to another seat below, because someone else still
    // has cards.
    if (this.holders.length === 1) throw new Refusal(500, '其他玩家已无手牌，只能质疑')
    this.hands.get(seat)!.cards = left
    this.lastPlay = { seat, cards }
    // A player who has just played the last card is no longer among the holders. With holders 0, 2
    // and 3, seat 2 is followed by 3, and seat 3 by 0.
    this.turnTo(seatsAfter(this.holders, seat)[0])
  }

  private question(challenger: number) {
    if (!this.lastPlay) throw new Refusal(500, '还没有人出牌，无法质疑')
    const { seat: accused, cards } = this.lastPlay
    const isBluff = cards.some((card) => !isLuckyCard(card, this.lucky))
    const loser = isBluff ? accused : challenger
    const { pulls, luck } = this.hands.get(loser)!
    // Without luck, 0, 1, 2 and 3 earlier pulls give chances of 1/4, 1/3, 1/2 and 1.
    const isHit = this.host.random() < hitChance(pulls, luck)
    this.challenge = { challenger, accused, isBluff, loser, isHit }
    this.enter(Phase.challenge)
    this.tell(MessageType.challenge, { lanchSeqId: challenger, acceptSeqId: accused })
    this.tell(MessageType.challengeReveal, { produce: cards })
  }

  private turnTo(seat: number) {
    this.turn = seat
    this.enter(Phase.play)
    // Three to six seconds from now, well before the 14-second limit. It is set for real players
    // too, because `nextEvent` asks `isAuto` anew and they may go offline during the turn.
    this.reactsAt = this.now + (3 + 3 * this.host.random()) * second
  }

  private enter(phase: number) {
    this.phase = phase
    this.endsAt = this.now + lengths[phase] * second
  }

  private endPhase() {
    switch (this.phase) {
      case Phase.start:
        return this.beginRound()
      case Phase.luckyCard:
        for (const [seat, cards] of deal(this.alive, this.host.random)) {
          this.hands.get(seat)!.cards = cards
        }
        return this.enter(Phase.deal)
      case Phase.deal:
        return this.turnTo(oneOf(this.alive, this.host.random))
      case Phase.play:
        // Goes through `play`, so a timeout obeys the same rules as a player's move, and that move
        // changes the turn or the phase.
        return this.play(this.turn, timeoutMove(this.viewOf(this.turn)))
      case Phase.challenge:
        this.enter(Phase.challengeResult)
        return this.tellResult()
      case Phase.challengeResult:
        this.enter(Phase.trigger)
        // Repeat the result: clients animate a phase only when a message arrives in that phase.
        return this.tellResult()
      case Phase.trigger:
        this.enter(Phase.shot)
        return this.shoot(this.challenge!)
      case Phase.shot:
        if (this.alive.length > 1) this.beginRound()
        else this.enter(Phase.over)
    }
  }

  private beginRound() {
    this.round += 1
    this.lucky = oneOf(faces, this.host.random)
    this.turn = -1
    this.lastPlay = undefined
    // Empty all hands now, so that old cards don't show during the lucky card phase. `pulls`
    // stays, since the danger grows over the whole game.
    for (const hand of this.hands.values()) hand.cards = []
    this.enter(Phase.luckyCard)
    this.tell(MessageType.cardRoundStart, { round: this.round, luckCard: this.lucky })
  }

  private shoot({ loser, isHit }: Challenge) {
    this.hands.get(loser)!.pulls += 1
    if (!isHit) return
    this.out.push(loser)
    this.hands.get(loser)!.cards = []
  }

  private tellResult() {
    const { challenger, accused, isBluff, loser, isHit } = this.challenge!
    this.tell(MessageType.challengeRecord, {
      lanchSeqId: challenger,
      acceptSeqId: accused,
      questionResult: isBluff ? 1 : 2,
      failSeqId: loser,
      isDie: flag(isHit),
    })
  }

  private tell(kind: number, details: object) {
    this.host.post(kind, '', { details })
  }

  private nextEvent(): { at: number; run: () => void } {
    const reacts =
      this.phase === Phase.play && this.reactsAt < this.endsAt && this.host.isAuto(this.turn)
    if (!reacts) return { at: this.endsAt, run: () => this.endPhase() }
    const run = () => this.play(this.turn, decide(this.viewOf(this.turn), this.host.random))
    return { at: this.reactsAt, run }
  }

  private viewOf(seat: number): TableView {
    const { lastPlay } = this
    return {
      hand: this.cardsOf(seat),
      lucky: this.lucky,
      claimed: lastPlay?.cards.length ?? 0,
      hasAccusedCards: !!lastPlay && this.cardsOf(lastPlay.seat).length > 0,
      mustChallenge: this.holders.length === 1,
    }
  }
}
