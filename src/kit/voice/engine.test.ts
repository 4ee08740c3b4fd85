/*
 * Tests the voice engine with a simulated connection, microphone and audio context. `connect` logs
 * joins and leaves, `getUserMedia` waits until a test calls `answerPrompt`, and `level` sets what
 * an analyser measures. To simulate a phone call, the tests change the state of the context and
 * the track and dispatch the matching events in varying order. `beforeEach` resets the counters
 * and the level but not the state of the context, so a test that interrupts the sound must set it
 * to "running" again.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { createVoiceEngine } from '.'
import { createEngine } from './engine'
import type { Connect, ConnectionOptions } from './connection'

const sound = vi.hoisted(() => ({
  needs: 0,
  context: Object.assign(new EventTarget(), {
    state: 'running',
    createMediaStreamSource: () => ({ connect: () => {}, disconnect: () => {} }),
  }),
}))
vi.mock('../sound', () => ({
  audioContext: () => sound.context,
  // Each call adds one need for sound and returns the function that takes it back.
  needSound: () => (sound.needs++, () => sound.needs--),
}))

const ticket = { token: 'token', channel: '8264', uid: 1 }
const log: string[] = []
let options: ConnectionOptions
let sending: boolean
let answerPrompt: () => void
let open: number
let track: EventTarget & { muted?: boolean }
let permission: boolean
/** Value of the microphone's samples; 0 = silence. */
let level: number

/** Connects to a voice service that takes a moment to join and to leave. */
const connect: Connect = async ({ channel }, given) => {
  // Lets a test call `selectHeard` of the latest connection.
  options = given
  await new Promise((resolve) => setTimeout(resolve))
  // An abort during the wait rejects here, so such a join never reaches the log.
  given.signal.throwIfAborted()
  log.push(`join ${channel}`)
  return {
    send: async (microphone) => void (sending = Boolean(microphone)),
    updateHeard: () => {},
    speakers: () => [],
    renewToken: async () => {},
    disconnect: async () => {
      await new Promise((resolve) => setTimeout(resolve))
      log.push(`leave ${channel}`)
    },
  }
}

beforeEach(() => {
  log.length = 0
  sound.needs = 0
  sending = false
  open = 0
  permission = true
  level = 0.01
  vi.stubGlobal(
    'AnalyserNode',
    class {
      fftSize = 8
      getFloatTimeDomainData = (samples: Float32Array) => samples.fill(level)
    },
  )
  vi.stubGlobal('navigator', {
    mediaDevices: {
      getUserMedia: () =>
        new Promise((resolve, reject) => {
          // Each request replaces this function, so only the latest prompt can be answered.
          // `permission` is read at the answer, not when the prompt opens.
          answerPrompt = () => {
            if (!permission) return reject(new DOMException('', 'NotAllowedError'))
            open++
            // `open` counts the microphones that haven't been stopped. One that is left open keeps
            // it above 0, and one that is stopped twice makes it negative.
            track = Object.assign(new EventTarget(), { stop: () => open-- })
            resolve({ getTracks: () => [track], getAudioTracks: () => [track] })
          }
        }),
    },
  })
})

/**
 * Browsers don't send this event when a page calls `stop`, so it stands for a microphone that
 * ended by itself.
 */
const endTrack = () => track.dispatchEvent(new Event('ended'))

test('all callers get the same voice engine', async () => {
  const [first, second] = await Promise.all([createVoiceEngine(''), createVoiceEngine('')])
  expect(first).toBe(second)
})

test.each([
  { capture: true, muted: false, role: 'broadcaster', heard: true },
  { capture: true, muted: true, role: 'broadcaster', heard: false },
  { capture: false, muted: false, role: 'broadcaster', heard: false },
  { capture: true, muted: false, role: 'audience', heard: false },
] as const)(
  'microphone on: $capture, muted: $muted, role: $role; the player is heard: $heard',
  async ({ capture, muted, role, heard }) => {
    const engine = createEngine(connect)
    await engine.joinChannel(ticket)
    void engine.setClientRole(role)
    const captured = engine.enableLocalAudio(capture)
    if (capture) answerPrompt()
    await captured
    await engine.muteLocalAudioStream(muted)
    expect(sending).toBe(heard)
    await engine.leaveChannel()
    expect(open).toBe(0)
  },
)

test('a microphone that was closed stays closed if the player allows it later', async () => {
  const engine = createEngine(connect)
  await engine.joinChannel(ticket)
  void engine.muteLocalAudioStream(false)
  // The prompt is still open while the microphone is closed again. The answer then opens a track,
  // which must be stopped at once to bring `open` from 1 back to 0.
  const late = engine.enableLocalAudio(true)
  await engine.enableLocalAudio(false)
  answerPrompt()
  await late
  expect({ open, sending }).toEqual({ open: 0, sending: false })
})

test('reports each lost microphone once, and that no other one can be opened', async () => {
  const engine = createEngine(connect)
  engine.addListener('MicrophoneLost', () => log.push('lost'))
  engine.addListener('NoMicrophone', () => log.push('none'))
  await engine.joinChannel(ticket)
  const speak = async () => {
    const opened = [engine.enableLocalAudio(true), engine.muteLocalAudioStream(false)]
    answerPrompt()
    await Promise.all(opened)
    return sending
  }
  expect(await speak()).toBe(true)
  // Sending has to stop synchronously, because nothing is awaited before the next check.
  endTrack()
  expect(sending).toBe(false)
  expect(await speak()).toBe(true)
  endTrack()
  // The third attempt is refused, which adds "none" to the log but no third "lost".
  permission = false
  expect(await speak()).toBe(false)
  expect(log).toEqual(['join 8264', 'lost', 'lost', 'none'])
})

const setSound = (state: string) => {
  sound.context.state = state
  sound.context.dispatchEvent(new Event('statechange'))
}
const mute = (muted = true) => {
  track.muted = muted
  track.dispatchEvent(new Event(muted ? 'mute' : 'unmute'))
}

test.each([
  ['the call mutes it', () => (mute(), setSound('interrupted')), ['lost']],
  ['the call closes it', () => (setSound('interrupted'), endTrack()), ['lost']],
  ['the call keeps it from opening', undefined, ['lost']],
  ['not without a call, e.g. if the headphones are muted', () => mute(), []],
])('a lost microphone is reported at the end of a phone call: %s', async (_, ring, told) => {
  const engine = createEngine(connect)
  await engine.joinChannel(ticket)
  log.length = 0
  engine.addListener('MicrophoneLost', () => log.push('lost'))
  engine.addListener('NoMicrophone', () => log.push('none'))
  // Goes through one call, from opening the microphone to the end of the call, and returns what
  // was logged after it. With `closes`, the microphone is closed during the call, and then no loss
  // may be reported.
  const takeCall = async (closes: boolean) => {
    // A row without `ring` has its call while the prompt is still open, and the microphone is
    // refused.
    permission = !!ring
    const opened = [engine.enableLocalAudio(true), engine.muteLocalAudioStream(false)]
    if (!ring) setSound('interrupted')
    answerPrompt()
    await Promise.all(opened)
    ring?.()
    await new Promise((resolve) => setTimeout(resolve, 350))
    // Nothing may be reported while the call lasts, not even after a delay. In the row without a
    // call, the engine isn't interrupted.
    expect([log, engine.isInterrupted()]).toEqual([[], told.length > 0])
    if (closes) await engine.enableLocalAudio(false)
    setSound('running')
    // The end of the call shows in two ways, by the sound's state and by this event, but the loss
    // may be reported only once.
    document.dispatchEvent(new Event('visibilitychange'))
    // Also empties the log for the second call.
    return log.splice(0)
  }
  expect(await takeCall(false)).toEqual(told)
  expect(await takeCall(true)).toEqual([])
  await engine.leaveChannel()
})

/**
 * The async variant also lets promise callbacks run between the timers.
 */
const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms)

/** Joins a channel and opens the microphone. From then on, time passes only by `pass`. */
const speak = async () => {
  const engine = createEngine(connect)
  await engine.joinChannel(ticket)
  const opened = engine.enableLocalAudio(true)
  answerPrompt()
  await opened
  const onLost = vi.fn()
  engine.addListener('MicrophoneLost', onLost)
  // Not earlier, because joining waits for a real timer in `connect`, which a fake clock wouldn't
  // fire by itself.
  vi.useFakeTimers()
  return { engine, onLost }
}

/** Simulates a phone call after which sound needs a tap. The microphone's level is 0 for 4 s. */
const suspendUntilTap = () => {
  setSound('interrupted')
  setSound('suspended')
  const before = level
  level = 0
  // This is a fake timer too. The level is back after 4000 ms, before the 5000 ms of this row are
  // over, so the microphone works once the sound runs.
  setTimeout(() => (level = before), 4000)
}

// Each row gives the events at the start of the call, its length in milliseconds and whether the
// microphone is reported as lost. With a length of 0, no later timer can run during the call, as
// on a phone that has put the page to sleep.
test.each([
  [
    'the call mutes it first, while timers are asleep',
    () => (mute(), setSound('interrupted')),
    0,
    true,
  ],
  [
    'the call interrupts the sound first, while timers are asleep',
    () => (setSound('interrupted'), mute()),
    0,
    true,
  ],
  [
    'the interruption is reported late',
    () => (mute(), setTimeout(setSound, 900, 'interrupted')),
    1000,
    true,
  ],
  [
    'it sends nothing, though it claims to work',
    () => (setSound('interrupted'), (level = 0)),
    0,
    true,
  ],
  ['but not one that still works', () => setSound('interrupted'), 0, false],
  [
    'but not while the sound waits for a tap and nothing can be measured',
    () => suspendUntilTap(),
    5000,
    false,
  ],
])('a broken microphone is replaced after a phone call: %s', async (_, ring, lasts, isReplaced) => {
  const { engine, onLost } = await speak()
  ring()
  await pass(lasts)
  mute(false)
  setSound('running')
  await pass(5000)
  expect(onLost).toHaveBeenCalledTimes(isReplaced ? 1 : 0)
  // Leaving waits for a timer in `connect`, so the real clock has to be back first.
  vi.useRealTimers()
  await engine.leaveChannel()
})

test('headphones that were muted before a phone call are replaced only after the player unmutes them', async () => {
  const { engine, onLost } = await speak()
  mute()
  // Muted headphones send silence as well, so a level of 0 doesn't show yet that the microphone is
  // broken.
  level = 0
  await pass(2000)
  setSound('interrupted')
  await pass(2000)
  setSound('running')
  await pass(5000)
  expect(onLost).not.toHaveBeenCalled()
  // The level is still 0, and now muting no longer explains the silence.
  mute(false)
  await pass(5000)
  expect(onLost).toHaveBeenCalledOnce()
  vi.useRealTimers()
  await engine.leaveChannel()
})

test('a new microphone works even while the sound is still interrupted', async () => {
  const engine = createEngine(connect)
  await engine.joinChannel(ticket)
  const speak = async () => {
    const opened = engine.enableLocalAudio(true)
    answerPrompt()
    await opened
  }
  await speak()
  mute()
  setSound('interrupted')
  expect(engine.isInterrupted()).toBe(true)
  document.dispatchEvent(new Event('visibilitychange'))
  // The context still says "interrupted" here. The new microphone alone has to end the
  // interruption for the engine.
  await speak()
  expect(engine.isInterrupted()).toBe(false)
  setSound('running')
  await engine.leaveChannel()
})

test('unmuting one player overrides muting all, until all are muted or unmuted again', async () => {
  const engine = createEngine(connect)
  await engine.joinChannel(ticket)
  engine.muteAllRemoteAudioStreams(true)
  engine.muteRemoteAudioStream(7, false)
  // Player 7 is the exception to muting all, so 6 and 8 are left out.
  expect(options.selectHeard([6, 7, 8])).toEqual([7])
  engine.muteAllRemoteAudioStreams(false)
  // Limits the voices to two, so the first two of the three uids remain.
  engine.setParameters('{"che.audio.max_mixed_participants":2}')
  expect(options.selectHeard([6, 7, 8])).toEqual([6, 7])
})

test('joining a channel waits until the previous one is left, and an outdated join is skipped', async () => {
  const engine = createEngine(connect)
  engine.addListener('JoinChannelSuccess', (channel) => log.push(`in ${channel}`))
  engine.addListener('LeaveChannel', () => log.push('out'))
  await engine.joinChannel(ticket)
  // The next three calls overlap. "next" replaces "outdated" before the first channel has been
  // left, so "outdated" appears nowhere in the log.
  void engine.leaveChannel()
  void engine.joinChannel({ ...ticket, channel: 'outdated' })
  await engine.joinChannel({ ...ticket, channel: 'next' })
  expect(log).toEqual(['join 8264', 'in 8264', 'leave 8264', 'out', 'join next', 'in next'])
  // The first channel has given back its need for sound, so only that of "next" remains.
  expect(sound.needs).toBe(1)
  await engine.leaveChannel()
  expect(sound.needs).toBe(0)
})
