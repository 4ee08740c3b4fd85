import { audioContext } from '../sound'

/** Loudness of a voice as 0 to 255; the noise of a quiet room is 0. */
export const voiceVolume = (decibels: number) =>
  Math.round(Math.min(Math.max((decibels + 50) / 40, 0), 1) * 255)

/** Mean of the squares. */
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
 * Firefox measures no microphone that has another sample rate than its speaker. Nearly nothing comes from it
 * then, but not 0: that means a dead one.
 */
const unmeasured = { power: () => Number.EPSILON, close() {} }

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
    return unmeasured
  }
}

/** So long after its opening a microphone is mute only if something holds it. ms */
const muteCheckDelay = 300
/** A phone call mutes the microphone and takes the sound, in any order, within that time. ms */
const callMuteWindow = 1000
/** The level covers up to two seconds. ms */
const levelWindow = 2100

export interface Microphone {
  /** Set while the microphone is open. */
  readonly track?: MediaStreamTrack
  /** The system took it away, or a phone call lets none open, and no other one has opened since. */
  readonly isInterrupted: boolean
  /** 0 to 255 */
  volume(): number
  /** Asks for the permission when need be; rejects without a microphone. */
  open(): Promise<void>
  close(): void
}

/**
 * `onLost` tells that the system took the open microphone away. One that a phone call holds is lost with the
 * end of the call: until then no other one opens, and afterwards it stays dead, whatever it says.
 */
export const createMicrophone = (onLost: () => void): Microphone => {
  let request: Promise<void> | undefined
  let opened: { track: MediaStreamTrack; meter: ReturnType<typeof createMeter> } | undefined
  /** The newest opening whose microphone was taken away. */
  let lost: typeof request
  let mutedAt = -Infinity

  const isSoundInterrupted = () => audioContext().state === 'interrupted'
  const markLost = () => {
    lost = request
    if (!isSoundInterrupted()) onLost()
  }
  const checkMuted = () => opened?.track.muted && isSoundInterrupted() && markLost()
  const reportLost = () => lost && lost === request && onLost()
  /** Some are dead though they claim to be well: not even noise comes from them. */
  const checkSilence = () => {
    // Without the sound nothing is measured; it tells when it runs.
    if (audioContext().state !== 'running') return
    const last = opened
    const isDead = () => last && last === opened && !last.track.muted && !last.meter.power()
    setTimeout(() => isDead() && markLost(), levelWindow)
  }
  const onSoundState = () => {
    // Timers may sleep through a whole call. Whoever had muted his headphones before it stays mute.
    if (isSoundInterrupted()) return performance.now() < mutedAt + callMuteWindow && checkMuted()
    reportLost()
    checkSilence()
    opened?.track.addEventListener('unmute', checkSilence, { once: true })
  }
  audioContext().addEventListener('statechange', onSoundState)
  document.addEventListener('visibilitychange', reportLost)

  return {
    get track() {
      return lost ? undefined : opened?.track
    },
    get isInterrupted() {
      // The sound may wait for a tap while a new microphone works.
      return Boolean(lost) || (!opened && isSoundInterrupted())
    },
    volume: () => (opened ? voiceVolume(10 * Math.log10(opened.meter.power())) : 0),
    open() {
      if (request) return request
      const own: Promise<void> = capture().then(
        (stream) => {
          const [track] = stream.getAudioTracks()
          // The player may answer the prompt after the microphone was closed again.
          if (request !== own) return track.stop()
          opened = { track, meter: createMeter(stream) }
          lost = undefined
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
