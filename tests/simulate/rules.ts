import type { HTMLElement } from 'happy-dom'
import {
  AutoStorytellerPhase as Auto,
  CardGamePhase,
  type RoomStatus,
  sameId,
  StorytellerPhase,
  TeamVotePhase as Phase,
  type TeamVoteStatusData,
  waitingPhase,
} from '../../src/records'
import { familyOf, gatherings } from './families'
import type { Room } from './person'
import type { Phone } from './phone'
import { isInRoom, partsOf } from './player'

export interface Finding {
  readonly rule: string
  readonly detail: string
  /** What happened last. */
  readonly events: readonly string[]
}

export interface Scene {
  readonly phone: Phone
  /** What the servers would tell the player now. */
  readonly now: RoomStatus
  /** Seconds of good line since the last trouble; 0 during one. */
  readonly calm: number
}

/** Seconds after which the app has caught up with what it missed. */
export const recovery = 8
/** Seconds until what the servers know shows on the phone: a poll and its way. */
const delay = 4
/** Seconds before the first speech of a day. */
const announcement = 10
/**
 * Seconds of good line: ten for an answer, and three for the status that tells what became of a lost
 * one.
 */
const longestLock = 14
/** The player gives fewer at once; others' gifts are known by their number. */
export const ownGifts = 1000

/** Seconds after a game in which the host sees to his room. */
const betweenGames = 15
/** Seconds for which a player looks at his result before he does anything else; some take their time. */
export const reading = { brief: 3, long: 20 } as const
/** The servers have at least so many lines for a phone that comes back. */
const kept = 20
/** Seconds of good line until what others write or give shows: it waits its turn. */
const longestWay = 10

type Duties = Readonly<Record<number, readonly [isMine: (now: Own) => boolean, at: string]>>

const teamVoteDuties: Duties = {
  [Phase.captainPicks]: [({ own }) => own.isCaptain === 1, '.sheet'],
  [Phase.teamVote]: [() => true, '.sheet'],
  [Phase.missionCards]: [({ own }) => own.isMember === 1, '.sheet'],
  [Phase.goddessPick]: [({ own }) => own.isGoddess === 1, '.sheet'],
}

/** Who must act, by the phase of his family's games, and where he finds his buttons. */
const duties: Readonly<Record<string, Duties>> = {
  team: teamVoteDuties,
  typed: teamVoteDuties,
  face: { ...teamVoteDuties, [Phase.speeches]: [({ own }) => own.isCaptain === 1, '.face-bar'] },
  lancelot: {
    ...teamVoteDuties,
    [Phase.swordCut]: [({ own }) => own.isSwordHolder === 1, '.sword-sheet'],
  },
  story: { [StorytellerPhase.vote]: [({ own }) => own.canVote === 1, '.vote-player footer'] },
  party: {},
  auto: { [Auto.vote]: [({ own }) => own.canVote === 1, '.vote-player footer'] },
  cards: {
    [CardGamePhase.play]: [
      ({ own, speaker }) => own.seqId === speaker && !own.isDie,
      '.turn-buttons',
    ],
  },
}

/** Nobody else votes on teams. */
const isTeamVote = (family: string) => Phase.teamVote in duties[family]

interface Own {
  readonly own: Readonly<Record<string, unknown>>
  readonly speaker?: number
}

/** Phases in which one speaks after another, with open microphones only for him. */
const speeches: Readonly<Record<string, readonly number[]>> = {
  team: [Phase.speeches, Phase.evilDiscussion],
  lancelot: [Phase.speeches, Phase.evilDiscussion],
  auto: [Auto.speeches, Auto.nominatorSpeaks, Auto.nomineeSpeaks],
}

const tellingOf = (now: RoomStatus) =>
  JSON.stringify({ ...now, game: { ...now.game, serverTime: 0 } })

const isMove =
  /g\/(?:submitaction|tsubmit|produce|question|check|attack|selectrole|seqaction|over\w+)\b.*→ 200/i

/** Those that name no question. */
const isAnswer = /actionType=t[mk]vote|g\/question/i

/** What must hold in every second of every game. */
export class Rules {
  /** Seconds for which the servers have told the same. */
  stableFor = 0
  phases = 0
  turn = ''
  /** The phone shows an old state, or has just caught up. */
  isBehind = false
  private behindUntil = 0
  private told = ''
  private turnFor = 0
  private end = 0
  /** Seconds since the servers last moved the end of the phase. */
  private endFor = 0
  /** Seconds for which the phone has been in a game that is over. */
  private overFor = 0
  /** Seconds for which he has had the page of another kind of room before him, and no result. */
  private astrayFor = 0
  /** For how long the newest result has shown. */
  private resultSeconds = 0
  /** Seconds for which his button has said that he speaks, while his microphone is closed. */
  private unheardFor = 0
  private hasMoved = false
  /** How many phases the game had begun when the phone fell asleep; nothing once it shows the newest. */
  private sleptIn?: number
  /** That of the room's kind. */
  private page?: string
  /** When the phone last heard of the room. */
  private newest = 0
  private hasTouchedMicrophone = false
  private readonly locked = new Map<string, number>()
  /** How often something has appeared on the screen, and what is there now. */
  private readonly shown = new Map<string, number>()
  private visible = new Set<string>()
  /** Seconds for which the player has had the room before him. */
  private thereFor = 0
  /** What must still show, with the game it belongs to and the seconds for which it could have. */
  private readonly awaited = new Map<string, { readonly gId: number; seconds: number }>()

  constructor(
    private readonly find: (rule: string, detail: string) => void,
    private readonly room: Room,
    private readonly readingTime: () => number = () => reading.brief,
  ) {}

  private get family() {
    return familyOf(this.room)
  }

  /** He has the page of another kind of room before him. */
  private isAstray(phone: Phone) {
    return isInRoom(phone) && !this.page?.endsWith(`/game${gatherings[this.family].letter}`)
  }

  hear(event: string) {
    if (isMove.test(event)) this.hasMoved = true
    const isOld = this.sleptIn !== undefined && this.sleptIn !== this.phases
    if (isOld && isAnswer.test(event))
      this.find('a tap answers a question that he has not seen', `${this.turn}: ${event}`)
    if (event.includes('speak-button')) this.hasTouchedMicrophone = true
  }

  /** Somebody writes a line or gives something: it shows to who is there. */
  expect(what: string, gId: number) {
    if (this.thereFor) this.awaited.set(what, { gId, seconds: 0 })
    const [oldest] = this.awaited.keys()
    if (this.awaited.size > kept) this.awaited.delete(oldest)
  }

  /** The app begins anew, or he is elsewhere: all until now is history. */
  forget() {
    this.sleptIn = undefined
    this.newest = 0
    this.thereFor = 0
    this.awaited.clear()
  }

  isStill(now: RoomStatus) {
    return tellingOf(now) === this.told
  }

  /** A game has just ended. */
  get isBetweenGames() {
    const [, phase] = this.turn.split(' ')
    return Number(phase) === waitingPhase && this.phases > 1 && this.turnFor < betweenGames
  }

  get isResultRead() {
    return this.resultSeconds >= this.readingTime()
  }

  /** He has a result before him, and does nothing yet. */
  get isReading() {
    return !this.isResultRead && this.showsResult
  }

  private get showsResult() {
    return [...this.visible].some((what) => what.startsWith('result'))
  }

  check(scene: Scene) {
    const { phone, calm } = scene
    const page = phone.app.pageStack().at(-1)
    // The host has turned the room into another kind.
    if (isInRoom(phone) && page !== this.page) this.forget()
    if (isInRoom(phone)) this.page = page
    const isThere = !phone.machine.isAsleep && isInRoom(phone) && phone.game.phase >= 0
    this.thereFor = isThere ? this.thereFor + 1 : 0
    if (phone.machine.isAsleep) {
      this.sleptIn ??= this.phases
      // What has just come flies past a phone that nobody looks at.
      return this.awaited.clear()
    }
    this.sleptIn = undefined
    const parts = partsOf(phone)
    this.checkLocks(scene, parts)
    this.look(phone, parts)
    if (this.showsResult) this.resultSeconds += 1
    const { serverTime } = scene.now.game
    // A page that has just opened knows nothing yet.
    this.newest = phone.game.newestStatus.serverTime || this.newest || serverTime
    const lag = serverTime - this.newest
    if (lag > delay) this.behindUntil = serverTime + delay
    this.isBehind = serverTime < this.behindUntil
    if (calm < recovery) return
    // Of a room that has been turned, the page of its last kind shows no more.
    if (lag > recovery && !this.isAstray(phone)) this.find('the room stands still', `for ${lag} s`)
    this.checkGame(scene)
    this.checkAwaited(phone)
    if (this.isBehind) return
    this.checkWord(phone, parts)
    this.checkCountdown(scene)
    if (this.turnFor < delay) return
    this.checkDuty(scene)
    this.checkMicrophone(scene)
  }

  /** Comes before `check`; true when a phase or a speech begins. */
  follow(now: RoomStatus) {
    this.stableFor = this.isStill(now) ? this.stableFor + 1 : 0
    this.told = tellingOf(now)
    this.endFor = now.game.overTime === this.end ? this.endFor + 1 : 0
    this.end = now.game.overTime
    const turn = `${now.game.gId} ${now.game.status} ${speakerIn(now)}`
    this.turnFor = turn === this.turn ? this.turnFor + 1 : 0
    if (turn === this.turn) return false
    this.turn = turn
    this.phases += 1
    this.hasMoved = false
    this.hasTouchedMicrophone = false
    return true
  }

  private checkLocks({ phone: { game, app }, calm }: Scene, parts: readonly HTMLElement[]) {
    const names = parts
      .filter(
        (part) =>
          part.getAttribute('aria-busy') === 'true' ||
          part.classList.contains('van-toast--loading'),
      )
      .map((part) => `"${part.textContent.trim()}"`)
    if (game.sentMove?.phase === app.phaseKey()) names.push(`the move ${game.sentMove?.choice}`)
    for (const name of this.locked.keys()) if (!names.includes(name)) this.locked.delete(name)
    for (const name of new Set(names)) {
      // What a dead line doesn't tell, nobody can know.
      const seconds = (this.locked.get(name) ?? 0) + (calm ? 1 : 0)
      this.locked.set(name, seconds)
      if (seconds > longestLock) this.find('a button stays locked', name)
    }
  }

  /** A log line, a gift and a result show once. */
  look(phone: Phone, parts: readonly HTMLElement[] = partsOf(phone)) {
    // What another page covers has not gone.
    if (!isInRoom(phone)) return
    const { game } = phone
    const visible = new Set<string>()
    for (const part of parts.filter(({ classList }) => classList.contains('gift-banner'))) {
      const count = /×(\d+)$/.exec(part.textContent.trim())?.[1]
      if (Number(count) > ownGifts) visible.add(`gift ${count}`)
      else visible.add(presentIn(part.textContent))
    }
    const lines = parts.find(({ classList }) => classList.contains('barrage'))
    for (const { textContent } of lines?.querySelectorAll('span') ?? []) {
      if (visible.has(`line ${textContent}`)) this.find('something shows twice', textContent)
      visible.add(`line ${textContent}`)
    }
    if (parts.some((part) => part.matches('.card:not(.leaving), .game-finish:not(.leaving)')))
      visible.add(`result of ${game.resultGId}`)
    for (const what of visible) {
      if (this.visible.has(what)) continue
      if (what.startsWith('result')) this.resultSeconds = 0
      const times = (this.shown.get(what) ?? 0) + 1
      this.shown.set(what, times)
      // Nobody can tell two of them apart.
      if (times > 1 && !what.startsWith('present')) this.find('something shows twice', what)
    }
    this.visible = visible
    visible.forEach((what) => this.awaited.delete(what))
    const ids = game.processBList.map(({ mId }) => mId)
    if (new Set(ids).size < ids.length) this.find('a log line shows twice', `${ids}`)
  }

  /** The room goes on with its next game, also for who still reads how the last one ended. */
  private checkGame({ phone, now }: Scene) {
    const { game } = phone
    const isOver = !sameId(game.gameId, now.game.gId)
    this.overFor = isOver ? this.overFor + 1 : 0
    if (this.overFor === longestWay)
      this.find('a phone stays in a game that is over', `${game.gameId} in ${this.turn}`)
    // To whoever only watched, the result shows some seconds after it has come.
    this.astrayFor = this.isAstray(phone) && !game.gameOverRes ? this.astrayFor + 1 : 0
    if (this.astrayFor === longestWay)
      this.find('a phone shows the page of another kind of room', `${this.page} in ${this.turn}`)
  }

  private checkAwaited(phone: Phone) {
    if (!isInRoom(phone)) return
    for (const [what, state] of this.awaited) {
      // What was said in the last moment of a game stays there.
      if (state.gId < Number(phone.game.gameId)) this.awaited.delete(what)
      else if (++state.seconds === longestWay)
        this.find(`what others do never shows: a ${what.split(' ')[0]}`, what)
    }
  }

  /** Who reads that he speaks is heard by the others. */
  private checkWord(phone: Phone, parts: readonly HTMLElement[]) {
    const button = parts.find(({ classList }) => classList.contains('speak-button'))
    const saysSo = !!button?.textContent.includes('发言中')
    this.unheardFor = saysSo && !phone.isHeard ? this.unheardFor + 1 : 0
    if (this.unheardFor > delay)
      this.find('"发言中..." stands there, and nobody hears him', this.turn)
  }

  private checkCountdown({ phone: { game }, now }: Scene) {
    const left = now.game.overTime - now.game.serverTime
    const isCards = this.family === 'cards'
    const counts = isCards
      ? now.game.status === CardGamePhase.play
      : isTeamVote(this.family) && game.isStart
    if (!counts || left < 1 || this.endFor < delay) return
    const shown = isCards ? game.voteCountDownTime : game.timerTime
    if (Math.abs(shown - left) > 2)
      this.find('the countdown is wrong', `${shown} s in place of ${left} s in ${this.turn}`)
  }

  private checkDuty({ phone, now }: Scene) {
    const own = { ...now.user.userGame }
    const [isMine, at] = duties[this.family][now.game.status] ?? []
    const left = now.game.overTime - now.game.serverTime
    if (
      this.hasMoved ||
      left < 2 ||
      own.seqId === -1 ||
      !isMine?.({ own, speaker: speakerIn(now) })
    )
      return
    if (!phone.document.querySelector(`${at} button:not([disabled])`))
      this.find(`who must act in ${this.family} has no button`, `${at} in ${this.turn}`)
  }

  private checkMicrophone({ phone, now }: Scene) {
    if (!speeches[this.family]?.includes(now.game.status)) return
    const { currentSpeakerStartTime: from = 0 } = now.game.statusData as { [name: string]: unknown }
    // He is announced first, and a page over the room silences it.
    if (now.game.serverTime < Number(from) + announcement + delay || this.thereFor < delay) return
    const isMine = now.user.userGame?.seqId === speakerIn(now)
    if (isMine && this.hasTouchedMicrophone) return
    if (phone.isHeard !== isMine)
      this.find(`the microphone is ${isMine ? 'closed' : 'open'}`, `in ${this.turn}`)
  }
}

/** A gift by its giver, from its banner or message: who gets it may just have changed his seat. */
export const presentIn = (text: string) =>
  `present of ${text.replace(/\s|送给.*/g, '').replace(/^\[说书人\].*/, '说书人')}`

/** The seat that has the word or the turn. */
const speakerIn = ({ game: { status, statusData } }: RoomStatus) => {
  const data = statusData as TeamVoteStatusData & { readonly currentSpeakerSeqId?: string }
  const seat = data.videoSeqId ?? data.currentSpeakerSeqId
  return status && seat !== undefined && `${seat}` !== '' ? Number(seat) : undefined
}
