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
  /** The last log entries before the fault. */
  readonly events: readonly string[]
}

export interface Moment {
  readonly phone: Phone
  /** Status that the servers would send to the player now. */
  readonly now: RoomStatus
  /** Seconds since the last trouble of the phone or its connection; 0 while there is one. */
  readonly secondsSinceTrouble: number
}

/** Time in which the app must catch up after an outage, in seconds. */
export const recoveryTime = 8
/** Time until the phone shows a change on the servers, in seconds: the app must poll it first. */
const displayDelay = 4
/** Longest announcement before a speech, in seconds. The microphone is closed until it ends. */
const maxAnnouncementSeconds = 10
/**
 * Longest time for which a button is locked, in seconds. The app waits ten seconds for a reply. If
 * the reply is lost, it waits three more for a status that shows the outcome.
 */
const maxLockedSeconds = 14
/** Limit for items in a player's gift. `giveRoses` gives more, so its gifts can be recognised. */
export const maxOwnGiftItems = 1000

/** Time after a game in which the host prefers `hostActions`, in seconds. */
const pauseAfterGame = 15
/** Time for which players read a result before they tap again, in seconds. */
export const readingSeconds = { brief: 3, long: 20 } as const
/** Limit for messages that a phone must still show: after an outage, it may not get older ones. */
const maxAwaitedMessages = 20
/** Time in which a message, gift or new game must appear, in seconds: messages wait in a queue. */
const displayTimeout = 10

type RequiredButtons = Readonly<
  Record<number, readonly [isMine: (now: TurnState) => boolean, at: string]>
>

const teamVoteButtons: RequiredButtons = {
  [Phase.captainPicks]: [({ own }) => own.isCaptain === 1, '.sheet'],
  [Phase.teamVote]: [() => true, '.sheet'],
  [Phase.missionCards]: [({ own }) => own.isMember === 1, '.sheet'],
  [Phase.goddessPick]: [({ own }) => own.isGoddess === 1, '.sheet'],
}

/** Required moves by room type and phase: whose turn it is, and where the buttons are. */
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

/** Whether the players of this room type vote on teams. */
const isTeamVote = (roomType: string) => Phase.teamVote in requiredButtons[roomType]

interface TurnState {
  readonly own: Readonly<Record<string, unknown>>
  readonly speaker?: number
}

/** Phases in which players speak one after another. Only the speaker's microphone is open. */
const speechPhases: Readonly<Record<string, readonly number[]>> = {
  team: [Phase.speeches, Phase.evilDiscussion],
  lancelot: [Phase.speeches, Phase.evilDiscussion],
  auto: [Auto.speeches, Auto.nominatorSpeaks, Auto.nomineeSpeaks],
}

const withoutTime = (now: RoomStatus) =>
  JSON.stringify({ ...now, game: { ...now.game, serverTime: 0 } })

const movePattern =
  /g\/(?:submitaction|tsubmit|produce|question|check|attack|selectrole|seqaction|over\w+)\b.*→ 200/i

/** Matches votes and challenges, which don't say to which round of the game they belong. */
const voteOrChallengePattern = /actionType=t[mk]vote|g\/question/i

/** Checks what must be true in every second of every game. */
export class Rules {
  /** Seconds since the servers' status last changed. */
  stableSeconds = 0
  phases = 0
  turn = ''
  /** Whether the phone shows an old status, or did so a moment ago. */
  isBehind = false
  private behindUntil = 0
  private lastStatus = ''
  private turnSeconds = 0
  private phaseEnd = 0
  /** Seconds since the servers last changed the time at which the phase ends. */
  private phaseEndSeconds = 0
  /** Seconds for which the phone has stayed in a finished game. */
  private oldGameSeconds = 0
  /** Seconds for which the page of an old room type has stayed open without a result to show. */
  private wrongPageSeconds = 0
  /** Seconds for which the newest result has been visible. */
  private resultSeconds = 0
  /** Seconds for which the button has said "发言中" (speaking) while the microphone was closed. */
  private unheardSeconds = 0
  private hasMoved = false
  /** `phases` when the phone fell asleep; undefined from the first check after it wakes up. */
  private phaseBeforeSleep?: number
  /** Path of the room page on the phone. */
  private roomPage?: string
  /** Server time of the newest status on the phone, in seconds. */
  private newestStatusTime = 0
  private hasTouchedMicrophone = false
  private readonly lockedSeconds = new Map<string, number>()
  /** Messages, gifts and results: number of times that each has appeared, and those visible now. */
  private readonly timesShown = new Map<string, number>()
  private visible = new Set<string>()
  /** Seconds for which the player has been looking at the room. */
  private inRoomSeconds = 0
  /** Messages and gifts that must still be shown, with their game, and seconds waited so far. */
  private readonly expected = new Map<string, { readonly gId: number; seconds: number }>()

  constructor(
    private readonly report: (rule: string, detail: string) => void,
    private readonly room: Room,
    private readonly readingTime: () => number = () => readingSeconds.brief,
  ) {}

  private get roomType() {
    return roomTypeOf(this.room)
  }

  /** Whether the phone shows the page of another room type. */
  private showsWrongPage(phone: Phone) {
    return (
      isInRoom(phone) &&
      !this.roomPage?.endsWith(`/game${groupRoomTypes[this.roomType].pageSuffix}`)
    )
  }

  noteEvent(event: string) {
    if (movePattern.test(event)) this.hasMoved = true
    const showsOldPhase =
      this.phaseBeforeSleep !== undefined && this.phaseBeforeSleep !== this.phases
    if (showsOldPhase && voteOrChallengePattern.test(event))
      this.report(
        'a tap makes a move in a phase that the player has not seen',
        `${this.turn}: ${event}`,
      )
    if (event.includes('speak-button')) this.hasTouchedMicrophone = true
  }

  /** Call when a message or gift is sent: players who look at the room must get to see it. */
  expect(what: string, gId: number) {
    if (this.inRoomSeconds) this.expected.set(what, { gId, seconds: 0 })
    const [oldest] = this.expected.keys()
    if (this.expected.size > maxAwaitedMessages) this.expected.delete(oldest)
  }

  /** Call when the app restarts or the player is elsewhere: earlier messages needn't be shown. */
  forget() {
    this.phaseBeforeSleep = undefined
    this.newestStatusTime = 0
    this.inRoomSeconds = 0
    this.expected.clear()
  }

  isUnchanged(now: RoomStatus) {
    return withoutTime(now) === this.lastStatus
  }

  /** Whether a game has just ended. */
  get isBetweenGames() {
    const [, phase] = this.turn.split(' ')
    return Number(phase) === waitingPhase && this.phases > 1 && this.turnSeconds < pauseAfterGame
  }

  get isResultRead() {
    return this.resultSeconds >= this.readingTime()
  }

  /** Whether the player is reading a result, and therefore doesn't tap. */
  get isReading() {
    return !this.isResultRead && this.showsResult
  }

  private get showsResult() {
    return [...this.visible].some((what) => what.startsWith('result'))
  }

  check(moment: Moment) {
    const { phone, secondsSinceTrouble } = moment
    const page = phone.app.pageStack().at(-1)
    // The host may have changed the room type, which opens another page.
    if (isInRoom(phone) && page !== this.roomPage) this.forget()
    if (isInRoom(phone)) this.roomPage = page
    const seesRoom = !phone.machine.isAsleep && isInRoom(phone) && phone.game.phase >= 0
    this.inRoomSeconds = seesRoom ? this.inRoomSeconds + 1 : 0
    if (phone.machine.isAsleep) {
      this.phaseBeforeSleep ??= this.phases
      // Messages may disappear before the phone wakes up: don't expect that the player sees them.
      return this.expected.clear()
    }
    this.phaseBeforeSleep = undefined
    const parts = partsOf(phone)
    this.checkLocks(moment, parts)
    this.checkRepeats(phone, parts)
    if (this.showsResult) this.resultSeconds += 1
    const { serverTime } = moment.now.game
    // A page that has just opened has no status yet: keep the time of the last one.
    this.newestStatusTime =
      phone.game.newestStatus.serverTime || this.newestStatusTime || serverTime
    const lag = serverTime - this.newestStatusTime
    if (lag > displayDelay) this.behindUntil = serverTime + displayDelay
    this.isBehind = serverTime < this.behindUntil
    if (secondsSinceTrouble < recoveryTime) return
    // After a change of the room type, the old page gets no more updates.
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

  /** Call every second before `check`. Returns true when a phase or a speech begins. */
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
      // During an outage, the app can't find out a request's outcome: don't count these seconds.
      const seconds = (this.lockedSeconds.get(name) ?? 0) + (secondsSinceTrouble ? 1 : 0)
      this.lockedSeconds.set(name, seconds)
      if (seconds > maxLockedSeconds) this.report('a button stays locked', name)
    }
  }

  /** Checks that no log entry, bullet comment, result or gift from `giveRoses` is shown twice. */
  checkRepeats(phone: Phone, parts: readonly HTMLElement[] = partsOf(phone)) {
    // Keep `visible` while another page covers the room: afterwards, the same messages aren't new.
    if (!isInRoom(phone)) return
    const { game } = phone
    const visible = new Set<string>()
    for (const part of parts.filter(({ classList }) => classList.contains('gift-banner'))) {
      const count = /×(\d+)$/.exec(part.textContent.trim())?.[1]
      if (Number(count) > maxOwnGiftItems) visible.add(`roses ${count}`)
      else visible.add(giftSenderKey(part.textContent))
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
      // Players' gifts are identified only by the sender, who may give several: don't report them.
      if (times > 1 && !what.startsWith('gift')) this.report('something is shown twice', what)
    }
    this.visible = visible
    visible.forEach((what) => this.expected.delete(what))
    const ids = game.processBList.map(({ mId }) => mId)
    if (new Set(ids).size < ids.length) this.report('a log entry is shown twice', `${ids}`)
  }

  /**
   * Checks that the phone moves on to the next game, even while the player reads a result, and to
   * the page of a new room type.
   */
  private checkGame({ phone, now }: Moment) {
    const { game } = phone
    const isOver = !sameId(game.gameId, now.game.gId)
    this.oldGameSeconds = isOver ? this.oldGameSeconds + 1 : 0
    if (this.oldGameSeconds === displayTimeout)
      this.report('the phone stays in a finished game', `${game.gameId} in ${this.turn}`)
    // The old page may stay open until the game's result has been shown: don't count that time.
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
      // A message from the last moment of a game may get lost when the next one opens.
      if (state.gId < Number(phone.game.gameId)) this.expected.delete(what)
      else if (++state.seconds === displayTimeout)
        this.report(`never shown to the player: ${what.split(' ')[0]}`, what)
    }
  }

  /** Checks that a player whose button says "发言中" (speaking) can be heard. */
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
    // Don't check during the announcement of the speaker, or right after the room has come back
    // into view: the microphone may still be closed.
    if (
      now.game.serverTime < Number(from) + maxAnnouncementSeconds + displayDelay ||
      this.inRoomSeconds < displayDelay
    )
      return
    const isMine = now.user.userGame?.seqId === speakerIn(now)
    if (isMine && this.hasTouchedMicrophone) return
    if (phone.isSendingVoice !== isMine)
      this.report(
        isMine
          ? "the microphone is closed during the player's speech"
          : "the microphone is open during another player's speech",
        `in ${this.turn}`,
      )
  }
}

/**
 * Returns a key for a gift, made from the sender only. The receiver may just have moved: then the
 * banner and the message show different seats.
 */
export const giftSenderKey = (text: string) =>
  `gift of ${text.replace(/\s|送给.*/g, '').replace(/^\[说书人\].*/, '说书人')}`

/** Returns the seat of the player whose turn it is to speak or play; undefined if there is none. */
const speakerIn = ({ game: { status, statusData } }: RoomStatus) => {
  const data = statusData as TeamVoteStatusData & { readonly currentSpeakerSeqId?: string }
  const seat = data.videoSeqId ?? data.currentSpeakerSeqId
  return status && seat !== undefined && `${seat}` !== '' ? Number(seat) : undefined
}
