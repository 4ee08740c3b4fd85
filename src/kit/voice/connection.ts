import type { Microphone } from './microphone'
import type { ChannelTicket } from './types'

export interface ConnectionOptions {
  readonly profile: 'live' | 'communication'
  /** Ends an attempt that still goes on. */
  readonly signal: AbortSignal
  /** Picks those whom the player hears. */
  selectHeard(uids: readonly number[]): readonly number[]
  onTokenExpiring(): void
  /** The service ended the connection. */
  onLost(reason: unknown): void
}

/** The connection to one voice channel. */
export interface VoiceConnection {
  /** Sends the open microphone, or nothing. */
  send(microphone?: Microphone): Promise<void>
  /** Asks `heard` again. */
  updateHeard(): void
  /** Volumes (0 to 255) of the others who are heard. */
  speakers(): readonly { readonly uid: number; readonly volume: number }[]
  renewToken(token: string): Promise<void>
  disconnect(): Promise<void>
}

/** Joins a channel; rejects when that fails. */
export type Connect = (
  ticket: ChannelTicket,
  options: ConnectionOptions,
) => Promise<VoiceConnection>
