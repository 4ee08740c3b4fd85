import type { Microphone } from './microphone'
import type { ChannelTicket } from './types'

export interface ConnectionOptions {
  readonly profile: 'live' | 'communication'
  /** Aborts an attempt to join. */
  readonly signal: AbortSignal
  /** Returns those of the `uids` that the player hears. */
  selectHeard(uids: readonly number[]): readonly number[]
  onTokenExpiring(): void
  /** Called when the service has ended the connection. */
  onLost(reason: unknown): void
}

/** Connection to one voice channel. */
export interface VoiceConnection {
  /** Sends the sound of the microphone. Without a microphone, nothing is sent. */
  send(microphone?: Microphone): Promise<void>
  /** Call when `selectHeard` would return other players than before. */
  updateHeard(): void
  /** Returns the other players who can be heard now, with their volumes (0 to 255). */
  speakers(): readonly { readonly uid: number; readonly volume: number }[]
  renewToken(token: string): Promise<void>
  disconnect(): Promise<void>
}

/** Joins a channel. Rejects if that fails; the local service retries or calls `onLost` instead. */
export type Connect = (
  ticket: ChannelTicket,
  options: ConnectionOptions,
) => Promise<VoiceConnection>
