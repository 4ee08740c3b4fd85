export interface ChannelTicket {
  readonly token: string
  readonly channel: string
  readonly uid: number
}

export interface SoundEffect {
  /** Sounds with different ids play side by side; the same id starts anew. */
  readonly soundId: number
  /** The playable address, see `localPath`. */
  readonly filePath: string
  /** Repetitions after the first time; -1 = until stopped. */
  readonly loopCount?: number
  readonly pitch?: number
  /** -1 = left, 1 = right. */
  readonly pan?: number
  /** 100 = as recorded. */
  readonly gain?: number
  /** Milliseconds. */
  readonly startPos?: number
}

export interface MixingOptions {
  /** How often it plays; -1 = until stopped. */
  readonly cycle?: number
  /** Milliseconds. */
  readonly startPos?: number
}

export interface Speaker {
  readonly uid: number
  /** 0 to 255 */
  readonly volume: number
  /** "" for the own voice. */
  readonly channelId: string
}

/** States that `AudioMixingStateChanged` tells; music that is stopped or replaced ends in silence. */
export const MixingState = { ended: 713, failed: 714 } as const

export interface VoiceEvents {
  JoinChannelSuccess: [channel: string, uid: number]
  LeaveChannel: []
  onJoinChannelFailed: [error: unknown]
  /** The channel's token expires soon: `renewToken` keeps the connection. */
  RequestToken: []
  /** The own voice comes as a report of its own, then one of all others who are heard. */
  AudioVolumeIndication: [speakers: readonly Speaker[], totalVolume: number]
  AudioEffectFinished: [soundId: number]
  AudioMixingStateChanged: [state: number]
  /** The open microphone went away, or the phone call that held it has ended; there may be another one. */
  MicrophoneLost: []
  /** No microphone could be opened: there is none, or the app may not use it. */
  NoMicrophone: []
  Error: [error: unknown]
}

/**
 * The voice of the app: one channel at a time, and the player of effects and music, which works
 * outside a channel as well. No call rejects; what fails is told by an event.
 */
export interface VoiceEngine {
  /** Settings as JSON text; `che.audio.max_mixed_participants` limits how many others are heard. */
  setParameters(json: string): void
  setChannelProfile(profile: 'live' | 'communication'): Promise<void>
  /** Only a broadcaster can be heard. */
  setClientRole(role: 'broadcaster' | 'audience'): Promise<void>
  /** Wakes the sound of a page that was silent or in the background. */
  enableAudio(): Promise<void>

  /** Joins as a listener: the own voice is muted until `muteLocalAudioStream(false)`. */
  joinChannel(ticket: ChannelTicket): Promise<void>
  leaveChannel(): Promise<void>
  renewToken(token: string): Promise<void>

  /** Capturing and sending are two switches; both must be on to be heard. */
  enableLocalAudio(on: boolean): Promise<void>
  muteLocalAudioStream(muted: boolean): Promise<void>
  /** A phone call or the like has taken the microphone, and no other one has opened since. */
  isInterrupted(): boolean
  muteAllRemoteAudioStreams(muted: boolean): void
  /** Holds for that player until all are muted or unmuted again. */
  muteRemoteAudioStream(uid: number, muted: boolean): void
  /** Reports volumes at this interval in milliseconds; -1 = never. */
  enableAudioVolumeIndication(interval: number): void

  playEffect(effect: SoundEffect): void
  stopAllEffects(): Promise<void>
  startAudioMixing(path: string, options?: MixingOptions): void
  stopAudioMixing(): void
  /** 0 to 100 */
  adjustAudioMixingVolume(volume: number): void

  /** Listens until the returned function is called. */
  addListener<Name extends keyof VoiceEvents>(
    name: Name,
    listener: (...values: VoiceEvents[Name]) => void,
  ): () => void
}
