import { shallowRef } from 'vue'
import { $API } from '@/api'
import {
  type ImReply,
  type Sent,
  type SeatList,
  type TeamVoteRoleSet,
  type TeamVoteStatus,
  TeamVoteRole as Role,
  type UserGame,
} from '@/records'
import type { RoomSpec } from '@/room/session/roomSpec'
import { useGame } from '@/store'
import type { PlayedMission } from './missions'
import type { EnterPhase } from './phases'
import { isAlwaysEvil, isDealt, listedRoles, roleNames, startsEvil } from './roles'
import { type RoleText, type Strategy, roleTexts, strategyArr } from './roleSheet/texts'
import type { PickRule } from './seatRules'
import { playLines } from './voiceLines'

/** The roles of a game. */
export interface LineUp {
  /** without the loyal servants */
  readonly good: readonly number[]
  readonly evil: readonly number[]
  readonly servants: number
}

/** What tells the rooms of the team-vote family from one another. */
export interface Variant {
  /** How the room is asked for, entered and left. */
  readonly session: Omit<RoomSpec<ImReply<Sent<TeamVoteStatus>>>, 'overPhase' | 'applyStatus'>
  readonly hasVoice: boolean
  /** From which message on the result of a game is asked for. */
  readonly resultCursor: () => number
  /** Names of the usage reports. */
  readonly events: {
    readonly wait: string
    readonly newcomer: string
    /** The host changes the background; not every room reports it. */
    readonly background?: string
  }

  /** Reads what the replies of this kind tell beside the state that all share. */
  readonly applyExtras?: (status: TeamVoteStatus) => void

  // phases and what is heard in them
  /** Phases of its own, or begun in its own way. */
  readonly phases: Readonly<Partial<Record<number, EnterPhase>>>
  /** Plays files one after another; `waits` = they don't cut off what plays. */
  readonly playClips: (files: readonly string[], waits?: boolean) => void
  /** A voice tells the player his role at the deal, and the role's line at the end. */
  readonly voicesRoles: boolean
  readonly hasGoddessMusic: boolean
  /** Plays while the roles are dealt; `after` in ms. */
  readonly dealMusic?: {
    readonly file: string
    readonly after: number
    readonly volume: number
    readonly cycle: number
  }
  /** Names who speaks; nothing = the tip of the phase stays. */
  readonly speakerTip?: (seat: number) => string
  /** How long after its announcement a phase begins for the panels; nothing = at once. ms */
  readonly phaseDelay?: (phase: number) => number
  /** Who comes back to the room hears the phase again. */
  readonly repeatsPhase?: boolean
  /** Whether a reply restarts the countdown of a speech; `isNews` = a new speaker or more time. */
  readonly restartsSpeechCountdown: (isNews: boolean) => boolean
  readonly hasGuideTips: boolean

  /** Sees the seats change, before the new ones take the place of the old. */
  readonly beforeSeatUpdate?: (before: SeatList, now: SeatList) => void

  // players and roles
  /** Numbers of players, rising. */
  readonly sizes: readonly number[]
  readonly lineUp: (players: number, roleSet: TeamVoteRoleSet) => LineUp
  /** The roles in play, as the role sheet tells them. */
  readonly roleLines: (players: number, roleSet: TeamVoteRoleSet) => readonly string[]
  readonly roleTexts: Readonly<Record<number, RoleText>>
  /** Side by side on the role sheet, 0 = none; without a line-up no game runs. */
  readonly rolePairs: (lineUp?: LineUp) => readonly (readonly [evil: number, good: number])[]
  readonly strategies: readonly Strategy[]
  /** The role as which somebody plays now. */
  readonly currentRole: (dealt: number) => number
  /** Why a mission card can't be played; nothing = it can. */
  readonly refuseCard: (currentRole: number, vote: 1 | 2) => string | undefined
  /** The role whose knife decides. */
  readonly decidingRole: number
  /** Its knife has texts of its own and costs nothing. */
  readonly setsDecidingRoleApart: boolean

  // seats
  /** What players choose on the seats beside the team, the goddess's check and the knife. */
  readonly seatPicks: Readonly<Partial<Record<number, PickRule>>>
  /** Whether the player sees whose turn it is to speak. */
  readonly showsSpeaker: (phase: number) => boolean
  readonly isMarkedReady: (player: UserGame, isRunning: boolean) => boolean
  /** What a player can take others for: ids of `roleArr`, four in a row. */
  readonly guesses: readonly number[]

  // screen
  /** The game's name on the board of the waiting room, and lines under its notice. */
  readonly title: string
  readonly boardNotes: readonly string[]
  readonly servantsOnBoard: (count: number) => string
  /** A room of a size that isn't played shows the rules; otherwise the smallest line-up. */
  readonly hidesOtherSizes: boolean
  /** The button of somebody who is ready goes; otherwise it is marked as done. */
  readonly hidesReady: boolean
  /** Team sizes of the example in the short rules. */
  readonly exampleTeams: readonly number[]
  readonly hasLogInBoard: boolean
  /** Two roles change sides before this mission. */
  readonly isSwapMission: (mission: number) => boolean
  readonly clicksWhenRecordsClose: boolean
  /** The players write, and read the game log between their lines. */
  readonly hasTypedLog?: boolean
  readonly missionLines: (mission: PlayedMission) => readonly string[]
  /** Whether the top bar offers the early assassination to a player of this dealt role. */
  readonly offersKnife: (role: number) => boolean
  readonly hasBarrage: boolean
  /** Gifts, the lucky wheel, the room's backgrounds, and roles for sale before the deal. */
  readonly hasGifts: boolean
  /** Who is offered free diamonds. */
  readonly freeDiamonds: 'host' | 'everybody' | 'nobody'

  // result; times in ms
  readonly cardTime: number
  /** A spectator gets the result table after this time; nothing = the room has no table. */
  readonly tablePause?: number
  /** When the room shows the medals that the player has earned. */
  readonly medals: 'afterResult' | 'always' | 'never'
  /** The kind of room in a shared result, and in an invitation. */
  readonly shareKind: string
  readonly inviteKind: string
}

const servants: Readonly<Record<number, number>> = { 5: 1, 6: 2, 7: 2, 8: 3, 9: 4, 10: 4 }

export const flagship: Variant = {
  session: {
    typePages: { 2: '/pages/affair/gameC/gameC', 3: '/pages/affair/gameH/gameH' },
    askStatus: (about) => $API.short.gameS(about),
    askMessages: (about) => $API.short.gameM(about),
    messageOptions: { skipsOwnGifts: true },
    arrow: 'leave',
    hasBackSwipe: true,
    closeMicrophoneAfter: 27_000,
    rejoinsVoice: true,
  },
  hasVoice: true,
  resultCursor: () => 0,
  events: {
    wait: 'Tolvane-开局时间',
    newcomer: '新用户-开始-Tolvane',
    background: 'Tolvane-点击-更换背景',
  },

  phases: {},
  playClips: (files) => playLines(...files),
  voicesRoles: true,
  hasGoddessMusic: true,
  dealMusic: { file: '_doc/gameMusic/fapai.mp3', after: 1000, volume: 70, cycle: 1 },
  speakerTip: (seat) => `${seat + 1}号玩家开始发言`,
  restartsSpeechCountdown: (isNews) => isNews,
  hasGuideTips: true,

  sizes: [5, 6, 7, 8, 9, 10],
  lineUp: (players, roleSet) => ({
    good: [Role.merlin, Role.percival],
    evil: [Role.assassin, Role.morgana, ...listedRoles(roleSet[players])],
    servants: servants[players] ?? 1,
  }),
  roleLines(players, roleSet) {
    const { good, evil, servants } = flagship.lineUp(players, roleSet)
    return [
      `坏人：${roleNames(evil)}`,
      `好人：${roleNames(good)}，忠臣${servants > 1 ? `×${servants}` : ''}`,
    ]
  },
  roleTexts,
  rolePairs({ evil } = { good: [], evil: [5, 4, 2, 6], servants: 0 }) {
    const [third = 0, ...others] = evil.slice(2)
    return [[4, 1], [5, 3], [third, 8], ...others.map((role) => [role, 0] as const)]
  },
  strategies: strategyArr,
  currentRole: (dealt) => dealt,
  refuseCard: (role, vote) => (vote === 2 && !isAlwaysEvil(role) ? '好人无法投坏票' : undefined),
  decidingRole: Role.assassin,
  setsDecidingRoleApart: true,

  seatPicks: {},
  showsSpeaker: () => true,
  isMarkedReady: ({ isReady }, isRunning) => isReady === 1 && !isRunning,
  guesses: [1, 3, 8, 2, 4, 5, 6, 7],

  title: 'Tolvane',
  boardNotes: [],
  servantsOnBoard: (count) => `${count}忠臣`,
  hidesOtherSizes: false,
  hidesReady: true,
  exampleTeams: [2, 3, 2, 3, 3],
  hasLogInBoard: true,
  isSwapMission: () => false,
  clicksWhenRecordsClose: false,
  missionLines: ({ failures }) => (failures > 0 ? [`${failures}张坏票`] : []),
  offersKnife: () => true,
  hasBarrage: true,
  hasGifts: true,
  freeDiamonds: 'host',

  cardTime: 9000,
  tablePause: 5000,
  medals: 'afterResult',
  shareKind: 'gameA',
  inviteKind: 'gameA',
}

const open = shallowRef(flagship)

/** The page names its variant before anything reads it. */
export const setVariant = (variant: Variant) => void (open.value = variant)

/** The variant of the room that is open. */
export const currentVariant = () => open.value

/** The line-up of the game that runs. */
export const currentLineUp = () => {
  const { gameUserList, roleSet } = useGame()
  return currentVariant().lineUp(gameUserList.userNum, roleSet)
}

/** Plays for the evil camp now, whatever was dealt. */
export const isEvilNow = (dealt = 0) => {
  const role = currentVariant().currentRole(dealt)
  return isDealt(role) && startsEvil(role)
}
