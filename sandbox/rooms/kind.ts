import type {
  CardGame,
  GameOverRes,
  RoomActionReply,
  StorytellerCourse,
  StorytellerStatus,
  TakenSeat,
  TeamVoteCourse,
  TeamVoteGame,
  TeamVoteRoleSet,
  TeamVoteStatus,
  UserGame,
} from '../../src/records'
import type { Call, GiftGiven, Payloads, Player, Routes } from '../world'
import type { Random } from './chance'
import type { Lobby, Place } from './lobby'
import type { Room, RoomOptions } from './room'
import type { FinishedGame } from './services'

/** Who looks at a game: the player of a seat, or a spectator without one. */
export interface Viewer {
  readonly seat?: number
  /** A tester who had the roles shown. */
  readonly knowsRoles: boolean
}

/** What a viewer may know; it completes the status reply that all rooms share. */
export interface GameView {
  /** joins `game` of the reply; without `overTime` no countdown runs */
  readonly game?: Partial<TeamVoteGame> | Partial<CardGame> | Partial<StorytellerStatus['game']>
  /** joins `userGame` of a taken seat */
  readonly ofSeat?: (seat: number) => Partial<UserGame>
  /** stands beside `game`, and replaces what the frame says there */
  readonly beside?: Partial<TeamVoteStatus> | Partial<StorytellerStatus>
}

export interface Move {
  readonly do: string
}

/** One game at a table. It moves by the players' moves and by the time that it is told. */
export interface RoomGame {
  readonly phase: number
  readonly isOver: boolean
  /** Plays what was due until now. */
  step(now: number): void
  /** Throws a refusal for what the rules forbid. */
  play(seat: number, move: Move): void
  /** Ends the phase as if its time were up. */
  skipPhase(): void
  stateFor(viewer: Viewer): GameView
  /** A gift that may change the game; `seat` got it. */
  takeGift?(seat: number, gift: string, count: number): void
  /** The end as the viewer gets it; `players` are the records that he may see. */
  resultFor(
    viewer: Viewer,
    players: readonly TakenSeat[],
  ): Omit<GameOverRes, 'user' | 'medalCompleteList'>
  /** The course of a finished game, beside its result; without it there is no replay. */
  replay?(): TeamVoteCourse | StorytellerCourse
  /** What goes into a player's record; nothing for who only told the story. */
  scoreOf(seat: number): FinishedGame | undefined
}

/** What a game needs of its room. */
export interface GameHost {
  /** the players' seats in rising order */
  readonly seats: readonly number[]
  readonly roleData: TeamVoteRoleSet
  readonly random: Random
  /** A robot, or a player who lost his connection: the robots' policy plays for him. */
  isAuto(seat: number): boolean
  hasShortSpeeches(): boolean
  /** Throws a refusal when the player can't pay for what is named. */
  charge(seat: number, what: string, price: number): void
  /** Whether the player had a card that pays for extra time. */
  takeTimeCard(seat: number): boolean
  /** Without seats everybody may read it; the details join the message. */
  post(
    kind: number,
    text: string,
    rest?: { readonly seats?: readonly number[]; readonly details?: object },
  ): void
}

export interface RoomConfig {
  readonly max: number
  readonly roleData?: TeamVoteRoleSet
}

/** Answers a call of somebody who sits at the table or watches it. */
export type RoomCall<Payload = unknown> = (call: Call, place: Place) => Payload

/** By the path in lower case, and with an `actionType` by both: "g/submitaction kickout". */
export type RoomCalls = {
  readonly [Path in keyof Payloads as Lowercase<Path>]?: RoomCall<Payloads[Path]>
} & { readonly [Action in `g/submitaction ${string}`]?: RoomCall<RoomActionReply | void> }

/** All that differs between the kinds of rooms. */
export interface RoomKind {
  readonly zType: number
  readonly gameType: number
  readonly name: (max: number) => string
  /** the players' seats, without the storyteller's */
  readonly seats: number
  readonly hasStoryteller?: boolean
  /** minPlayers players that can start */
  readonly minPlayers: number
  readonly statusPath: string
  readonly resultPath: string
  /** The push that brings everybody his result. */
  readonly resultEvent?: 'TolvaneGameOverResponse' | 'OstravelGameOverResponse'
  /** The push that brings a gift to the whole room, its giver too. */
  readonly giftEvent?: 'TolvaneGameMsgResponse' | 'OstravelGameMsgResponse'
  /** Milliseconds without a poll after which a player counts as offline. */
  readonly offlineAfter?: number
  /** Phones that don't show the room stop polling: an open connection says that the player is there. */
  readonly pollsOnlyVisible?: boolean
  /** Gifts and barrage lines come with the status: clients ask for no messages. */
  readonly hasOneMessageList?: boolean
  /** The host may send spectators away while a game runs. */
  readonly kicksSpectators?: boolean
  /** In rooms of this kind robots follow a person; see `RoomOptions`. */
  readonly robotsEvery?: number
  /** A player can leave the page and keep his seat also while no game runs. */
  readonly canMinimise?: boolean
  /** The seat for who joins, when it isn't the first free one. */
  readonly joinsOn?: (room: Room) => number | undefined
  /** What gifts call the one on the extra seat. */
  readonly hostTitle?: (host: Player) => string
  /** The extra seat can be handed to a robot; an ordinary host's role always can. */
  readonly hasRobotHosts?: boolean
  readonly takeGift?: (room: Room, given: GiftGiven) => void
  /** Rooms that stand open from the start. */
  readonly rooms?: readonly RoomOptions[]

  readonly roleData?: TeamVoteRoleSet
  /** Reads what the host sends as the room's new size and roles; nothing when it fits no game. */
  readonly readConfig?: (text: string) => RoomConfig | undefined
  /** Calls that are moves of the running game, named like `RoomCalls`. */
  readonly moves?: Readonly<Record<string, (params: Call['params']) => Move>>
  /** Other calls; they go before those that all rooms answer. */
  readonly calls?: RoomCalls
  /** Calls from outside a room; they go before all others. */
  readonly routes?: (lobby: Lobby) => Routes

  /** Without it the room can be joined, but nothing is played there. */
  readonly newGame?: (host: GameHost, now: number, place: Place) => RoomGame
  /** The status while no game runs. */
  readonly beforeGame?: (place: Place, viewer: Viewer) => GameView
  /** Runs once a second and around every call, with or without a game. */
  readonly step?: (room: Room, lobby: Lobby) => void
}
