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
import type { Room } from './person'
import type { Phone } from './phone'
import { isInRoom, partsOf } from './player'
import { groupRoomTypes, roomTypeOf } from './roomTypes'

export interface Finding {
  readonly rule: string
  readonly detail: string
  /** What happened last. */
  readonly events: readonly string[]
}

export interface Moment {
  readonly phone: Phone
  /** What the servers would tell the player now. */
  readonly now: RoomStatus
  /** Seconds of good line since the last trouble; 0 during one. */
  readonly secondsSinceTrouble: number
}

/** Seconds after which the app has caught up with what it missed. */
export const recoveryTime = 8
/** Seconds until what the servers know shows on the phone: a poll and its way. */
const displayDelay = 4
/** Seconds before the first speech of a day. */
const announcement = 10
/**
 * Seconds of good line: ten for an answer, and three for the status that tells what became of a lost
 * one.
 */
const longestLock = 14
/** The player gives fewer at once; others' gifts are known by their number. */
export const maxOwnGifts = 1000

/** Seconds after a game in which the host sees to his room. */
const pauseAfterGame = 15
/** Seconds for which a player looks at his result before he does anything else; some take their time. */
export const reading = { brief: 3, long: 20 } as const
/** The servers have at least so many lines for a phone that comes back. */
const maxExpected = 20
/** Seconds of good line until what others write or give shows: it waits its turn. */
const displayTimeout = 10

type RequiredButtons = Readonly<
  Record<number, readonly [isMine: (now: PlayerTurn) => boolean, at: string]>
>

const teamVoteButtons: RequiredButtons = {
  [Phase.captainPicks]: [({ own }) => own.isCaptain === 1, '.sheet'],
  [Phase.teamVote]: [() => true, '.sheet'],
  [Phase.missionCards]: [({ own }) => own.isMember === 1, '.sheet'],
  [Phase.goddessPick]: [({ own }) => own.isGoddess === 1, '.sheet'],
}

/** Who must act, by the phase of his family's games, and where he finds his buttons. */
const requiredButtons: Readonly<Record<string, RequiredButtons>> = {
  team: teamVoteButtons,
  typed: teamVoteButtons,
  face: { ...teamVoteButtons, [Phase.speeches]: [({ own }) => own.isCaptain === 1, '.face-bar'] },
  lancelot: {
    ...teamVoteButtons,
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
const isTeamVote = (roomType: string) => Phase.teamVote in requiredButtons[roomType]

interface PlayerTurn {
  readonly own: Readonly<Record<string, unknown>>
  readonly speaker?: number
}

/** Phases in which one speaks after another, with open microphones only for him. */
const speechPhases: Readonly<Record<string, readonly number[]>> = {
  team: [Phase.speeches, Phase.evilDiscussion],
  lancelot: [Phase.speeches, Phase.evilDiscussion],
  auto: [Auto.speeches, Auto.nominatorSpeaks, Auto.nomineeSpeaks],
}

const withoutTime = (now: RoomStatus) =>
  JSON.stringify({ ...now, game: { ...now.game, serverTime: 0 } })

const isMove =
  /g\/(?:submitaction|tsubmit|produce|question|check|attack|selectrole|seqaction|over\w+)\b.*→ 200/i

/** Those that name no question. */
const isVoteOrChallenge = /actionType=t[mk]vote|g\/question/i

/** What must hold in every second of every game. */
export class Rules {
  /** Seconds for which the servers have told the same. */
  stableSeconds = 0
  phases = 0
  turn = ''
  /** The phone shows an old state, or has just caught up. */
  isBehind = false
  private behindUntil = 0
  private lastStatus = ''
  private turnSeconds = 0
  private phaseEnd = 0
  /** Seconds since the servers last moved the end of the phase. */
  private phaseEndSeconds = 0
  /** Seconds for which the phone has been in a game that is over. */
  private oldGameSeconds = 0
  /** Seconds for which he has had the page of another kind of room before him, and no result. */
  private wrongPageSeconds = 0
  /** For how long the newest result has shown. */
  private resultSeconds = 0
  /** Seconds for which his button has said that he speaks, while his microphone is closed. */
  private unheardSeconds = 0
  private hasMoved = false
  /** How many phases the game had begun when the phone fell asleep; nothing once it shows the newest. */
  private phaseBeforeSleep?: number
  /** That of the room's kind. */
  private roomPage?: string
  /** When the phone last heard of the room. */
  private newestStatusTime = 0
  private hasTouchedMicrophone = false
  private readonly lockedSeconds = new Map<string, number>()
  /** How often something has appeared on the screen, and what is there now. */
  private readonly timesShown = new Map<string, number>()
  private visible = new Set<string>()
  /** Seconds for which the player has had the room before him. */
  private inRoomSeconds = 0
  /** What must still show, with the game it belongs to and the seconds for which it could have. */
  private readonly expected = new Map<string, { readonly gId: number; seconds: number }>()

  constructor(
    private readonly report: (rule: string, detail: string) => void,
    private readonly room: Room,
    private readonly readingTime: () => number = () => reading.brief,
  ) {}

  private get roomType() {
    return roomTypeOf(this.room)
  }

  /** He has the page of another kind of room before him. */
  private showsWrongPage(phone: Phone) {
    return (
      isInRoom(phone) &&
      !this.roomPage?.endsWith(`/game${groupRoomTypes[this.roomType].pageSuffix}`)
    )
  }

  noteEvent(event: string) {
    if (isMove.test(event)) this.hasMoved = true
    const showsOldPhase =
      this.phaseBeforeSleep !== undefined && this.phaseBeforeSleep !== this.phases
    if (showsOldPhase && isVoteOrChallenge.test(event))
      this.report(
        'a tap makes a move in a phase that the player has not seen',
        `${this.turn}: ${event}`,
      )
    if (event.includes('speak-button')) this.hasTouchedMicrophone = true
  }

  /** Somebody writes a line or gives something: it shows to who is there. */
  expect(what: string, gId: number) {
    if (this.inRoomSeconds) this.expected.set(what, { gId, seconds: 0 })
    const [oldest] = this.expected.keys()
    if (this.expected.size > maxExpected) this.expected.delete(oldest)
  }

  /** The app begins anew, or he is elsewhere: all until now is history. */
  forget() {
    this.phaseBeforeSleep = undefined
    this.newestStatusTime = 0
    this.inRoomSeconds = 0
    this.expected.clear()
  }

  isUnchanged(now: RoomStatus) {
    return withoutTime(now) === this.lastStatus
  }

  /** A game has just ended. */
  get isBetweenGames() {
    const [, phase] = this.turn.split(' ')
    return Number(phase) === waitingPhase && this.phases > 1 && this.turnSeconds < pauseAfterGame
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

  check(moment: Moment) {
    const { phone, secondsSinceTrouble } = moment
    const page = phone.app.pageStack().at(-1)
    // The host has turned the room into another kind.
    if (isInRoom(phone) && page !== this.roomPage) this.forget()
    if (isInRoom(phone)) this.roomPage = page
    const seesRoom = !phone.machine.isAsleep && isInRoom(phone) && phone.game.phase >= 0
    this.inRoomSeconds = seesRoom ? this.inRoomSeconds + 1 : 0
    if (phone.machine.isAsleep) {
      this.phaseBeforeSleep ??= this.phases
      // What has just come flies past a phone that nobody looks at.
      return this.expected.clear()
    }
    this.phaseBeforeSleep = undefined
    const parts = partsOf(phone)
    this.checkLocks(moment, parts)
    this.checkRepeats(phone, parts)
    if (this.showsResult) this.resultSeconds += 1
    const { serverTime } = moment.now.game
    // A page that has just opened knows nothing yet.
    this.newestStatusTime =
      phone.game.newestStatus.serverTime || this.newestStatusTime || serverTime
    const lag = serverTime - this.newestStatusTime
    if (lag > displayDelay) this.behindUntil = serverTime + displayDelay
    this.isBehind = serverTime < this.behindUntil
    if (secondsSinceTrouble < recoveryTime) return
    // Of a room that has been turned, the page of its last kind shows no more.
    if (lag > recoveryTime && !this.showsWrongPage(phone))
      this.report('the room is not updated', `for ${lag} s`)
    this.checkGame(moment)
    this.checkExpected(phone)
    if (this.isBehind) return
    this.checkSpeakButton(phone, parts)
    this.checkCountdown(moment)
    if (this.turnSeconds < displayDelay) return
    this.checkRequiredButton(moment)
    this.checkMicrophone(moment)
  }

  /** Comes before `check`; true when a phase or a speech begins. */
  follow(now: RoomStatus) {
    this.stableSeconds = this.isUnchanged(now) ? this.stableSeconds + 1 : 0
    this.lastStatus = withoutTime(now)
    this.phaseEndSeconds = now.game.overTime === this.phaseEnd ? this.phaseEndSeconds + 1 : 0
    this.phaseEnd = now.game.overTime
    const turn = `${now.game.gId} ${now.game.status} ${speakerIn(now)}`
    this.turnSeconds = turn === this.turn ? this.turnSeconds + 1 : 0
    if (turn === this.turn) return false
    this.turn = turn
    this.phases += 1
    this.hasMoved = false
    this.hasTouchedMicrophone = false
    return true
  }

  private checkLocks(
    { phone: { game, app }, secondsSinceTrouble }: Moment,
    parts: readonly HTMLElement[],
  ) {
    const names = parts
      .filter(
        (part) =>
          part.getAttribute('aria-busy') === 'true' ||
          part.classList.contains('van-toast--loading'),
      )
      .map((part) => `"${part.textContent.trim()}"`)
    if (game.sentMove?.phase === app.phaseKey()) names.push(`the move ${game.sentMove?.choice}`)
    for (const name of this.lockedSeconds.keys())
      if (!names.includes(name)) this.lockedSeconds.delete(name)
    for (const name of new Set(names)) {
      // What a dead line doesn't tell, nobody can know.
      const seconds = (this.lockedSeconds.get(name) ?? 0) + (secondsSinceTrouble ? 1 : 0)
      this.lockedSeconds.set(name, seconds)
      if (seconds > longestLock) this.report('a button stays locked', name)
    }
  }

  /** A log line, a gift and a result show once. */
  checkRepeats(phone: Phone, parts: readonly HTMLElement[] = partsOf(phone)) {
    // What another page covers has not gone.
    if (!isInRoom(phone)) return
    const { game } = phone
    const visible = new Set<string>()
    for (const part of parts.filter(({ classList }) => classList.contains('gift-banner'))) {
      const count = /×(\d+)$/.exec(part.textContent.trim())?.[1]
      if (Number(count) > maxOwnGifts) visible.add(`roses ${count}`)
      else visible.add(giftKey(part.textContent))
    }
    const comments = parts.find(({ classList }) => classList.contains('barrage'))
    for (const { textContent } of comments?.querySelectorAll('span') ?? []) {
      if (visible.has(`comment ${textContent}`))
        this.report('something is shown twice', textContent)
      visible.add(`comment ${textContent}`)
    }
    if (parts.some((part) => part.matches('.card:not(.leaving), .game-finish:not(.leaving)')))
      visible.add(`result of ${game.resultGId}`)
    for (const what of visible) {
      if (this.visible.has(what)) continue
      if (what.startsWith('result')) this.resultSeconds = 0
      const times = (this.timesShown.get(what) ?? 0) + 1
      this.timesShown.set(what, times)
      // Nobody can tell two of them apart.
      if (times > 1 && !what.startsWith('gift')) this.report('something is shown twice', what)
    }
    this.visible = visible
    visible.forEach((what) => this.expected.delete(what))
    const ids = game.processBList.map(({ mId }) => mId)
    if (new Set(ids).size < ids.length) this.report('a log entry is shown twice', `${ids}`)
  }

  /** The room goes on with its next game, also for who still reads how the last one ended. */
  private checkGame({ phone, now }: Moment) {
    const { game } = phone
    const isOver = !sameId(game.gameId, now.game.gId)
    this.oldGameSeconds = isOver ? this.oldGameSeconds + 1 : 0
    if (this.oldGameSeconds === displayTimeout)
      this.report('the phone stays in a finished game', `${game.gameId} in ${this.turn}`)
    // To whoever only watched, the result shows some seconds after it has come.
    this.wrongPageSeconds =
      this.showsWrongPage(phone) && !game.gameOverRes ? this.wrongPageSeconds + 1 : 0
    if (this.wrongPageSeconds === displayTimeout)
      this.report(
        'the phone shows the page of another room type',
        `${this.roomPage} in ${this.turn}`,
      )
  }

  private checkExpected(phone: Phone) {
    if (!isInRoom(phone)) return
    for (const [what, state] of this.expected) {
      // What was said in the last moment of a game stays there.
      if (state.gId < Number(phone.game.gameId)) this.expected.delete(what)
      else if (++state.seconds === displayTimeout)
        this.report(`never shown to the player: ${what.split(' ')[0]}`, what)
    }
  }

  /** Who reads that he speaks is heard by the others. */
  private checkSpeakButton(phone: Phone, parts: readonly HTMLElement[]) {
    const button = parts.find(({ classList }) => classList.contains('speak-button'))
    const saysSpeaking = !!button?.textContent.includes('发言中')
    this.unheardSeconds = saysSpeaking && !phone.isSendingVoice ? this.unheardSeconds + 1 : 0
    if (this.unheardSeconds > displayDelay)
      this.report('the button says "发言中...", but the microphone is closed', this.turn)
  }

  private checkCountdown({ phone: { game }, now }: Moment) {
    const left = now.game.overTime - now.game.serverTime
    const isCards = this.roomType === 'cards'
    const counts = isCards
      ? now.game.status === CardGamePhase.play
      : isTeamVote(this.roomType) && game.isStart
    if (!counts || left < 1 || this.phaseEndSeconds < displayDelay) return
    const shown = isCards ? game.voteCountDownTime : game.timerTime
    if (Math.abs(shown - left) > 2)
      this.report('the countdown is wrong', `${shown} s instead of ${left} s in ${this.turn}`)
  }

  private checkRequiredButton({ phone, now }: Moment) {
    const own = { ...now.user.userGame }
    const [isMine, at] = requiredButtons[this.roomType][now.game.status] ?? []
    const left = now.game.overTime - now.game.serverTime
    if (
      this.hasMoved ||
      left < 2 ||
      own.seqId === -1 ||
      !isMine?.({ own, speaker: speakerIn(now) })
    )
      return
    if (!phone.document.querySelector(`${at} button:not([disabled])`))
      this.report(`no button for a required move in ${this.roomType}`, `${at} in ${this.turn}`)
  }

  private checkMicrophone({ phone, now }: Moment) {
    if (!speechPhases[this.roomType]?.includes(now.game.status)) return
    const { currentSpeakerStartTime: from = 0 } = now.game.statusData as { [name: string]: unknown }
    // He is announced first, and a page over the room silences it.
    if (
      now.game.serverTime < Number(from) + announcement + displayDelay ||
      this.inRoomSeconds < displayDelay
    )
      return
    const isMine = now.user.userGame?.seqId === speakerIn(now)
    if (isMine && this.hasTouchedMicrophone) return
    if (phone.isSendingVoice !== isMine)
      this.report(
        isMine
          ? 'the microphone is closed during the own speech'
          : 'the microphone is open during the speech of others',
        `in ${this.turn}`,
      )
  }
}

/** A gift by its giver, from its banner or message: who gets it may just have changed his seat. */
export const giftKey = (text: string) =>
  `gift of ${text.replace(/\s|送给.*/g, '').replace(/^\[说书人\].*/, '说书人')}`

/** The seat that has the word or the turn. */
const speakerIn = ({ game: { status, statusData } }: RoomStatus) => {
  const data = statusData as TeamVoteStatusData & { readonly currentSpeakerSeqId?: string }
  const seat = data.videoSeqId ?? data.currentSpeakerSeqId
  return status && seat !== undefined && `${seat}` !== '' ? Number(seat) : undefined
}
