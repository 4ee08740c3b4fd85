/*
 * Runs the app's program inside a happy-dom window, with time, randomness, network and audio all
 * simulated. `startPhone` builds the replacements for the browser's globals, and `compile` turns
 * the program into a function that takes them as parameters, so the app's bare names reach them
 * without changing Node's own globals. The app can start only while `clock` is being advanced,
 * which `startPhone` does itself. The `storage` map carries `localStorage` from one instance to
 * the next: it is read at the start and written back by `end`, so end one phone before starting
 * another with the same map.
 */
import { readFileSync } from 'node:fs'
import { type HTMLElement, Window } from 'happy-dom'
import { type Chance, mathOf } from './chance'
import type { Clock, Machine } from './clock'
import type { Network } from './network'

type App = typeof import('./app')

/**
 * This constructor isn't a global, so it is taken from an async function. Its functions may use
 * `await` at the top level of their code, and return a promise.
 */
const AsyncFunction = (async () => {}).constructor as new (
  ...code: string[]
) => (...globals: unknown[]) => unknown

/**
 * These names never come from the window: in the program they mean Node's own built-ins, even
 * where the window has a property of the same name.
 */
const javaScriptGlobals = new Set(
  [
    'Array ArrayBuffer Boolean DataView Error Function JSON Map Number Object Promise Proxy',
    'RangeError Reflect RegExp Set String Symbol TypeError WeakMap WeakSet constructor',
  ].flatMap((names) => names.split(' ')),
)

/** Returns the names of the browser's globals that appear in the program. */
const browserNames = (program: string, ownGlobals: object) => {
  const names = new Set(Object.keys(ownGlobals))
  const window: object = new Window()
  // Many browser functions are inherited, so the whole prototype chain is read, not just the
  // window's own properties.
  for (let part = window; part !== Object.prototype; part = Object.getPrototypeOf(part))
    for (const name of Object.getOwnPropertyNames(part))
      if (/^[A-Za-z]\w*$/.test(name) && !javaScriptGlobals.has(name)) names.add(name)
  // Words in strings or property names match too. That merely adds a parameter that the program
  // doesn't use.
  const words = new Set(program.match(/\b[A-Za-z]\w*\b/g))
  return [...names].filter((name) => words.has(name))
}

let compiled:
  { program: string; names: string[]; run: (...given: unknown[]) => unknown } | undefined

/** Compiles the app only once. Each call of `run` starts a new instance. */
const compile = (program: string, ownGlobals: object) => {
  // Only the program is compared, so the cached `names` also serve later calls. Each call must
  // therefore pass globals with the same keys.
  if (compiled?.program !== program) {
    const names = browserNames(program, ownGlobals)
    // The inner braces give the program a block of its own. Without them, a top-level `const name`
    // would clash with a parameter called `name` and be a syntax error.
    compiled = { program, names, run: new AsyncFunction(...names, `'use strict';{${program}}`) }
  }
  return compiled
}

/**
 * Returns simulated audio classes: sounds last 1.5 s, and the microphone always hears a loud voice.
 * `setSending` is called when the other players begin or cease to hear the player.
 */
const audioClasses = (machine: Machine, setSending: (isSendingVoice: boolean) => void) => {
  class AudioNode extends EventTarget {
    gain = { value: 1 }
    fftSize = 32
    connect = (next: unknown) => next
    disconnect() {}
    getFloatTimeDomainData = (samples: Float32Array) => void samples.fill(0.9)
  }
  class Source extends AudioNode {
    start() {
      // Uses the phone's timers, so a sound ends after 1500 ms of simulated time. This agrees with
      // the duration of 1.5 s that `decodeAudioData` returns.
      machine.setTimeout(() => this.stop(), 1500)
    }
    stop() {
      this.dispatchEvent(new Event('ended'))
    }
  }
  /** Simulates the audio node that sends the microphone's sound to the other players. */
  class AudioWorkletNode extends AudioNode {
    port = { postMessage() {} }
  }
  class Microphone extends AudioNode {
    constructor(readonly mediaStream: unknown) {
      super()
    }
    /**
     * Sending counts from a direct connection to the worklet node; a connection to any other node
     * leaves the state as it was.
     */
    override connect = (next: unknown) => {
      if (next instanceof AudioWorkletNode) setSending(true)
      return next
    }
    override disconnect() {
      setSending(false)
    }
  }
  class AudioContext extends EventTarget {
    audioWorklet = { addModule: async () => {} }
    state = 'running'
    currentTime = 1
    destination = new AudioNode()
    onstatechange = () => {}
    resume = async () => this.set('running')
    suspend = async () => this.set('suspended')
    /**
     * Does nothing if the state stays the same: as a context begins as `running`, a first `resume`
     * causes no event.
     */
    set(state: string) {
      if (state === this.state) return
      this.state = state
      this.onstatechange()
      this.dispatchEvent(new Event('statechange'))
    }
    decodeAudioData = async () => ({ duration: 1.5 })
    createMediaStreamSource = (stream: unknown) => new Microphone(stream)
  }
  return {
    AudioContext,
    AudioBufferSourceNode: Source,
    GainNode: AudioNode,
    StereoPannerNode: AudioNode,
    AnalyserNode: AudioNode,
    DynamicsCompressorNode: AudioNode,
    AudioWorkletNode,
  }
}

/** Returns a set to which all elements are added that listen for clicks. */
const recordTapTargets = (window: Window) => {
  const found = new WeakSet<object>()
  const { addEventListener } = window.HTMLElement.prototype
  // Must be replaced before the app runs, or earlier listeners would be missed. An element stays
  // in the set even if its listener is removed later.
  window.HTMLElement.prototype.addEventListener = function (...listener) {
    if (listener[0] === 'click') found.add(this)
    return addEventListener.apply(this, listener)
  }
  return found
}

export interface PhoneOptions {
  readonly program: string
  readonly clock: Clock
  readonly network: Network
  readonly chance: Chance
  /** Contents of `localStorage`. They remain when the app ends. */
  readonly storage: Map<string, string>
  readonly address: string
  /** Called with each error that the app logs. */
  readonly reportError: (text: string) => void
}

/** CSS variables that decide which panel is on top. The other styles are left out. */
const layers = readFileSync('src/styles/layers.css', 'utf8')
  .match(/--layer-[\w-]+: \d+;/g)!
  .join('')

/** Opens the app on a simulated phone, and waits until it has started. */
export const startPhone = async (options: PhoneOptions) => {
  const { program, clock, network, chance, storage, address, reportError } = options
  const machine = clock.machine()
  const window = new Window({ url: address, width: 390, height: 844 })
  const { document, navigator } = window
  const tapTargets = recordTapTargets(window)
  document.documentElement.setAttribute('style', layers)
  document.body.innerHTML = '<div id="frame"><div id="app"></div></div>'
  for (const [key, value] of storage) window.localStorage.setItem(key, value)

  let isSendingVoice = false
  class MediaStream {
    constructor(private readonly tracks: readonly object[]) {}
    getTracks = () => this.tracks
    getAudioTracks = () => this.tracks
  }
  const getUserMedia = async () =>
    new MediaStream([Object.assign(new EventTarget(), { stop() {} })])
  Object.defineProperties(navigator, {
    mediaDevices: { value: Object.assign(new EventTarget(), { getUserMedia }) },
    permissions: {
      value: { query: async () => Object.assign(new EventTarget(), { state: 'granted' }) },
    },
  })
  let isHidden = false
  Object.defineProperty(document, 'hidden', { get: () => isHidden })

  // Once set, errors from work that is still unfinished are no longer reported.
  let hasEnded = false
  const logError = (...parts: unknown[]) =>
    hasEnded ||
    reportError(parts.map((part) => (part instanceof Error ? part.stack : `${part}`)).join(' '))
  const { setTimeout, setInterval, clear } = machine
  const ownGlobals: Record<string, unknown> = {
    ...audioClasses(machine, (isSending) => (isSendingVoice = isSending)),
    MediaStream,
    Date: clock.date(),
    Math: mathOf(chance),
    console: { log() {}, info() {}, debug() {}, warn() {}, error: logError },
    setTimeout,
    setInterval,
    clearTimeout: clear,
    clearInterval: clear,
    requestAnimationFrame: (run: (time: number) => void) => setTimeout(() => run(clock.now), 16),
    cancelAnimationFrame: clear,
    requestIdleCallback: (run: () => void) => setTimeout(run, 50),
    performance: { now: () => clock.now, mark() {}, measure() {} },
    fetch: network.fetchFor(machine),
    WebSocket: network.socketFor(machine),
    queueMicrotask,
    crypto: {
      // Cuts off the leading "0.": a chance of 0.4821 gives "4821".
      randomUUID: () => `${chance()}`.slice(2),
      getRandomValues: (list: Uint8Array) => list.map(() => chance() * 256),
    },
    importMeta: { url: address },
    ontouchstart: null,
  }
  // The app may also write `window.setTimeout`, which must reach the same replacement as the bare
  // name.
  Object.assign(window, ownGlobals)
  const globals: Record<string, unknown> = {
    ...ownGlobals,
    globalThis: window,
    window,
    self: window,
  }
  const { names, run } = compile(program, globals)
  // Replacements take precedence over the window. `in` is used because a replacement may be null,
  // as `ontouchstart` is. Values are read once, before the program runs.
  const valueOf = (name: string) =>
    name in globals ? globals[name] : (window as never as Record<string, unknown>)[name]

  const end = async () => {
    hasEnded = true
    machine.end()
    // Cleared first, so that keys which the app has removed don't come back. The copy must be made
    // before the window closes.
    storage.clear()
    for (let i = 0; i < window.localStorage.length; i++) {
      const key = window.localStorage.key(i)!
      storage.set(key, window.localStorage.getItem(key)!)
    }
    network.dropSockets()
    await window.happyDOM.close()
  }

  let app: App | undefined
  const loading = (run(...names.map(valueOf)) as Promise<App>).then((it) => (app = it))
  loading.catch(logError)
  // Waits for up to 200 × 50 ms, i.e. 10 s of simulated time. If the program fails, `logError`
  // reports the cause, and the error below follows when the tries are used up.
  for (let tries = 0; !app && tries < 200; tries++) await clock.pass(50)
  if (!app) throw new Error('the app did not start')

  return {
    window,
    document,
    machine,
    app,
    game: app.useGame(),
    // A submit button works through its form, so it may have no click listener of its own.
    takesTaps: (element: HTMLElement) =>
      tapTargets.has(element) || element.getAttribute('type') === 'submit',
    get address() {
      return window.location.href
    },
    // A getter, because the variable changes while the app runs; a plain property would keep the
    // value from the start.
    get isSendingVoice() {
      return isSendingVoice
    },
    /** Sends the app to the background, or brings it back. */
    async setHidden(hidden: boolean) {
      // Set before the event, since listeners read `document.hidden` when it arrives.
      isHidden = hidden
      document.dispatchEvent(new window.Event('visibilitychange'))
      await clock.pass(1)
    },
    /** Ends the app without warning, as the phone's system does. */
    end,
  }
}

export type Phone = Awaited<ReturnType<typeof startPhone>>
