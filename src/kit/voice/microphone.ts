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

const stopAll = (stream: MediaStream) => stream.getTracks().forEach((track) => track.stop())

const capture = async () =>
  navigator.mediaDevices.getUserMedia({
    audio: { echoCancellation: true, noiseSuppression: true, autoGainControl: true },
  })

/** Firefox measures no microphone that has another sample rate than its speaker. */
const silent = { volume: () => 0, close() {} }

const measure = (stream: MediaStream) => {
  const context = audioContext()
  const source = context.createMediaStreamSource(stream)
  const analyser = new AnalyserNode(context, { fftSize: 32768 })
  const samples = new Float32Array(analyser.fftSize)
  source.connect(analyser)
  return {
    volume() {
      analyser.getFloatTimeDomainData(samples)
      return voiceVolume(10 * Math.log10(powerOf(samples)))
    },
    close: () => source.disconnect(),
  }
}

const meter = (stream: MediaStream) => {
  try {
    return measure(stream)
  } catch (error) {
    console.warn('The level of the microphone cannot be measured:', error)
    return silent
  }
}

/** So long after the microphone fell silent it is clear whether a phone call or the player has muted it. ms */
const settling = 300

export interface Microphone {
  /** Set while the microphone is open. */
  readonly track?: MediaStreamTrack
  /** The system took it away, and no other one has opened since. */
  readonly isLost: boolean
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
  let opened: { stream: MediaStream; meter: ReturnType<typeof meter> } | undefined
  /** The newest opening whose microphone was taken away. */
  let lost: typeof request

  const isHeld = () => audioContext().state === 'interrupted'
  const lose = (own: typeof request) => {
    if (own !== request) return
    lost = own
    if (!isHeld()) onLost()
  }
  const tellLate = () => lost && lost === request && onLost()
  audioContext().addEventListener('statechange', tellLate)
  document.addEventListener('visibilitychange', tellLate)

  return {
    get track() {
      return lost ? undefined : opened?.stream.getAudioTracks()[0]
    },
    get isLost() {
      return Boolean(lost)
    },
    volume: () => opened?.meter.volume() ?? 0,
    open() {
      if (request) return request
      const own: Promise<void> = capture().then(
        (stream) => {
          // The player may answer the prompt after the microphone was closed again.
          if (request !== own) return stopAll(stream)
          opened = { stream, meter: meter(stream) }
          lost = undefined
          const [track] = stream.getAudioTracks()
          const check = () => setTimeout(() => track.muted && isHeld() && lose(own), settling)
          check()
          track.addEventListener('mute', check)
          track.addEventListener('ended', () => lose(own))
        },
        (error) => {
          if (request !== own) return
          if (isHeld()) return lose(own)
          request = undefined
          throw error
        },
      )
      return (request = own)
    },
    close() {
      request = undefined
      if (!opened) return
      stopAll(opened.stream)
      opened.meter.close()
      opened = undefined
    },
  }
}
