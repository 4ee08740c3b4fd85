import type { Microphone } from './microphone'
import type { ChannelTicket } from './types'

export interface LineOptions {
  readonly profile: 'live' | 'communication'
  /** Ends an attempt that still goes on. */
  readonly signal: AbortSignal
  /** Picks those whom the player hears. */
  heard(uids: readonly number[]): readonly number[]
  onTokenExpiring(): void
  /** The service ended the connection. */
  onLost(reason: unknown): void
}

/** The connection to one voice channel. */
export interface VoiceLine {
  /** Sends the open microphone, or nothing. */
  send(microphone?: Microphone): Promise<void>
  /** Asks `heard` again. */
  tune(): void
  /** Volumes (0 to 255) of the others who are heard. */
  speakers(): readonly { readonly uid: number; readonly volume: number }[]
  renewToken(token: string): Promise<void>
  hangUp(): Promise<void>
}

/** Joins a channel; rejects when that fails. */
export type Dial = (ticket: ChannelTicket, options: LineOptions) => Promise<VoiceLine>
