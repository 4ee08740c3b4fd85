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
  options = given
  await new Promise((resolve) => setTimeout(resolve))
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
          answerPrompt = () => {
            if (!permission) return reject(new DOMException('', 'NotAllowedError'))
            open++
            track = Object.assign(new EventTarget(), { stop: () => open-- })
            resolve({ getTracks: () => [track], getAudioTracks: () => [track] })
          }
        }),
    },
  })
})

const endTrack = () => track.dispatchEvent(new Event('ended'))

test('all callers get the one engine', async () => {
  const [first, second] = await Promise.all([createVoiceEngine(''), createVoiceEngine('')])
  expect(first).toBe(second)
})

test.each([
  { capture: true, muted: false, role: 'broadcaster', heard: true },
  { capture: true, muted: true, role: 'broadcaster', heard: false },
  { capture: false, muted: false, role: 'broadcaster', heard: false },
  { capture: true, muted: false, role: 'audience', heard: false },
] as const)(
  'captured: $capture, muted: $muted, $role: heard $heard',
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

test('a permission that comes after the microphone was closed opens nothing', async () => {
  const engine = createEngine(connect)
  await engine.joinChannel(ticket)
  void engine.muteLocalAudioStream(false)
  const late = engine.enableLocalAudio(true)
  await engine.enableLocalAudio(false)
  answerPrompt()
  await late
  expect({ open, sending }).toEqual({ open: 0, sending: false })
})

test('says once that the microphone went away, and that there is no other', async () => {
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
  endTrack()
  expect(sending).toBe(false)
  expect(await speak()).toBe(true)
  endTrack()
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
  ['mutes it', () => (mute(), setSound('interrupted')), ['lost']],
  ['ends it', () => (setSound('interrupted'), endTrack()), ['lost']],
  ['lets none open', undefined, ['lost']],
  ['is none: he has muted his headphones', () => mute(), []],
])('a microphone is lost with the end of a phone call that %s', async (_, ring, told) => {
  const engine = createEngine(connect)
  await engine.joinChannel(ticket)
  log.length = 0
  engine.addListener('MicrophoneLost', () => log.push('lost'))
  engine.addListener('NoMicrophone', () => log.push('none'))
  const takeCall = async (closes: boolean) => {
    permission = !!ring
    const opened = [engine.enableLocalAudio(true), engine.muteLocalAudioStream(false)]
    if (!ring) setSound('interrupted')
    answerPrompt()
    await Promise.all(opened)
    ring?.()
    await new Promise((resolve) => setTimeout(resolve, 350))
    expect([log, engine.isInterrupted()]).toEqual([[], told.length > 0])
    if (closes) await engine.enableLocalAudio(false)
    setSound('running')
    document.dispatchEvent(new Event('visibilitychange'))
    return log.splice(0)
  }
  expect(await takeCall(false)).toEqual(told)
  expect(await takeCall(true)).toEqual([])
  await engine.leaveChannel()
})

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
  vi.useFakeTimers()
  return { engine, onLost }
}

/** The output stays suspended until a tap. The microphone can't be measured for 4 s. */
const resumeOnTap = () => {
  setSound('interrupted')
  setSound('suspended')
  const before = level
  level = 0
  setTimeout(() => (level = before), 4000)
}

test.each([
  ['mutes it first, while the timers sleep', () => (mute(), setSound('interrupted')), 0, true],
  ['mutes it then, while the timers sleep', () => (setSound('interrupted'), mute()), 0, true],
  ['is told late', () => (mute(), setTimeout(setSound, 900, 'interrupted')), 1000, true],
  ['leaves it dead, whatever it says', () => (setSound('interrupted'), (level = 0)), 0, true],
  ['does it no harm', () => setSound('interrupted'), 0, false],
  ['keeps the sound, without which nothing is measured', () => resumeOnTap(), 5000, false],
])('a microphone is replaced after a phone call that %s', async (_, ring, lasts, isReplaced) => {
  const { engine, onLost } = await speak()
  ring()
  await pass(lasts)
  mute(false)
  setSound('running')
  await pass(5000)
  expect(onLost).toHaveBeenCalledTimes(isReplaced ? 1 : 0)
  vi.useRealTimers()
  await engine.leaveChannel()
})

test('headphones that were muted before a phone call stay mute, and speak once he unmutes them', async () => {
  const { engine, onLost } = await speak()
  mute()
  level = 0
  await pass(2000)
  setSound('interrupted')
  await pass(2000)
  setSound('running')
  await pass(5000)
  expect(onLost).not.toHaveBeenCalled()
  mute(false)
  await pass(5000)
  expect(onLost).toHaveBeenCalledOnce()
  vi.useRealTimers()
  await engine.leaveChannel()
})

test('a new microphone works though the sound still waits for a tap', async () => {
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
  await speak()
  expect(engine.isInterrupted()).toBe(false)
  setSound('running')
  await engine.leaveChannel()
})

test('unmuting one voice wins over muting all, until all are set again', async () => {
  const engine = createEngine(connect)
  await engine.joinChannel(ticket)
  engine.muteAllRemoteAudioStreams(true)
  engine.muteRemoteAudioStream(7, false)
  expect(options.selectHeard([6, 7, 8])).toEqual([7])
  engine.muteAllRemoteAudioStreams(false)
  engine.setParameters('{"che.audio.max_mixed_participants":2}')
  expect(options.selectHeard([6, 7, 8])).toEqual([6, 7])
})

test('one channel at a time: a join waits for the leave, and an outdated join never happens', async () => {
  const engine = createEngine(connect)
  engine.addListener('JoinChannelSuccess', (channel) => log.push(`in ${channel}`))
  engine.addListener('LeaveChannel', () => log.push('out'))
  await engine.joinChannel(ticket)
  void engine.leaveChannel()
  void engine.joinChannel({ ...ticket, channel: 'outdated' })
  await engine.joinChannel({ ...ticket, channel: 'next' })
  expect(log).toEqual(['join 8264', 'in 8264', 'leave 8264', 'out', 'join next', 'in next'])
  expect(sound.needs).toBe(1)
  await engine.leaveChannel()
  expect(sound.needs).toBe(0)
})
