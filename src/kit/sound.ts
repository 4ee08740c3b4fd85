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

const maxCachedSeconds = 2
/** ms */
const suspendDelay = 10_000
const cache = new Map<string, Promise<AudioBuffer>>()

let output: { context: AudioContext; speaker: AudioNode } | undefined

/** How many need the output now. */
let users = 0
let suspendTimer: ReturnType<typeof setTimeout> | undefined
let shownAt = -Infinity
let interruptedAt = 0

/** Safari may refuse; the next tap asks again. */
const resume = () => output?.context.resume().catch(() => {})

/** It runs while somebody needs it and for a while after that: also a silent one costs power. */
const resumeOrSuspend = () => {
  clearTimeout(suspendTimer)
  const state = output?.context.state
  if (users && state === 'suspended') void resume()
  if (!users && state === 'running')
    suspendTimer = setTimeout(() => output!.context.suspend(), suspendDelay)
}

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
  context.onstatechange = () => {
    if (context.state === 'interrupted') interruptedAt = performance.now()
    resumeOrSuspend()
  }
  return { context, speaker }
}

/** What is heard goes to its `speaker`. */
export const soundOutput = () => (output ??= openOutput())

/** The one audio context of the app. */
export const audioContext = () => soundOutput().context

/** Keeps the output running until the returned function is called. */
export const needSound = () => {
  users += 1
  resumeOrSuspend()
  return () => {
    users -= 1
    resumeOrSuspend()
  }
}

/** Browsers keep a page silent until its first tap; true when sounds can be heard. */
export const wakeSound = async () => {
  const context = audioContext()
  if (context.state !== 'running') {
    // Headphones may take a second to start. A page that was never heard most likely waits for a tap.
    const startTimeout = context.currentTime ? 1000 : 150
    const timeout = new Promise((resolve) => setTimeout(resolve, startTimeout))
    await Promise.race([timeout, context.state === 'suspended' ? resume() : timeout])
  }
  return context.state === 'running'
}

/**
 * A phone call takes the sound away, and some iPhones that are asked for it before the call has ended stay
 * silent for good: the page must have come back since, or a minute must have passed on it.
 */
const isCallOver = () =>
  // The state may be told a second late.
  shownAt > interruptedAt - 1000 || performance.now() > interruptedAt + 60_000

const listen = (event: string, listener: () => void) =>
  globalThis.addEventListener?.(event, listener, { capture: true, passive: true })

// The press of a screen reader is a mere click.
for (const gesture of ['pointerdown', 'pointerup', 'keydown', 'click']) {
  listen(gesture, () => {
    const { state, currentTime } = output?.context ?? {}
    // Safari lets an output begin only with a tap; after a rest it needs none.
    if (state === 'interrupted' ? isCallOver() : currentTime === 0) void resume()
    if (users) resumeOrSuspend()
  })
}
listen('visibilitychange', () => {
  if (!document.hidden) shownAt = performance.now()
  if (users) resumeOrSuspend()
})

const decode = async (file: Response | Blob) =>
  audioContext().decodeAudioData(await file.arrayBuffer())

const load = async (address: string) => {
  const reply = await fetch(address)
  // iPhones give sounds that they have themselves without a status.
  if (reply.status >= 400) throw new Error(`status ${reply.status}`)
  return decode(reply)
}

/** Clicks and cues are decoded once; longer sounds would only fill the memory. */
const loadCached = (address: string) => {
  const known = cache.get(address)
  if (known) return known
  const loading = load(address)
  cache.set(address, loading)
  loading.then(
    ({ duration }) => duration > maxCachedSeconds && cache.delete(address),
    () => cache.delete(address),
  )
  return loading
}

/** Plays a file, by its address or as it is, beside all others. */
export const playSound = (file: string | Blob, options: SoundOptions = {}): Sound => {
  const { times = 1, volume = 1, pitch = 1, pan = 0, from = 0 } = options
  const { context, speaker } = soundOutput()
  const volumeNode = new GainNode(context, { gain: volume })
  let source: AudioBufferSourceNode | undefined
  let stopped = false

  const play = async () => {
    const buffer = await (typeof file === 'string' ? loadCached(file) : decode(file))
    const awake = await wakeSound()
    if (stopped) return 'stopped'
    // What repeats begins with the first tap; anything else would come too late.
    if (!awake && times < Infinity) return 'failed'
    source = new AudioBufferSourceNode(context, { buffer, playbackRate: pitch, loop: times > 1 })
    source.connect(volumeNode).connect(new StereoPannerNode(context, { pan })).connect(speaker)
    const ended = new Promise((resolve) => source!.addEventListener('ended', resolve))
    const length = buffer.duration * times - from
    if (length === Infinity) source.start(0, from)
    else source.start(0, from, Math.max(length, 0))
    const release = needSound()
    await ended
    release()
    return stopped ? 'stopped' : 'ended'
  }

  return {
    stop() {
      stopped = true
      source?.stop()
    },
    setVolume: (value) => void (volumeNode.gain.value = value),
    done: play().catch((error) => {
      console.warn('A sound cannot be played:', file, error)
      return stopped ? 'stopped' : 'failed'
    }),
  }
}
