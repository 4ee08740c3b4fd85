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
import { isAlwaysEvil, isRealRole, listedRoles, roleNames, startsEvil } from './roles'
import { type RoleText, type Strategy, roleTexts, strategyArr } from './roleSheet/texts'
import type { PickRule } from './seatRules'
import { playLines } from './voiceLines'

/** Ids of the roles in a game, and the number of servants. */
export interface LineUp {
  /** Good roles except the loyal servants. */
  readonly good: readonly number[]
  readonly evil: readonly number[]
  readonly servants: number
}

/** Settings in which the rooms of the team-vote games differ. */
export interface Variant {
  /** Requests of the room, and rules for entering and leaving it. */
  readonly session: Omit<RoomSpec<ImReply<Sent<TeamVoteStatus>>>, 'overPhase' | 'applyStatus'>
  readonly hasVoice: boolean
  /** Returns the message id that is sent as `lastMId` when the result is loaded; 0 = none. */
  readonly resultCursor: () => number
  /** Names of the usage reports. */
  readonly events: {
    readonly wait: string
    readonly newcomer: string
    /** Sent when the host opens the list of backgrounds; undefined = not reported. */
    readonly background?: string
  }

  /** Stores values of the status that only this room type uses. */
  readonly applyExtras?: (status: TeamVoteStatus) => void

  // phases and their sounds
  /** Actions at the beginning of a phase, in place of the usual ones in `phases.ts`. */
  readonly phases: Readonly<Partial<Record<number, EnterPhase>>>
  /**
   * Plays files one after another. With `waits`, they begin after the sounds that are playing;
   * rooms with a voice channel ignore `waits`.
   */
  readonly playClips: (files: readonly string[], waits?: boolean) => void
  /** Whether voice lines for the player's role are played at the deal and with the result. */
  readonly voicesRoles: boolean
  readonly hasGoddessMusic: boolean
  /** Music that begins when roles are for sale, before the deal; `after` is its delay in ms. */
  readonly dealMusic?: {
    readonly file: string
    readonly after: number
    readonly volume: number
    readonly cycle: number
  }
  /** Returns a tip that names the speaker; undefined = the tip of the phase stays. */
  readonly speakerTip?: (seat: number) => string
  /** Delay between the announcement of a phase and its panels, in ms; by default none. */
  readonly phaseDelay?: (phase: number) => number
  /** Whether the phase is announced again to a player who comes back to the page. */
  readonly repeatsPhase?: boolean
  /**
   * Whether a status sets the countdown of a speech to the time left. `isNews` = the status has a
   * new speaker or gives more time.
   */
  readonly restartsSpeechCountdown: (isNews: boolean) => boolean
  readonly hasGuideTips: boolean

  /** Called with each status, before its seats replace the stored ones. */
  readonly beforeSeatUpdate?: (before: SeatList, now: SeatList) => void

  // players and roles
  /** Possible numbers of players, in ascending order. */
  readonly sizes: readonly number[]
  readonly lineUp: (players: number, roleSet: TeamVoteRoleSet) => LineUp
  /** Returns the text about the roles in a game, for the role sheet. */
  readonly roleLines: (players: number, roleSet: TeamVoteRoleSet) => readonly string[]
  readonly roleTexts: Readonly<Record<number, RoleText>>
  /**
   * Returns the rows of cards on the role sheet, each with an evil and a good role; 0 = no card.
   * `lineUp` is undefined before a game.
   */
  readonly rolePairs: (lineUp?: LineUp) => readonly (readonly [evil: number, good: number])[]
  readonly strategies: readonly Strategy[]
  /** Returns the role that a player has now: the Lancelots change sides during a game. */
  readonly currentRole: (dealt: number) => number
  /** Returns why the player can't play a card (1 = success, 2 = fail); undefined = allowed. */
  readonly refuseCard: (currentRole: number, vote: 1 | 2) => string | undefined
  /** Role whose choice decides the assassination. */
  readonly decidingRole: number
  /**
   * Whether the player with `decidingRole` is treated specially: the assassination sheet shows that
   * player no price, and the result has a special entry for the player.
   */
  readonly isDecidingRoleSpecial: boolean

  // seats
  /** Rules for choosing seats that only this room type has, by phase. */
  readonly seatPicks: Readonly<Partial<Record<number, PickRule>>>
  /** Whether the player sees whose turn it is to speak. */
  readonly showsSpeaker: (phase: number) => boolean
  readonly isMarkedReady: (player: UserGame, isRunning: boolean) => boolean
  /** Roles that the player can suspect another player of: ids of `roleArr`, in rows of four. */
  readonly guesses: readonly number[]

  // screen
  /** The game's name on the board of the waiting room, and extra lines below the notice there. */
  readonly title: string
  readonly boardNotes: readonly string[]
  readonly servantsOnBoard: (count: number) => string
  /**
   * Whether the waiting room shows the rules if the room's number of players isn't in `sizes`.
   * Otherwise it shows the roles for the smallest size.
   */
  readonly showsRulesForOtherSizes: boolean
  /** Whether the ready button disappears after use; otherwise it is marked as done. */
  readonly hidesReady: boolean
  /** Team sizes of the example missions in the short rules. */
  readonly exampleTeams: readonly number[]
  readonly hasLogInBoard: boolean
  /** Whether two roles change sides before this mission. */
  readonly isSwapMission: (mission: number) => boolean
  readonly clicksWhenRecordsClose: boolean
  /** Whether players chat in writing, and read the game log between their messages. */
  readonly hasTypedLog?: boolean
  readonly missionLines: (mission: PlayedMission) => readonly string[]
  /** Whether the top bar offers the early assassination to a player who was dealt this role. */
  readonly topBarOffersAssassination: (role: number) => boolean
  readonly hasBarrage: boolean
  /** Whether the room has gifts, a lucky wheel, backgrounds, and roles for sale before the deal. */
  readonly hasGifts: boolean
  /** Players who see the round button for free diamonds; 'host' = the host, only before a game. */
  readonly freeDiamonds: 'host' | 'everybody' | 'nobody'

  // result; times in ms
  readonly cardTime: number
  /** Delay before spectators see the result table; undefined = the room has no table. */
  readonly tablePause?: number
  /** Time at which the room shows new medals; 'afterResult' = after the result table closes. */
  readonly medals: 'afterResult' | 'always' | 'never'
  /** Room types in a shared result and in an invitation. */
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
  isDecidingRoleSpecial: true,

  seatPicks: {},
  showsSpeaker: () => true,
  isMarkedReady: ({ isReady }, isRunning) => isReady === 1 && !isRunning,
  guesses: [1, 3, 8, 2, 4, 5, 6, 7],

  title: 'Tolvane',
  boardNotes: [],
  servantsOnBoard: (count) => `${count}忠臣`,
  showsRulesForOtherSizes: false,
  hidesReady: true,
  exampleTeams: [2, 3, 2, 3, 3],
  hasLogInBoard: true,
  isSwapMission: () => false,
  clicksWhenRecordsClose: false,
  missionLines: ({ failures }) => (failures > 0 ? [`${failures}张坏票`] : []),
  topBarOffersAssassination: () => true,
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

/** Call in the room's page before anything reads the variant. */
export const setVariant = (variant: Variant) => void (open.value = variant)

/** Returns the variant of the open room. */
export const currentVariant = () => open.value

/** Returns the roles in the running game. */
export const currentLineUp = () => {
  const { gameUserList, roleSet } = useGame()
  return currentVariant().lineUp(gameUserList.userNum, roleSet)
}

/** Whether a player who was dealt this role is evil now: the Lancelots may change sides. */
export const isEvilNow = (dealt = 0) => {
  const role = currentVariant().currentRole(dealt)
  return isRealRole(role) && startsEvil(role)
}
