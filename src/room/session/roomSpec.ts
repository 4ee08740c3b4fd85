import type { Id, ImReply, MessageReply, Sent } from '@/records'
import type { MessageOptions } from './messages'

export type Ask<Reply> = (about: { gameId: Id; lastMId: number }) => Promise<Reply>

/** Requests that load a room's state into the store. `Reply` is the reply to a status request. */
export interface RoomPollSpec<Reply> {
  readonly askStatus: Ask<Reply>
  readonly applyStatus: (reply: Reply) => void
  /** Undefined in rooms whose messages arrive with the status or as pushes. */
  readonly askMessages?: Ask<ImReply<Sent<MessageReply>>>
  readonly messageOptions?: MessageOptions
  /** Time between two polls, in ms; by default 2000. */
  readonly pollEvery?: number
  /** Returns the id of the last known message, so that status polls only load newer messages. */
  readonly statusCursor?: () => number
  /** Whether polls pause while the page is hidden; a number = they pause for at most so many ms. */
  readonly pausesWhenHidden?: true | number
}

/** Settings of a room type. The defaults suit most types. */
export interface RoomSpec<Reply> extends RoomPollSpec<Reply> {
  /** Phase in which the game is over: from then on, players may leave. */
  readonly overPhase: number
  /**
   * Pages of the room types to which the host can change this room, by `zType`. Include types that
   * the host can only reach in two changes: a player who was away may have missed the first change.
   */
  readonly typePages?: Readonly<Record<number, string>>
  /** Parameters of the request that joins the room's next game. */
  readonly join?: { readonly actionType?: 'join' | 'ostraveljoin'; readonly source?: number }

  // leaving
  /**
   * Action of the back arrow: open the home tab (default), ask the server to let the player leave
   * and stay if it refuses, or minimise the room.
   */
  readonly arrow?: 'home' | 'leave' | 'minimise'
  /** Whether the back gesture closes the page while the player may leave. */
  readonly hasBackSwipe?: boolean
  /** Whether the player counts as removed after more than a minute of replies without a status. */
  readonly emptyRepliesMeanOut?: boolean
  /** Whether players keep the seat when the page closes, and going back minimises the room. */
  readonly keepsSeat?: boolean

  // voice
  /** Time after which the microphone closes if the page is hidden, in ms. */
  readonly closeMicrophoneAfter?: number
  /**
   * Whether the microphone closes when the room's next game opens, and when the player returns to
   * the page before the game starts.
   */
  readonly startsNextGameMuted?: boolean
  /** Whether the room joins its voice channel again for each game, instead of staying in it. */
  readonly rejoinsVoice?: boolean

  // other
  /** Whether missing files for rooms are downloaded when the page is shown. */
  readonly fetchesFiles?: boolean
  /**
   * Whether spectators may have started a search for another room (default). Hiding the page stops
   * that search.
   */
  readonly hasPooling?: boolean
  readonly hasWallet?: boolean
  readonly hasNetworkTips?: boolean
}
