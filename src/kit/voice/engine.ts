/*
 * Keeps at most one channel session and turns the app's calls into actions on its connection and
 * on the microphone. Role, mute and capture settings live outside the session, and
 * `applyMicrophone` derives from them whether the microphone is open and whether its sound is
 * sent. Joining first leaves the current channel and waits until that is done. A join that resumes
 * after waiting compares its own session with `session` and stops if another has replaced it, so
 * `session` must change before the slow steps begin.
 */
import { createEvents } from '../events'
import { needSound, wakeSound } from '../sound'
import { effectPlayer } from './effects'
import type { Connect, ConnectionOptions, VoiceConnection } from './connection'
import { createMicrophone } from './microphone'
import type { ChannelTicket, VoiceEngine, VoiceEvents } from './types'

interface ChannelSession {
  readonly ticket: ChannelTicket
  readonly attempt: AbortController
  readonly connecting: Promise<VoiceConnection>
  readonly releaseSound: () => void
  /** Undefined until the channel is joined. */
  connection?: VoiceConnection
}

/** Creates the engine for any voice service. `connect` joins a channel of that service. */
export const createEngine = (connect: Connect): VoiceEngine => {
  const { on, emit } = createEvents<VoiceEvents>()
  let session: ChannelSession | undefined
  // Settles once the channel left last is disconnected; the next join waits for it.
  let leaving: Promise<void> = Promise.resolve()
  let profile: ConnectionOptions['profile'] = 'live'
  let broadcaster = true
  let capturing = false
  let muted = true
  let othersMuted = false
  // An entry overrides `othersMuted` in both directions; players without one follow it.
  const mutedPlayers = new Map<number, boolean>()
  let maxVoices = Infinity
  let reportTimer: ReturnType<typeof setInterval> | undefined

  const microphone = createMicrophone(() => {
    void applyMicrophone(false)
    emit('MicrophoneLost')
  })
  const isSpeaking = () => Boolean(capturing && !muted && broadcaster && microphone.track)

  const applyMicrophone = async (capture = capturing) => {
    capturing = capture
    try {
      // Without a connection the microphone is closed, but `capturing` stays set, so the call
      // after a successful join opens it.
      if (capturing && session?.connection) await microphone.open()
      else microphone.close()
      await session?.connection?.send(isSpeaking() ? microphone : undefined)
    } catch (error) {
      emit('Error', error)
      // Report a missing microphone only once, even if several calls of `applyMicrophone` fail.
      if (!capturing || microphone.track) return
      // Cleared before the event, so that a second failing call returns at the check above.
      capturing = false
      emit('NoMicrophone')
    }
  }

  // Keeps the order of `uids`, so the limit drops the last ones. With `othersMuted` true and the
  // entry 7 = false, [5, 7] becomes [7].
  const selectHeard = (uids: readonly number[]) =>
    uids.filter((uid) => !(mutedPlayers.get(uid) ?? othersMuted)).slice(0, maxVoices)

  const report = () => {
    if (!session?.connection) return
    const { uid, channel } = session.ticket
    const volume = isSpeaking() ? microphone.volume() : 0
    emit('AudioVolumeIndication', [{ uid, volume, channelId: '' }], volume)
    const others = session.connection.speakers().map((other) => ({ ...other, channelId: channel }))
    // The 0 covers a channel where nobody is heard: `Math.max` without values returns -Infinity.
    emit('AudioVolumeIndication', others, Math.max(0, ...others.map((other) => other.volume)))
  }

  const end = async ({ attempt, connecting }: ChannelSession) => {
    // Aborting may come too late to stop the attempt, so a connection that is still made gets
    // disconnected. A failed attempt ends without `LeaveChannel`.
    attempt.abort()
    const connection = await connecting.catch(() => undefined)
    if (!connection) return
    await connection.disconnect().catch((error) => emit('Error', error))
    emit('LeaveChannel')
  }

  const leaveChannel = () => {
    if (session) {
      const previous = session
      session = undefined
      previous.releaseSound()
      void applyMicrophone(false)
      leaving = end(previous)
    }
    return leaving
  }

  const joinChannel = async (ticket: ChannelTicket) => {
    const untilLeft = leaveChannel()
    muted = true
    const attempt = new AbortController()
    const connecting = untilLeft.then(() => {
      // A join that was left while waiting for the previous channel never connects.
      attempt.signal.throwIfAborted()
      return connect(ticket, {
        profile,
        signal: attempt.signal,
        selectHeard,
        onTokenExpiring: () => emit('RequestToken'),
        onLost: (reason) => {
          if (session !== own) return
          emit('Error', reason)
          void leaveChannel()
        },
      })
    })
    // Set before the first `await`, so a leave during the attempt can find and abort it.
    const own: ChannelSession = (session = {
      ticket,
      attempt,
      connecting,
      releaseSound: needSound(),
    })
    try {
      const connection = await connecting
      if (session !== own) return
      own.connection = connection
      emit('JoinChannelSuccess', ticket.channel, ticket.uid)
      await applyMicrophone()
    } catch (error) {
      if (session !== own) return
      session = undefined
      own.releaseSound()
      emit('onJoinChannelFailed', error)
    }
  }

  return {
    ...effectPlayer(emit),
    setParameters(json) {
      maxVoices = JSON.parse(json)['che.audio.max_mixed_participants'] ?? maxVoices
      session?.connection?.updateHeard()
    },
    async setChannelProfile(value) {
      // Read when connecting, so a change applies from the next join.
      profile = value
    },
    async setClientRole(role) {
      broadcaster = role === 'broadcaster'
      await applyMicrophone()
    },
    async enableAudio() {
      await wakeSound()
    },
    joinChannel,
    leaveChannel,
    async renewToken(token) {
      await session?.connection?.renewToken(token).catch((error) => emit('Error', error))
    },
    enableLocalAudio: (on) => applyMicrophone(on),
    isInterrupted: () => microphone.isInterrupted,
    muteLocalAudioStream(on) {
      muted = on
      return applyMicrophone()
    },
    muteAllRemoteAudioStreams(on) {
      othersMuted = on
      mutedPlayers.clear()
      session?.connection?.updateHeard()
    },
    muteRemoteAudioStream(uid, on) {
      mutedPlayers.set(uid, on)
      session?.connection?.updateHeard()
    },
    enableAudioVolumeIndication(interval) {
      clearInterval(reportTimer)
      reportTimer = interval > 0 ? setInterval(report, interval) : undefined
    },
    addListener: on,
  }
}
