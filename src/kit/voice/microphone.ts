import { audioContext } from '../sound'

/** Converts decibels to a volume from 0 to 255. Noise in a quiet room is 0. */
export const voiceVolume = (decibels: number) =>
  Math.round(Math.min(Math.max((decibels + 50) / 40, 0), 1) * 255)

/** Returns the mean of the squared samples. */
export const powerOf = (samples: Float32Array | Int16Array) => {
  let sum = 0
  for (const sample of samples) sum += sample * sample
  return sum / samples.length
}

const capture = async () =>
  navigator.mediaDevices.getUserMedia({
    audio: { echoCancellation: true, noiseSuppression: true, autoGainControl: true },
  })

/**
 * Used if a microphone can't be measured, e.g. in Firefox if its sample rate differs from the
 * speaker's. The power isn't 0, because that would mean a broken microphone.
 */
const fallbackMeter = { power: () => Number.EPSILON, close() {} }

const measure = (stream: MediaStream) => {
  const context = audioContext()
  const source = context.createMediaStreamSource(stream)
  const analyser = new AnalyserNode(context, { fftSize: 32768 })
  const samples = new Float32Array(analyser.fftSize)
  source.connect(analyser)
  return {
    power() {
      analyser.getFloatTimeDomainData(samples)
      return powerOf(samples)
    },
    close: () => source.disconnect(),
  }
}

const createMeter = (stream: MediaStream) => {
  try {
    return measure(stream)
  } catch (error) {
    console.warn('The level of the microphone cannot be measured:', error)
    return fallbackMeter
  }
}

/**
 * Delay between opening a microphone and checking whether a phone call mutes it, in ms. Before
 * that, some microphones are muted even without a call.
 */
const muteCheckDelay = 300
/**
 * Time within which a phone call both mutes the microphone and interrupts the sound, in ms. If the
 * microphone was muted earlier, the player did that, not the call.
 */
const callMuteWindow = 1000
/** Delay before checking the microphone for silence, in ms: its level is a mean of up to 2 s. */
const silenceCheckDelay = 2100

export interface Microphone {
  /** Undefined if no microphone is open, or if the open one was lost. */
  readonly track?: MediaStreamTrack
  /**
   * Whether the microphone was interrupted, e.g. by a phone call, and hasn't been reopened. Also
   * true if no microphone is open during a phone call.
   */
  readonly isInterrupted: boolean
  /** Returns the loudness, from 0 to 255. */
  volume(): number
  /** Asks for the permission if necessary. Rejects if opening fails, except during a phone call. */
  open(): Promise<void>
  close(): void
}

/**
 * Calls `onLost` when the system has taken the open microphone, or when the microphone stays silent
 * after a phone call. If a call takes the microphone, `onLost` is normally called after the call,
 * because no microphone can be opened earlier.
 */
export const createMicrophone = (onLost: () => void): Microphone => {
  let request: Promise<void> | undefined
  let opened: { track: MediaStreamTrack; meter: ReturnType<typeof createMeter> } | undefined
  /** The `request` whose microphone was taken; undefined after another microphone was opened. */
  let lostRequest: typeof request
  let mutedAt = -Infinity

  const isSoundInterrupted = () => audioContext().state === 'interrupted'
  const markLost = () => {
    lostRequest = request
    if (!isSoundInterrupted()) onLost()
  }
  const checkMuted = () => opened?.track.muted && isSoundInterrupted() && markLost()
  const reportLost = () => lostRequest && lostRequest === request && onLost()
  /** Detects a microphone that a call has broken: it claims to work, but sends not even noise. */
  const checkSilence = () => {
    // Nothing can be measured while the sound is interrupted; `onSoundState` tries again later.
    if (audioContext().state !== 'running') return
    const last = opened
    const isDead = () => last && last === opened && !last.track.muted && !last.meter.power()
    setTimeout(() => isDead() && markLost(), silenceCheckDelay)
  }
  const onSoundState = () => {
    // Check at once whether a phone call that begins mutes the microphone: timers may sleep during
    // the call. If the player had muted the microphone before the call, it isn't lost.
    if (isSoundInterrupted()) return performance.now() < mutedAt + callMuteWindow && checkMuted()
    reportLost()
    checkSilence()
    opened?.track.addEventListener('unmute', checkSilence, { once: true })
  }
  audioContext().addEventListener('statechange', onSoundState)
  document.addEventListener('visibilitychange', reportLost)

  return {
    get track() {
      return lostRequest ? undefined : opened?.track
    },
    get isInterrupted() {
      // An open microphone doesn't count as interrupted if only the sound output is: the microphone
      // may work while the output waits for a tap.
      return Boolean(lostRequest) || (!opened && isSoundInterrupted())
    },
    volume: () => (opened ? voiceVolume(10 * Math.log10(opened.meter.power())) : 0),
    open() {
      if (request) return request
      const own: Promise<void> = capture().then(
        (stream) => {
          const [track] = stream.getAudioTracks()
          // The microphone may have been closed before the player allowed it.
          if (request !== own) return track.stop()
          opened = { track, meter: createMeter(stream) }
          lostRequest = undefined
          setTimeout(checkMuted, muteCheckDelay)
          track.addEventListener('mute', () => {
            mutedAt = performance.now()
            checkMuted()
          })
          track.addEventListener('ended', () => request === own && markLost())
        },
        (error) => {
          if (request !== own) return
          if (isSoundInterrupted()) return markLost()
          request = undefined
          throw error
        },
      )
      return (request = own)
    },
    close() {
      request = undefined
      if (!opened) return
      opened.track.stop()
      opened.meter.close()
      opened = undefined
    },
  }
}
