export interface SoundOptions {
  /** How often it plays; Infinity until stopped. */
  readonly times?: number
  /** 1 = as recorded. */
  readonly volume?: number
  readonly pitch?: number
  /** -1 = left, 1 = right. */
  readonly pan?: number
  /** Seconds to skip at the start. */
  readonly from?: number
}

export interface Sound {
  stop(): void
  setVolume(volume: number): void
  /** Never rejects: a sound that is missing, broken or not allowed yet has "failed". */
  readonly done: Promise<'ended' | 'stopped' | 'failed'>
}

const keptSeconds = 2
const kept = new Map<string, Promise<AudioBuffer>>()

let output: { context: AudioContext; speaker: AudioNode } | undefined

const openOutput = () => {
  const context = new AudioContext()
  // Many sounds are asked for louder than recorded; this keeps them from crackling.
  const speaker = new DynamicsCompressorNode(context, {
    threshold: -2,
    knee: 0,
    ratio: 20,
    attack: 0.002,
    release: 0.1,
  })
  speaker.connect(context.destination)
  return { context, speaker }
}

/** What is heard goes to its `speaker`. */
export const soundOutput = () => (output ??= openOutput())

/** The one audio context of the app. */
export const audioContext = () => soundOutput().context

/** Browsers keep a page silent until its first tap; true when sounds can be heard. */
export const wakeSound = async () => {
  const context = audioContext()
  if (context.state !== 'running') {
    // Safari may refuse; the next tap asks again.
    const woken = context.resume().catch(() => {})
    await Promise.race([woken, new Promise((resolve) => setTimeout(resolve, 150))])
  }
  return context.state === 'running'
}

for (const gesture of ['pointerdown', 'pointerup', 'keydown']) {
  globalThis.addEventListener?.(
    gesture,
    () => {
      if (output && output.context.state !== 'running') output.context.resume().catch(() => {})
    },
    { capture: true, passive: true },
  )
}

const decode = async (file: Response | Blob) =>
  audioContext().decodeAudioData(await file.arrayBuffer())

const load = async (address: string) => {
  const reply = await fetch(address)
  // iPhones give sounds that they have themselves without a status.
  if (reply.status >= 400) throw new Error(`status ${reply.status}`)
  return decode(reply)
}

/** Clicks and cues are decoded once; longer sounds would only fill the memory. */
const decoded = (address: string) => {
  const known = kept.get(address)
  if (known) return known
  const loading = load(address)
  kept.set(address, loading)
  loading.then(
    ({ duration }) => duration > keptSeconds && kept.delete(address),
    () => kept.delete(address),
  )
  return loading
}

/** Plays a file, by its address or as it is, beside all others. */
export const playSound = (file: string | Blob, options: SoundOptions = {}): Sound => {
  const { times = 1, volume = 1, pitch = 1, pan = 0, from = 0 } = options
  const { context, speaker } = soundOutput()
  const loudness = new GainNode(context, { gain: volume })
  let source: AudioBufferSourceNode | undefined
  let stopped = false

  const play = async () => {
    const buffer = await (typeof file === 'string' ? decoded(file) : decode(file))
    const awake = await wakeSound()
    if (stopped) return 'stopped'
    // What repeats begins with the first tap; anything else would come too late.
    if (!awake && times < Infinity) return 'failed'
    source = new AudioBufferSourceNode(context, { buffer, playbackRate: pitch, loop: times > 1 })
    source.connect(loudness).connect(new StereoPannerNode(context, { pan })).connect(speaker)
    const ended = new Promise((resolve) => source!.addEventListener('ended', resolve))
    const length = buffer.duration * times - from
    if (length === Infinity) source.start(0, from)
    else source.start(0, from, Math.max(length, 0))
    await ended
    return stopped ? 'stopped' : 'ended'
  }

  return {
    stop() {
      stopped = true
      source?.stop()
    },
    setVolume: (value) => void (loudness.gain.value = value),
    done: play().catch((error) => {
      console.warn('A sound cannot be played:', file, error)
      return stopped ? 'stopped' : 'failed'
    }),
  }
}
