import type {
  CardGame,
  CardGameStatus,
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

/** A person who looks at a game; spectators have no `seat`. */
export interface Viewer {
  readonly seat?: number
  /** Whether the person sees all roles, e.g. a tester who has revealed them. */
  readonly knowsRoles: boolean
}

/** Data of a game that a viewer may see. They are added to the status that all room types share. */
export interface GameView {
  /** Fields for `game` of the status. Without `overTime`, clients show no countdown. */
  readonly game?: Partial<TeamVoteGame> | Partial<CardGame> | Partial<StorytellerStatus['game']>
  /** Returns fields for `userGame` of a taken seat. */
  readonly ofSeat?: (seat: number) => Partial<UserGame>
  /** Fields for the status itself, next to `game`. They replace fields of the same name. */
  readonly beside?: Partial<TeamVoteStatus> | Partial<StorytellerStatus> | Partial<CardGameStatus>
}

export interface Move {
  readonly do: string
}

/** One game in a room. It advances when players move, and when `step` is called. */
export interface RoomGame {
  readonly phase: number
  readonly isOver: boolean
  /** Carries out everything that was due until `now`. */
  step(now: number): void
  /** Makes a player's move; throws a `Refusal` if the rules forbid it. */
  play(seat: number, move: Move): void
  /** Ends the phase as if its time were up. */
  skipPhase(): void
  stateFor(viewer: Viewer): GameView
  /** Called when the player on `seat` gets a gift, which may change the game. */
  takeGift?(seat: number, gift: string, count: number): void
  /** Returns the result for a viewer; `players` are the taken seats as the viewer may see them. */
  resultFor(
    viewer: Viewer,
    players: readonly TakenSeat[],
  ): Omit<GameOverRes, 'user' | 'medalCompleteList'>
  /** Returns the course of a finished game. Without this function, there is no replay. */
  replay?(): TeamVoteCourse | StorytellerCourse
  /** Returns a player's score for the statistics; undefined for storytellers and if nobody won. */
  scoreOf(seat: number): FinishedGame | undefined
}

/** Data and functions that a game gets from its room. */
export interface GameHost {
  /** Seats of the players in rising order, without the storyteller's. */
  readonly seats: readonly number[]
  readonly roleData: TeamVoteRoleSet
  readonly random: Random
  /** Whether the player is a robot or offline. In most games, a robot then plays for the seat. */
  isAuto(seat: number): boolean
  hasShortSpeeches(): boolean
  /** Takes diamonds for the purchase `what`; throws a `Refusal` if the player can't pay. */
  charge(seat: number, what: string, price: number): void
  /** Uses up one of the player's cards for extra speaking time; returns false if there is none. */
  takeTimeCard(seat: number): boolean
  /** Posts a message with these `details`. Only `seats` can read it, by default everybody. */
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

/** Handles a request from a player or spectator in a room, and returns the content of the reply. */
export type RoomCall<Payload = unknown> = (call: Call, place: Place) => Payload

/** Handlers by path in lower case, or by path and `actionType`, e.g. "g/submitaction kickout". */
export type RoomCalls = {
  readonly [Path in keyof Payloads as Lowercase<Path>]?: RoomCall<Payloads[Path]>
} & { readonly [Action in `g/submitaction ${string}`]?: RoomCall<RoomActionReply | void> }

/** A room type: everything in which its rooms differ from those of other types. */
export interface RoomKind {
  readonly zType: number
  readonly gameType: number
  readonly name: (max: number) => string
  /** Number of seats for players, without the storyteller's. */
  readonly seats: number
  readonly hasStoryteller?: boolean
  readonly minPlayers: number
  readonly statusPath: string
  readonly resultPath: string
  /** Name of the push with which players and spectators get the result. */
  readonly resultEvent?: 'TolvaneGameOverResponse' | 'OstravelGameOverResponse'
  /** Name of the push that shows a gift to everybody in the room, including its sender. */
  readonly giftEvent?: 'TolvaneGameMsgResponse' | 'OstravelGameMsgResponse'
  /** Time without a request after which a player is offline, in ms; by default 15 seconds. */
  readonly offlineAfter?: number
  /** Whether hidden room pages stop polling. An open WebSocket then counts as online. */
  readonly pollsOnlyVisible?: boolean
  /** Whether the status contains gifts and bullet comments, which clients then don't request. */
  readonly hasOneMessageList?: boolean
  /** Whether the host may remove spectators during a game. */
  readonly kicksSpectators?: boolean
  /** Interval at which robots join real players, in ms; `RoomOptions` can set another. */
  readonly robotsEvery?: number
  /** Whether players may leave the page and keep their seats even while no game runs. */
  readonly canMinimise?: boolean
  /** Returns the seat for a player who joins; if undefined, the player gets the first free seat. */
  readonly seatToJoin?: (room: Room) => number | undefined
  /** Returns the name that gift messages use for the player on the storyteller's seat. */
  readonly hostTitle?: (host: Player) => string
  /** Whether the host may hand over the storyteller's seat to a robot. */
  readonly hasRobotHosts?: boolean
  readonly takeGift?: (room: Room, given: GiftGiven) => void
  /** Rooms that are open from the start. */
  readonly rooms?: readonly RoomOptions[]

  readonly roleData?: TeamVoteRoleSet
  /** Reads the chosen room size and roles; undefined if the rules don't allow them. */
  readonly readConfig?: (text: string) => RoomConfig | undefined
  /** Requests that are moves in the running game. The keys have the same form as in `RoomCalls`. */
  readonly moves?: Readonly<Record<string, (params: Call['params']) => Move>>
  /** Handlers of other requests. They take precedence over those that all room types share. */
  readonly calls?: RoomCalls
  /** Returns handlers of requests that don't concern one room, e.g. for lists of rooms. */
  readonly routes?: (lobby: Lobby) => Routes

  /** Creates a game. Room types without this function have no games: people only chat there. */
  readonly newGame?: (host: GameHost, now: number, place: Place) => RoomGame
  /** Returns the data for the status while no game runs. */
  readonly beforeGame?: (place: Place, viewer: Viewer) => GameView
  /** Called once a second, and before and after each request about rooms, even if no game runs. */
  readonly step?: (room: Room, lobby: Lobby) => void
}
