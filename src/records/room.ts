import type { GameMessageList } from './message'
import type { RoomPoolOffer } from './teamVote'
import type { SeatList, SeatUser, TakenSeat } from './user'

/** Ids of evil roles by number of players, e.g. "2,6". Not listed: assassin, Morgana, Lancelot. */
export type TeamVoteRoleSet = Readonly<Record<string, string>>

export interface RoomBackground {
  readonly goods_index: number | string
  readonly goods_id: number
  readonly name: string
  readonly can_use: 0 | 1
  readonly now_use: 0 | 1
}

export interface Zroom {
  /** Room number, which players see. */
  readonly zId: number
  /** 1 = private. */
  readonly type: 0 | 1
  /** Room type, together with `gameType`: see `RoomType`. Statuses may lack `gameType`. */
  readonly zType: number
  readonly gameType?: number
  readonly gId: number
  readonly isStarted?: 0 | 1
  readonly isFull?: 0 | 1
  readonly hostUserId?: number
  readonly name: string
  readonly num: number
  readonly lockSeats?: readonly number[] | null
  readonly roleConfig?: { readonly max: number; readonly roleData: TeamVoteRoleSet }
  readonly backGroundIndex?: number | string
  readonly hostBackGroundList?: readonly RoomBackground[]
}

/** Fields of `game` that all room types have. */
export interface GameState<StatusData = unknown> {
  readonly gId: number
  readonly status: number
  readonly round: number
  /** Time at which the server sent this state, in epoch seconds. `overTime`: end of the phase. */
  readonly serverTime: number
  readonly overTime: number
  readonly statusData: StatusData
}

/** Phase in which a room waits for players before the game. It is the same in all games. */
export const waitingPhase = 1000

/** Seat of the storyteller or of a party's host. It isn't in the list of the players' seats. */
export const hostSeat = 15

/** State of a room and its game, as one player or spectator sees it. */
export interface RoomStatus<Game extends GameState = GameState> {
  readonly lastMId: number
  readonly bolKickOut?: 0 | 1
  readonly bolActiveKickOut?: 0 | 1
  readonly bolSpectator: 0 | 1
  readonly spectatorNum: number
  readonly nextGId: number
  /** For spectators who look for another room: whether the search goes on, and the room found. */
  readonly parcelInfo?: RoomPoolOffer
  readonly zroom: Zroom
  readonly game: Game
  readonly user: SeatUser
  readonly userList: SeatList
  readonly msgList: GameMessageList
}

/** Phase data of games without a human storyteller. A seat or time is "" if there is none. */
export interface StorytellerStatusData {
  readonly currentSpeakerSeqId?: number | ''
  readonly currentSpeakerStartTime?: number | ''
  readonly currentSpeakerEndTime?: number | ''
  readonly roundLastNominationData?:
    { readonly launchSeqId: number; readonly passiveSeqId: number } | readonly []
  readonly roundPkData?: readonly number[]
  readonly roundExecutionStr?: string
  readonly roundExecutionSeqId?: number | ''
  readonly roundNightDieSeqId?: number | ''
}

export interface StorytellerStatus extends RoomStatus<
  GameState<StorytellerStatusData> & { readonly statusStartTime?: number }
> {
  /** Seat of the storyteller or of a party's host. If free: null, or a seat with `isEmpty` 1. */
  readonly storyPlayer?: TakenSeat | null
  readonly hotPoint?: number
}

/** Votes of one round in a storyteller game. */
export interface StorytellerVoteRound {
  readonly round: number
  readonly roundTitle?: string
  readonly voteData: readonly {
    readonly beVoteSeqId: number
    readonly list: {
      readonly voteTrue: readonly number[]
      readonly voteFalse: readonly number[]
    }
  }[]
}

/** Reply to requests that find or create a room. */
export interface RoomReply {
  readonly zroom: Zroom
}

/** Reply of `g/submitaction`. Its fields depend on the action; for most actions, it has none. */
export interface RoomActionReply {
  /** For actions that join or watch a game: the game's id, and its room. */
  readonly gId?: number
  readonly zroom?: Partial<Zroom>
  /** Information for the player's role: a sentence; for the spy, the role of each seat. */
  readonly result?: string | readonly { readonly role_name: string }[]
}
