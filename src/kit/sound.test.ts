/*
 * Plays sounds through fake audio nodes and contexts, to check when the output starts, waits,
 * fails and is suspended. The sound module keeps its output, its count of users and its listeners
 * for taps at module level, so each test stubs the globals first and then imports a new copy.
 * Tests with `openSound` use fake timers: time moves only through `pass`, and a promise that
 * depends on a timer must not be awaited before that.
 */
import { afterEach, expect, it, vi } from 'vitest'

class FakeNode extends EventTarget {
  gain = { value: 1 }
  connect = (next: unknown) => next
  /**
   * Ends the sound during `start` itself, even an endless one. `playSound` must therefore listen
   * for `ended` before it starts the source, or `done` would never resolve.
   */
  start = () => this.dispatchEvent(new Event('ended'))
  stop = () => {}
}

/** Audio output that takes a moment to start, as headphones do. */
class FakeAudioContext {
  static delay = 0
  state = 'suspended'
  currentTime = 0
  onstatechange = () => {}
  set(state: string) {
    this.state = state
    this.onstatechange()
  }
  /**
   * Setting `currentTime` marks the output as one that has run: `wakeSound` then waits up to 1000
   * ms instead of 150, and a tap no longer resumes it merely for being new.
   */
  resume = vi.fn(async () => {
    await new Promise((resolve) => setTimeout(resolve, FakeAudioContext.delay))
    this.currentTime = 1
    this.set('running')
  })
  suspend = async () => this.set('suspended')
  decodeAudioData = async () => ({ duration: 1 })
}

/** Loads a new copy of the module, and opens its audio output. */
const openSound = async () => {
  vi.useFakeTimers()
  const output = new FakeAudioContext()
  // A plain function, because `new` can't call an arrow function. The object it returns replaces
  // the new instance, so the test and the module share one context.
  vi.stubGlobal('AudioContext', function () {
    return output
  })
  vi.stubGlobal('DynamicsCompressorNode', FakeNode)
  const sound = await import('./sound')
  sound.audioContext()
  return { output, ...sound }
}
const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms)

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
  // Without this, the next import would return the same module with the old output. Earlier copies
  // still hear taps, but act on their own output.
  vi.resetModules()
})

it('if the device refuses to start the output, the next tap tries again', async () => {
  const context = {
    state: 'suspended',
    currentTime: 0,
    resume: vi.fn(() => Promise.reject(new DOMException('', 'InvalidStateError'))),
  }
  vi.stubGlobal('AudioContext', function () {
    return context
  })
  vi.stubGlobal('DynamicsCompressorNode', FakeNode)
  const { wakeSound } = await import('./sound')
  expect(await wakeSound()).toBe(false)
  // Forgets the call made by `wakeSound`, so that the count below covers the tap alone.
  context.resume.mockClear()
  globalThis.dispatchEvent(new Event('pointerdown'))
  expect(context.resume).toHaveBeenCalledOnce()
})

it.each([
  [200, 'running', 1, 'ended'],
  // iPhones report status 0 for the app's own files.
  [0, 'running', 1, 'ended'],
  [404, 'running', 1, 'failed'],
  // Browsers block sounds until the player taps: looped music waits, a single sound fails.
  [200, 'suspended', 1, 'failed'],
  [200, 'suspended', Infinity, 'ended'],
])('file status %i, output %s, played %d times: the sound has %s', async (...row) => {
  const [status, state, times, end] = row
  vi.spyOn(console, 'warn').mockReturnValue()
  const context = {
    state,
    // Never settles, like a blocked output, so the 150 ms timeout in `wakeSound` decides.
    resume: () => new Promise(() => {}),
    decodeAudioData: async () => ({ duration: 1 }),
  }
  vi.stubGlobal('AudioContext', function () {
    return context
  })
  for (const name of ['DynamicsCompressor', 'Gain', 'StereoPanner', 'AudioBufferSource']) {
    vi.stubGlobal(`${name}Node`, FakeNode)
  }
  // For status 0, `ok` is false as in a real reply, so a check of `ok` in the module would fail
  // the second row.
  const reply = { status, ok: status === 200, arrayBuffer: async () => new ArrayBuffer(0) }
  vi.stubGlobal('fetch', async () => reply)
  const { playSound } = await import('./sound')
  expect(await playSound(`/static/${status}.mp3`, { times }).done).toBe(end)
})

class EndlessSource extends FakeNode {
  override start = () => true
  override stop = () => void this.dispatchEvent(new Event('ended'))
}

it('the output runs until 10 s after the last sound, and can start again at that moment', async () => {
  const { output, needSound, wakeSound, playSound } = await openSound()
  for (const name of ['Gain', 'StereoPanner']) vi.stubGlobal(`${name}Node`, FakeNode)
  vi.stubGlobal('AudioBufferSourceNode', EndlessSource)
  const leaveRoom = needSound()
  // Anything but a string is decoded directly, without `fetch` or the cache, so an object with
  // `arrayBuffer` is enough.
  const music = playSound({ arrayBuffer: async () => {} } as unknown as Blob, { times: Infinity })
  await pass(0)
  expect(output.state).toBe('running')
  leaveRoom()
  // The music counts as a user of its own, so the output outlasts the room by far more than 10 s.
  await pass(60_000)
  // The system suspends the output: the app must start it again, because the music isn't over.
  output.set('suspended')
  await pass(0)
  expect(output.state).toBe('running')
  music.stop()
  await pass(9000)
  // Taps don't keep the output running if there is nothing to play.
  globalThis.dispatchEvent(new Event('pointerdown'))
  expect(output.state).toBe('running')
  // 9 s + 1 s reaches the delay exactly. If the tap had restarted the countdown, the output would
  // still be running.
  await pass(1000)
  expect(output.state).toBe('suspended')
  expect(await Promise.race([wakeSound(), pass(10)])).toBe(true)
  // `wakeSound` doesn't register a use, so the output that it started is suspended again after 10
  // s.
  await pass(10_000)
  expect(output.state).toBe('suspended')
})

it('the app waits for a slow output only if it has run before', async () => {
  FakeAudioContext.delay = 800
  const { wakeSound } = await openSound()
  const wake = async () => {
    const woken = wakeSound()
    await pass(1000)
    return woken
  }
  // The output needs 800 ms, but the first wait ends after 150 ms. It still starts later and is
  // suspended again, so the second wait lasts up to 1000 ms and succeeds.
  expect(await wake()).toBe(false)
  await pass(20_000)
  expect(await wake()).toBe(true)
  FakeAudioContext.delay = 0
})

it.each([
  ['not during the call', undefined, 1000, false],
  ['if the page was shown again', 0, 1000, true],
  ['even if the page was shown just before the interruption was reported', 900, 1000, true],
  ['but not if the page was shown before the call', 5000, 1000, false],
  ['a minute after the interruption', undefined, 61_000, true],
  ['also with a screen reader, which only clicks', 0, 1000, true, 'click'],
])('only a tap resumes the sound that a phone call interrupted: %s', async (...row) => {
  // `backBefore` is the time in ms from the player's return to the reported interruption; 0 means
  // a return right after it, undefined none. With 900, the return is within the tolerated 1000 ms;
  // with 5000, it is too old.
  const [, backBefore, tapAfter, asks, tap = 'pointerdown'] = row
  const { output, needSound, wakeSound } = await openSound()
  needSound()
  await pass(5000)
  // This event doesn't bubble, but the module's listener on the window gets it in the capture
  // phase.
  const comeBack = () => document.dispatchEvent(new Event('visibilitychange'))
  if (backBefore) comeBack()
  await pass(backBefore ?? 0)
  output.set('interrupted')
  if (backBefore === 0) comeBack()
  output.resume.mockClear()
  // Not awaited, as its timeout needs `pass`. It must leave an interrupted output alone, although
  // `needSound` still holds a use.
  void wakeSound()
  await pass(tapAfter)
  expect(output.resume).not.toHaveBeenCalled()
  globalThis.dispatchEvent(new Event(tap))
  expect(output.resume).toHaveBeenCalledTimes(asks ? 1 : 0)
})
