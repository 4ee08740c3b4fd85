/*
 * Runs a game in which the storyteller, a person or a robot, drives the phases. A person's moves
 * come in through play(), while the robot calls lead() directly, so both meet the same checks
 * there. The game goes from the board to the deal and then alternates between nights and days,
 * with votes inside the days. enter() and hear() pass phase changes and messages on to the robot
 * players and the robot storyteller.
 */
import { hostSeat, StorytellerPhase as Phase } from '../../../src/records'
import { Refusal } from '../../world'
import type { GameHost, Viewer } from '../kind'
import type { Place } from '../lobby'
import { isBoard, isForDrunk, randomBoard } from './cast'
import { RobotPlayers } from './playerBot'
import { Role, seatName } from './roles'
import { RobotStoryteller } from './storytellerBot'
import { StoryGame } from './storyGame'
import type { Address } from './talks'

export type StorytellerMove =
  | { readonly do: 'board'; readonly board: readonly number[]; readonly drunkShown: number }
  | { readonly do: 'switch' }
  | { readonly do: 'launch'; readonly seat: number }
  | { readonly do: 'die' | 'stopVote'; readonly seat: number; readonly isOn: boolean }
  | { readonly do: 'over'; readonly result: number }
  | { readonly do: 'vote'; readonly agrees: boolean; readonly seat?: number }

const seconds = { board: 300, deal: 12, vote: 18 }

/** A game whose storyteller ends days and nights, starts votes, and decides who dies and wins. */
export class StorytellerGame extends StoryGame {
  /** Whether a real player has acted since the last push. */
  hasNews = false
  private readonly players = new RobotPlayers(this)
  private readonly storyteller = new RobotStoryteller(this)

  /**
   * The first phase starts here and not in the base constructor, because enter() uses players and
   * storyteller, which are set only once super() has returned.
   */
  constructor(host: GameHost, now: number, place: Place) {
    super(host, now, place)
    this.enter(Phase.roleBoard, seconds.board)
  }

  override step(now: number) {
    super.step(now)
    // Comes after the due tasks, so that the robot takes over in the phase they have led to.
    this.storyteller.watch()
  }

  play(seat: number, move: StorytellerMove) {
    if (move.do === 'vote') this.voteOn(seat, move)
    else if (seat === hostSeat) this.lead(move)
    else throw new Refusal(500, '只有说书人可以操作')
    // A refused move throws before this line and so isn't news.
    this.hasNews ||= !this.isBot(seat)
  }

  /** Carries out an action of the storyteller, who may be a robot. */
  lead(move: Exclude<StorytellerMove, { readonly do: 'vote' }>) {
    const { town, phase } = this
    if (move.do === 'board') return this.dealBoard(move.board, move.drunkShown)
    if (phase < Phase.roleDeal || this.isOver) throw new Refusal(500, '当前无法操作')
    switch (move.do) {
      case 'switch':
        return this.switchTime()
      case 'launch':
        return this.launch(move.seat)
      case 'over':
        if (![1, 2, 3].includes(move.result)) throw new Refusal(500, '游戏结束失败')
        return this.finish(move.result)
      case 'die': {
        const person = this.person(move.seat)
        // A repeated order changes nothing, so the round of the first death is kept.
        if (person.isDead === move.isOn) return
        person.isDead = move.isOn
        person.deathRound = move.isOn ? town.round : 0
        // Log entries go to everybody, so deaths at night are left to the announcement at dawn.
        if (this.isNight) return
        return this.log(`${seatName(move.seat)}玩家${move.isOn ? '死亡' : '复活'}`)
      }
      case 'stopVote':
        this.person(move.seat).canVote = !move.isOn
    }
  }

  endPhase() {
    if (this.phase === Phase.roleBoard) {
      const board = randomBoard(this.town.seats.length, this.host.random)
      this.town.deal(board)
      this.enter(Phase.roleDeal, seconds.deal)
    } else if (this.phase === Phase.vote) {
      this.postVote()
      this.enter(Phase.discussion)
    } else this.switchTime()
  }

  hear(from: number, to: Address | undefined, text: string) {
    this.players.hear(from, to, text)
    this.storyteller.hear(from, to, text)
  }

  protected partnersOf(seat: number) {
    return seat === hostSeat ? this.town.seats : [hostSeat]
  }

  protected override seenBy(viewer: Viewer, seat: number) {
    // The storyteller sees here what the player believes; knowsTruth() adds the real role.
    return viewer.seat === hostSeat ? this.town.person(seat).shown : super.seenBy(viewer, seat)
  }

  protected override knowsTruth(viewer: Viewer) {
    return viewer.seat === hostSeat || super.knowsTruth(viewer)
  }

  protected override enter(phase: number, time?: number) {
    super.enter(phase, time)
    this.players.enter()
    this.storyteller.enter()
  }

  private person(seat: number) {
    const person = this.town.people.get(seat)
    if (!person) throw new Refusal(500, '该座位没有玩家')
    return person
  }

  private dealBoard(board: readonly number[], drunkShown: number) {
    if (this.phase !== Phase.roleBoard) throw new Refusal(500, '现在不能配置角色')
    const hasDrunk = board.includes(Role.drunk)
    if (!isBoard(board, this.town.seats.length) || (hasDrunk && !isForDrunk(board, drunkShown))) {
      throw new Refusal(500, '角色配置不正确')
    }
    this.town.deal(board, hasDrunk ? drunkShown : undefined)
    this.enter(Phase.roleDeal, seconds.deal)
  }

  private switchTime() {
    if (this.phase === Phase.vote) throw new Refusal(500, '投票还未结束')
    // Odd rounds are nights, even ones days: the deal ends in round 0, so the first call gives 1,
    // night (1 + 1) / 2 = 1, and the next gives 2, day 1.
    this.town.round += 1
    if (this.isNight) {
      this.town.nightfall()
      this.log(`第${(this.round + 1) / 2}夜`)
    } else {
      // Read while it is still night for the town; the announcement below needs the list as it was
      // before dawn().
      const { dead } = this.town
      this.town.dawn()
      const names = dead.map((seat) => `${seatName(seat)}玩家`).join('、')
      this.log(`第${this.round / 2}天，昨晚${names ? `${names}死亡` : '是平安夜'}`)
    }
    this.enter(this.isNight ? Phase.night : Phase.discussion)
  }

  private launch(seat: number) {
    if (this.phase !== Phase.discussion) throw new Refusal(500, '现在不能发起投票')
    if (this.person(seat).isDead) throw new Refusal(500, '该玩家已死亡')
    // The ballot must be open before enter() tells the robots about the vote, as votes go to the
    // last ballot.
    this.ballot.open(this.round, seat)
    this.enter(Phase.vote, seconds.vote)
  }

  private voteOn(seat: number, { agrees, seat: nominee }: { agrees: boolean; seat?: number }) {
    // A vote sent late for an earlier nominee would otherwise count for the current one. Without a
    // nominee in the move, the current one is meant.
    if (nominee !== undefined && nominee !== this.ballot.last?.beVoteSeqId) {
      throw new Refusal(500, '该投票已结束')
    }
    this.vote(seat, agrees)
  }
}
