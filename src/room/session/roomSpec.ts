import type { Id, ImReply, MessageReply, Sent } from '@/records'
import type { MessageOptions } from './messages'

export type Ask<Reply> = (about: { gameId: Id; lastMId: number }) => Promise<Reply>

/** How the state of a room gets into the store. `Reply` is the whole reply of its status request. */
export interface RoomPollSpec<Reply> {
  readonly askStatus: Ask<Reply>
  readonly applyStatus: (reply: Reply) => void
  /** Rooms whose messages come with the status or as pushes leave this out. */
  readonly askMessages?: Ask<ImReply<Sent<MessageReply>>>
  readonly messageOptions?: MessageOptions
  /** Milliseconds, 2000 when left out. */
  readonly pollEvery?: number
  /** From which message on the status poll asks; otherwise for all of them. */
  readonly statusCursor?: () => number
  /** The polls rest while the page is hidden, or only for this time in milliseconds. */
  readonly restsHidden?: true | number
}

/** All that tells one kind of room from the others; what is left out is what most of them do. */
export interface RoomSpec<Reply> extends RoomPollSpec<Reply> {
  /** The game is over from this phase on: a player may leave again. */
  readonly overPhase: number
  /**
   * Pages by the `zType` that the host may turn this room into, also by way of another kind: who reads
   * or is away meanwhile finds it turned twice.
   */
  readonly typePages?: Readonly<Record<number, string>>
  /** The request that joins the room's next game. */
  readonly join?: { readonly actionType?: 'join' | 'ostraveljoin'; readonly source?: number }

  // the ways out
  /**
   * What the back arrow does: it goes home, it asks the server first and stays when refused, or it
   * minimises the room.
   */
  readonly arrow?: 'home' | 'leave' | 'minimise'
  /** The back gesture closes the page whenever the player may leave. */
  readonly hasBackSwipe?: boolean
  /** Its server may answer who has lost his seat with empty replies alone. */
  readonly emptyRepliesMeanOut?: boolean
  /** Closing the page leaves the player in his seat: for him the back key minimises the room. */
  readonly keepsSeat?: boolean

  // voice
  /** The microphone closes when the page has been hidden for this long, in milliseconds. */
  readonly closeMicrophoneAfter?: number
  /** It also closes with a new game, and when the player comes back to a waiting room. */
  readonly mutesBetweenGames?: boolean
  /** Each game joins the channel anew; otherwise the room keeps it. */
  readonly rejoinsVoice?: boolean

  // surroundings
  /** Files that the server lists for the rooms are fetched when the page shows. */
  readonly fetchesFiles?: boolean
  /** Spectators can look for another room; hiding the page ends the search. */
  readonly hasPooling?: boolean
  readonly hasWallet?: boolean
  readonly hasNetworkTips?: boolean
}
