import type { GameMessageList } from './message'
import type { RoomPoolOffer } from './teamVote'
import type { SeatList, SeatUser, TakenSeat } from './user'

/** Extra roles by player count ("5" to "10"), each a comma-separated text of role ids. */
export type TeamVoteRoleSet = Readonly<Record<string, string>>

export interface RoomBackground {
  readonly goods_index: number | string
  readonly goods_id: number
  readonly name: string
  readonly can_use: 0 | 1
  readonly now_use: 0 | 1
}

export interface Zroom {
  /** the room number that players see */
  readonly zId: number
  /** 1 = private */
  readonly type: 0 | 1
  /** With `gameType` it selects the room page: see `RoomType`. Status replies omit `gameType`. */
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

/** The part of `game` that every family sends. */
export interface GameState<StatusData = unknown> {
  readonly gId: number
  readonly status: number
  readonly round: number
  /** epoch seconds, as `overTime` */
  readonly serverTime: number
  readonly overTime: number
  readonly statusData: StatusData
}

/** In this phase every kind of game waits for its players. */
export const waitingPhase = 1000

/** The seat of a storyteller or a party's host, beside those of the players. */
export const hostSeat = 15

/** The whole visible state of a room and its game. */
export interface RoomStatus<Game extends GameState = GameState> {
  readonly lastMId: number
  readonly bolKickOut?: 0 | 1
  readonly bolActiveKickOut?: 0 | 1
  readonly bolSpectator: 0 | 1
  readonly spectatorNum: number
  readonly nextGId: number
  /** for spectators who look for another room */
  readonly parcelInfo?: RoomPoolOffer
  readonly zroom: Zroom
  readonly game: Game
  readonly user: SeatUser
  readonly userList: SeatList
  readonly msgList: GameMessageList
}

/** Without a human storyteller; "" = nobody. */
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
  /** the storyteller's seat, in a party room the host's */
  readonly storyPlayer?: TakenSeat | null
  readonly hotPoint?: number
}

/** One round of the storyteller vote history. */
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

/** Reply of the room actions that find or create a room. */
export interface RoomReply {
  readonly zroom: Zroom
}

/** What `g/submitaction` answers depends on the action; most answer nothing. */
export interface RoomActionReply {
  /** Joining and watching tell the game and its room. */
  readonly gId?: number
  readonly zroom?: Partial<Zroom>
  /** What a role learns: a sentence, for the spy a role name for each seat. */
  readonly result?: string | readonly { readonly role_name: string }[]
}
