import { createEvents } from '../events'
import { needSound, wakeSound } from '../sound'
import { effectPlayer } from './effects'
import type { Dial, LineOptions, VoiceLine } from './line'
import { createMicrophone } from './microphone'
import type { ChannelTicket, VoiceEngine, VoiceEvents } from './types'

interface Call {
  readonly ticket: ChannelTicket
  readonly attempt: AbortController
  readonly connecting: Promise<VoiceLine>
  readonly releaseSound: () => void
  /** Set once the channel is joined. */
  line?: VoiceLine
}

/** The rules that hold for every voice service; `dial` connects to one. */
export const createEngine = (dial: Dial): VoiceEngine => {
  const { on, emit } = createEvents<VoiceEvents>()
  let call: Call | undefined
  let left: Promise<void> = Promise.resolve()
  let profile: LineOptions['profile'] = 'live'
  let broadcaster = true
  let capturing = false
  let muted = true
  let othersMuted = false
  const mutedOne = new Map<number, boolean>()
  let mostVoices = Infinity
  let reports: ReturnType<typeof setInterval> | undefined

  const microphone = createMicrophone(() => {
    void applyMicrophone(false)
    emit('MicrophoneLost')
  })
  const speaking = () => Boolean(capturing && !muted && broadcaster && microphone.track)

  const applyMicrophone = async (capture = capturing) => {
    capturing = capture
    try {
      if (capturing && call?.line) await microphone.open()
      else microphone.close()
      await call?.line?.send(speaking() ? microphone : undefined)
    } catch (error) {
      emit('Error', error)
      // Several calls may have waited for the same microphone.
      if (!capturing || microphone.track) return
      capturing = false
      emit('NoMicrophone')
    }
  }

  const heard = (uids: readonly number[]) =>
    uids.filter((uid) => !(mutedOne.get(uid) ?? othersMuted)).slice(0, mostVoices)

  const report = () => {
    if (!call?.line) return
    const { uid, channel } = call.ticket
    const volume = speaking() ? microphone.volume() : 0
    emit('AudioVolumeIndication', [{ uid, volume, channelId: '' }], volume)
    const others = call.line.speakers().map((other) => ({ ...other, channelId: channel }))
    emit('AudioVolumeIndication', others, Math.max(0, ...others.map((other) => other.volume)))
  }

  const end = async ({ attempt, connecting }: Call) => {
    attempt.abort()
    const line = await connecting.catch(() => undefined)
    if (!line) return
    await line.hangUp().catch((error) => emit('Error', error))
    emit('LeaveChannel')
  }

  const leaveChannel = () => {
    if (call) {
      const last = call
      call = undefined
      last.releaseSound()
      void applyMicrophone(false)
      left = end(last)
    }
    return left
  }

  const joinChannel = async (ticket: ChannelTicket) => {
    const free = leaveChannel()
    muted = true
    const attempt = new AbortController()
    const connecting = free.then(() => {
      attempt.signal.throwIfAborted()
      return dial(ticket, {
        profile,
        signal: attempt.signal,
        heard,
        onTokenExpiring: () => emit('RequestToken'),
        onLost: (reason) => {
          if (call !== own) return
          emit('Error', reason)
          void leaveChannel()
        },
      })
    })
    const own: Call = (call = { ticket, attempt, connecting, releaseSound: needSound() })
    try {
      const line = await connecting
      if (call !== own) return
      own.line = line
      emit('JoinChannelSuccess', ticket.channel, ticket.uid)
      await applyMicrophone()
    } catch (error) {
      if (call !== own) return
      call = undefined
      own.releaseSound()
      emit('onJoinChannelFailed', error)
    }
  }

  return {
    ...effectPlayer(emit),
    setParameters(json) {
      mostVoices = JSON.parse(json)['che.audio.max_mixed_participants'] ?? mostVoices
      call?.line?.tune()
    },
    async setChannelProfile(value) {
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
      await call?.line?.renewToken(token).catch((error) => emit('Error', error))
    },
    enableLocalAudio: (on) => applyMicrophone(on),
    isInterrupted: () => microphone.isInterrupted,
    muteLocalAudioStream(on) {
      muted = on
      return applyMicrophone()
    },
    muteAllRemoteAudioStreams(on) {
      othersMuted = on
      mutedOne.clear()
      call?.line?.tune()
    },
    muteRemoteAudioStream(uid, on) {
      mutedOne.set(uid, on)
      call?.line?.tune()
    },
    enableAudioVolumeIndication(interval) {
      clearInterval(reports)
      reports = interval > 0 ? setInterval(report, interval) : undefined
    },
    addListener: on,
  }
}
