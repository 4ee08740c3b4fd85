export interface ChannelTicket {
  readonly token: string
  readonly channel: string
  readonly uid: number
}

export interface SoundEffect {
  /** Effects with different ids play at the same time. The same id stops the previous effect. */
  readonly soundId: number
  /** Address of the file, see `localPath`. */
  readonly filePath: string
  /** Number of repetitions after the first time; -1 = until stopped. */
  readonly loopCount?: number
  readonly pitch?: number
  /** -1 = left, 1 = right. */
  readonly pan?: number
  /** 100 = as recorded. */
  readonly gain?: number
  /** Time to skip at the start, in ms. */
  readonly startPos?: number
}

export interface MusicOptions {
  /** Number of times that the music plays; -1 = until stopped. */
  readonly cycle?: number
  /** Time to skip at the start, in ms. */
  readonly startPos?: number
}

export interface Speaker {
  readonly uid: number
  /** 0 to 255 */
  readonly volume: number
  /** "" for the player's own voice. */
  readonly channelId: string
}

/** Values of `AudioMixingStateChanged`. Music that is stopped or replaced sends no such event. */
export const MixingState = { ended: 713, failed: 714 } as const

export interface VoiceEvents {
  JoinChannelSuccess: [channel: string, uid: number]
  LeaveChannel: []
  onJoinChannelFailed: [error: unknown]
  /** The channel's token expires soon. Call `renewToken` to keep the connection. */
  RequestToken: []
  /** Sent twice per interval in a channel: for the player's own voice, and for all others heard. */
  AudioVolumeIndication: [speakers: readonly Speaker[], totalVolume: number]
  AudioEffectFinished: [soundId: number]
  AudioMixingStateChanged: [state: number]
  /** The open microphone was taken, or the call that took it is over. Try to open another one. */
  MicrophoneLost: []
  /** No microphone could be opened, e.g. because there is none or the app may not use it. */
  NoMicrophone: []
  Error: [error: unknown]
}

/**
 * Voice chat, with one channel at a time, and a player for effects and music, which also works
 * outside of channels. Promises never reject: most failures are reported by events.
 */
export interface VoiceEngine {
  /** Sets options as JSON. `che.audio.max_mixed_participants` limits how many players are heard. */
  setParameters(json: string): void
  setChannelProfile(profile: 'live' | 'communication'): Promise<void>
  /** Only a broadcaster can be heard. */
  setClientRole(role: 'broadcaster' | 'audience'): Promise<void>
  /** Starts the sound output if it isn't running, e.g. after the page was in the background. */
  enableAudio(): Promise<void>

  /** Joins as a listener: the player's own voice is muted until `muteLocalAudioStream(false)`. */
  joinChannel(ticket: ChannelTicket): Promise<void>
  leaveChannel(): Promise<void>
  renewToken(token: string): Promise<void>

  /**
   * Opens or closes the microphone, which opens only in a channel. To be heard, the player must
   * also be an unmuted broadcaster.
   */
  enableLocalAudio(on: boolean): Promise<void>
  muteLocalAudioStream(muted: boolean): Promise<void>
  /**
   * Whether the microphone was interrupted, e.g. by a phone call, and hasn't been reopened. Also
   * true if no microphone is open during a phone call.
   */
  isInterrupted(): boolean
  muteAllRemoteAudioStreams(muted: boolean): void
  /** Mutes or unmutes one player, until `muteAllRemoteAudioStreams` is called. */
  muteRemoteAudioStream(uid: number, muted: boolean): void
  /** Reports volumes at this interval, in ms; -1 = never. */
  enableAudioVolumeIndication(interval: number): void

  playEffect(effect: SoundEffect): void
  stopAllEffects(): Promise<void>
  startAudioMixing(path: string, options?: MusicOptions): void
  stopAudioMixing(): void
  /** 0 to 100 */
  adjustAudioMixingVolume(volume: number): void

  /** Calls `listener` for each event until the returned function is called. */
  addListener<Name extends keyof VoiceEvents>(
    name: Name,
    listener: (...values: VoiceEvents[Name]) => void,
  ): () => void
}
