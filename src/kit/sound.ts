export interface SoundOptions {
  /** Number of times that the sound plays; Infinity = until stopped. */
  readonly times?: number
  /** 1 = as recorded. */
  readonly volume?: number
  readonly pitch?: number
  /** -1 = left, 1 = right. */
  readonly pan?: number
  /** Time to skip at the start, in seconds. */
  readonly from?: number
}

export interface Sound {
  stop(): void
  setVolume(volume: number): void
  /** Never rejects. "failed" = missing or broken file, or the browser still blocks sounds. */
  readonly done: Promise<'ended' | 'stopped' | 'failed'>
}

const maxCachedSeconds = 2
/** Time after which an unused output is suspended, in ms. */
const suspendDelay = 10_000
const cache = new Map<string, Promise<AudioBuffer>>()

let output: { context: AudioContext; speaker: AudioNode } | undefined

/** Number of callers that need the output now. */
let outputUses = 0
let suspendTimer: ReturnType<typeof setTimeout> | undefined
let shownAt = -Infinity
let interruptedAt = 0

/** Starts the output again. Safari may refuse that; then the next tap tries again. */
const resume = () => output?.context.resume().catch(() => {})

/** Runs the output only while it is needed, and a bit longer: even a silent output uses power. */
const resumeOrSuspend = () => {
  clearTimeout(suspendTimer)
  const state = output?.context.state
  if (outputUses && state === 'suspended') void resume()
  if (!outputUses && state === 'running')
    suspendTimer = setTimeout(() => output!.context.suspend(), suspendDelay)
}

const openOutput = () => {
  const context = new AudioContext()
  // Many sounds are played louder than recorded. The compressor keeps them from crackling.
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

/** Returns the audio output. Connect sounds to its `speaker`. */
export const soundOutput = () => (output ??= openOutput())

/** Returns the app's own audio context. The voice SDK has another one. */
export const audioContext = () => soundOutput().context

/** Keeps the output running until the returned function is called. */
export const needSound = () => {
  outputUses += 1
  resumeOrSuspend()
  return () => {
    outputUses -= 1
    resumeOrSuspend()
  }
}

/** Starts the output. Resolves with false if that fails, e.g. because the player must tap first. */
export const wakeSound = async () => {
  const context = audioContext()
  if (context.state !== 'running') {
    // Headphones may take a second to start. But an output that has never run is probably blocked
    // until the player taps: then don't wait that long.
    const startTimeout = context.currentTime ? 1000 : 150
    const timeout = new Promise((resolve) => setTimeout(resolve, startTimeout))
    await Promise.race([timeout, context.state === 'suspended' ? resume() : timeout])
  }
  return context.state === 'running'
}

/**
 * Whether the phone call that interrupted the sound is probably over: the player has returned to
 * the page, or a minute has passed. Some iPhones stay silent for good if the sound is resumed
 * during a call.
 */
const isCallOver = () =>
  // The browser may report the interruption up to a second after the player has returned.
  shownAt > interruptedAt - 1000 || performance.now() > interruptedAt + 60_000

const listen = (event: string, listener: () => void) =>
  globalThis.addEventListener?.(event, listener, { capture: true, passive: true })

// Listen to clicks, too, because screen readers send no other event.
for (const gesture of ['pointerdown', 'pointerup', 'keydown', 'click']) {
  listen(gesture, () => {
    const { state, currentTime } = output?.context ?? {}
    // Safari starts an output only on a tap. Once an output has run, it can resume without a tap.
    if (state === 'interrupted' ? isCallOver() : currentTime === 0) void resume()
    if (outputUses) resumeOrSuspend()
  })
}
listen('visibilitychange', () => {
  if (!document.hidden) shownAt = performance.now()
  if (outputUses) resumeOrSuspend()
})

const decode = async (file: Response | Blob) =>
  audioContext().decodeAudioData(await file.arrayBuffer())

const load = async (address: string) => {
  const reply = await fetch(address)
  // Don't check `reply.ok`: iPhones report status 0 for the app's own files.
  if (reply.status >= 400) throw new Error(`status ${reply.status}`)
  return decode(reply)
}

/** Returns a decoded sound. Only short ones stay in memory: longer ones would fill it. */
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

/** Plays a file, given by its address or as a `Blob`, at the same time as other sounds. */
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
    // Browsers block sounds until the player taps. An endless sound waits for that tap. Any other
    // sound fails: it belongs to an event that will be over when the player taps.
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
