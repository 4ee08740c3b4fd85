import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { type EffectScope, effectScope } from 'vue'
import { $API } from '@/api'
import { storage, type VoiceEngine, type VoiceEvents } from '@/kit'
import { setForeground } from '@/kit/pages'
import { useGame } from '@/store'
import { leaveVoice } from './channel'
import { useRoomVoice } from './useRoomVoice'

const permission = vi.hoisted(() => ({
  ensurePermission: vi.fn(async () => true),
  explainPermission: vi.fn(),
}))
vi.mock('@/utils/permission', () => permission)
const toast = vi.hoisted(() => vi.fn())
vi.mock('@/kit', async (original) => ({ ...(await original<object>()), toast }))

/** A voice engine that only remembers whether the player can be heard, and where. */
const fakeEngine = () => {
  const state = {
    channel: '',
    token: '',
    hasMicrophone: true,
    isInterrupted: false,
    captures: false,
    muted: true,
    hearsOthers: true,
  }
  const listeners = new Set<{ name: keyof VoiceEvents; listener: () => void }>()
  const emit = (event: keyof VoiceEvents) =>
    listeners.forEach(({ name, listener }) => name === event && listener())
  const engine = {
    setParameters() {},
    setChannelProfile: async () => {},
    setClientRole: async () => {},
    enableAudio: async () => {},
    enableAudioVolumeIndication() {},
    async enableLocalAudio(on: boolean) {
      state.captures = on && state.hasMicrophone
      if (on && !state.hasMicrophone) emit('NoMicrophone')
    },
    isInterrupted: () => state.isInterrupted,
    muteLocalAudioStream: async (on: boolean) => void (state.muted = on),
    muteAllRemoteAudioStreams: (on: boolean) => void (state.hearsOthers = !on),
    async joinChannel({ channel, token }: { channel: string; token: string }) {
      if (state.channel) throw new Error('still in a channel')
      if (token === 'stale') return emit('onJoinChannelFailed')
      Object.assign(state, { channel, token, captures: false, muted: true })
      emit('JoinChannelSuccess')
    },
    async leaveChannel() {
      if (!state.channel) return
      state.channel = ''
      emit('LeaveChannel')
    },
    renewToken: async (token: string) => void (state.token = token),
    addListener(name: keyof VoiceEvents, listener: () => void) {
      const entry = { name, listener }
      listeners.add(entry)
      return () => listeners.delete(entry)
    },
  }
  return {
    state,
    emit,
    engine: engine as unknown as VoiceEngine,
    isHeard: () => state.captures && !state.muted,
  }
}

const answer = (accessToken: string) => ({
  error: { errno: 200, errmsg: '', usermsg: '' },
  accessToken,
})
const tokens = vi.spyOn($API.user, 'getAgoraToken')

let phone: ReturnType<typeof fakeEngine>
let scope: EffectScope
const openRoom = () => scope.run(() => useRoomVoice())!

beforeEach(() => {
  vi.useFakeTimers()
  setActivePinia(createPinia())
  storage.set('userInfo', { userBase: { tolvaneId: 5 } } as never)
  tokens.mockReset().mockResolvedValue(answer('token'))
  phone = fakeEngine()
  useGame().bindEngine(phone.engine)
  useGame().setRoomId(8264)
  scope = effectScope()
})

afterEach(() => {
  scope.stop()
  vi.useRealTimers()
})

it('leaves the channel of the last room before it joins its own, and leaves that with the page', async () => {
  phone.state.channel = '1001'
  await openRoom().join()
  expect(phone.state.channel).toBe('8264')
  scope.stop()
  expect(phone.state.channel).toBe('')
})

const lost = { errMsg: 'request:fail' }

it.each([
  ['the server gave no answer', () => tokens.mockRejectedValueOnce(lost)],
  ['the voice service refused', () => tokens.mockResolvedValueOnce(answer('stale'))],
])('joins later when %s', async (_, fail) => {
  fail()
  await openRoom().join()
  expect(phone.state.channel).toBe('')
  await vi.advanceTimersByTimeAsync(5000)
  expect(phone.state.channel).toBe('8264')
})

it('outlasts a lost renewal of its token and a closed connection, until the player leaves', async () => {
  await openRoom().join()
  tokens.mockRejectedValueOnce(lost).mockResolvedValueOnce(answer('fresh'))
  phone.emit('RequestToken')
  await vi.advanceTimersByTimeAsync(5000)
  expect(phone.state.token).toBe('fresh')

  await phone.engine.leaveChannel()
  await vi.advanceTimersByTimeAsync(5000)
  expect(phone.state.channel).toBe('8264')
  await phone.engine.leaveChannel()
  await leaveVoice()
  await vi.advanceTimersByTimeAsync(20_000)
  expect(phone.state.channel).toBe('')
})

it('joins no room that was left before its token came', async () => {
  let give: (token: ReturnType<typeof answer>) => void = () => {}
  tokens.mockReturnValueOnce(new Promise((resolve) => (give = resolve)))
  const voice = openRoom()
  void voice.join()
  await vi.advanceTimersByTimeAsync(0)
  voice.keepChannel()
  scope.stop()
  await leaveVoice()
  give(answer('token'))
  await vi.advanceTimersByTimeAsync(20_000)
  expect(phone.state.channel).toBe('')
})

it('opens the microphone, and never after a later close', async () => {
  const voice = openRoom()
  void voice.open()
  await vi.advanceTimersByTimeAsync(150)
  expect([voice.isSay.value, phone.isHeard()]).toEqual([true, true])
  voice.close()
  await vi.advanceTimersByTimeAsync(1000)
  expect([voice.isSay.value, phone.isHeard()]).toEqual([false, false])
})

it('keeps a microphone closed that was allowed too late', async () => {
  let allow: (isAllowed: boolean) => void = () => {}
  permission.ensurePermission.mockReturnValueOnce(new Promise((resolve) => (allow = resolve)))
  const voice = openRoom()
  void voice.open()
  voice.close()
  allow(true)
  await vi.advanceTimersByTimeAsync(1000)
  expect([voice.isSay.value, phone.isHeard()]).toEqual([false, false])
})

it.each([
  ['while the player is asked for it', 0],
  ['before it has opened', 50],
  ['while he speaks', 1000],
])('opens the microphone at the first tap, also when the channel is joined %s', async (_, ms) => {
  let allow: (isAllowed: boolean) => void = () => {}
  permission.ensurePermission.mockReturnValueOnce(new Promise((resolve) => (allow = resolve)))
  const voice = openRoom()
  void voice.open()
  if (ms) allow(true)
  await vi.advanceTimersByTimeAsync(ms)
  await voice.join()
  allow(true)
  await vi.advanceTimersByTimeAsync(1000)
  expect([voice.isSay.value, phone.isHeard()]).toEqual([true, true])
})

it('hears nobody from the first moment on when the room says so', async () => {
  const voice = openRoom()
  useGame().bindEngine(null)
  voice.hearNobody()
  useGame().bindEngine(phone.engine)
  await voice.join()
  expect(phone.state).toMatchObject({ channel: '8264', hearsOthers: false })
})

it('closes for whoever may no longer speak, and lets him open nothing', async () => {
  const voice = openRoom()
  void voice.open()
  await vi.advanceTimersByTimeAsync(600)
  useGame().setBolSpectator(true)
  await vi.advanceTimersByTimeAsync(0)
  void voice.open()
  await vi.advanceTimersByTimeAsync(600)
  expect([voice.isSay.value, phone.isHeard()]).toEqual([false, false])
})

const speakInRoom = async () => {
  const voice = openRoom()
  await voice.join()
  void voice.open()
  await vi.advanceTimersByTimeAsync(600)
  expect(phone.isHeard()).toBe(true)
  return voice
}
const loseMicrophone = async (hasOther: boolean) => {
  Object.assign(phone.state, { captures: false, hasMicrophone: hasOther })
  phone.emit('MicrophoneLost')
  await vi.advanceTimersByTimeAsync(600)
}

it.each([
  ['speaks into the next one', true],
  ['is told so when there is none, and reads that he is silent', false],
])('a player whose microphone goes away %s', async (_, hasOther) => {
  const voice = await speakInRoom()
  permission.explainPermission.mockClear()
  await loseMicrophone(hasOther)
  expect([voice.isSay.value, phone.isHeard()]).toEqual([hasOther, hasOther])
  expect(permission.explainPermission).toHaveBeenCalledTimes(hasOther ? 0 : 1)
})

it('tells a player whose stored permission is gone, once, and that he is silent', async () => {
  const voice = openRoom()
  await voice.join()
  permission.explainPermission.mockClear()
  phone.state.hasMicrophone = false
  void voice.open()
  await vi.advanceTimersByTimeAsync(600)
  expect(voice.isSay.value).toBe(false)
  expect(permission.explainPermission).toHaveBeenCalledOnce()
})

it.each([
  ['tells a player that nobody hears him where no channel opens', 'stale', 1],
  ['tells him nothing where one opens a moment after he has tapped', 'token', 0],
])('%s', async (_, token, times) => {
  tokens.mockResolvedValue(answer(token))
  toast.mockClear()
  const voice = openRoom()
  await voice.open()
  await voice.join()
  await vi.advanceTimersByTimeAsync(2000)
  expect(toast.mock.calls).toEqual(Array(times).fill(['声网初始化延迟']))
})

it('says that there is no microphone, not that it is forbidden', async () => {
  const enumerateDevices = async () => [{ kind: 'audiooutput' }]
  vi.stubGlobal('navigator', { ...navigator, mediaDevices: { enumerateDevices } })
  permission.explainPermission.mockClear()
  permission.ensurePermission.mockResolvedValueOnce(false)
  await openRoom().open()
  await vi.advanceTimersByTimeAsync(0)
  expect(toast).toHaveBeenLastCalledWith('没有找到麦克风')
  expect(permission.explainPermission).not.toHaveBeenCalled()
  vi.unstubAllGlobals()
})

it.each([
  ['it is refused', () => permission.ensurePermission.mockResolvedValueOnce(false)],
  ['there is none', () => (phone.state.hasMicrophone = false)],
])('does once what was asked for in case no microphone opens, when %s', async (_, fail) => {
  const voice = openRoom()
  await voice.join()
  permission.explainPermission.mockClear()
  const orElse = vi.fn()
  fail()
  void voice.open(orElse)
  await vi.advanceTimersByTimeAsync(600)
  phone.state.hasMicrophone = true
  void voice.open(orElse)
  await vi.advanceTimersByTimeAsync(600)
  expect([voice.isSay.value, phone.isHeard()]).toEqual([true, true])
  expect(permission.explainPermission).not.toHaveBeenCalled()
  await loseMicrophone(false)
  expect(orElse).toHaveBeenCalledOnce()
  expect(permission.explainPermission).toHaveBeenCalledOnce()
})

it('opens the microphone after a phone call when he taps during it, and tells him nothing', async () => {
  const voice = openRoom()
  await voice.join()
  permission.explainPermission.mockClear()
  // The system has none for anybody else, and the engine waits.
  permission.ensurePermission.mockResolvedValueOnce(false)
  phone.state.isInterrupted = true
  void voice.open()
  await vi.advanceTimersByTimeAsync(600)
  expect([voice.isSay.value, voice.isHeard()]).toEqual([true, false])
  phone.state.isInterrupted = false
  phone.emit('MicrophoneLost')
  await vi.advanceTimersByTimeAsync(600)
  expect([voice.isHeard(), phone.isHeard()]).toEqual([true, true])
  expect(permission.explainPermission).not.toHaveBeenCalled()
})

it('opens though a headset that appears with the microphone asks for it again', async () => {
  const wait = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))
  const voice = openRoom()
  await voice.join()
  permission.ensurePermission.mockImplementation(async () => {
    await wait(50)
    void voice.open()
    await wait(50)
    return true
  })
  void voice.open()
  await vi.advanceTimersByTimeAsync(1000)
  permission.ensurePermission.mockResolvedValue(true)
  expect(voice.isSay.value).toBe(true)
})

it('looks for another microphone only where the player sees it', async () => {
  const voice = await speakInRoom()
  permission.explainPermission.mockClear()
  void setForeground(false)
  await loseMicrophone(true)
  expect(phone.isHeard()).toBe(false)
  void setForeground(true)
  voice.renew()
  await vi.advanceTimersByTimeAsync(600)
  expect(phone.isHeard()).toBe(true)
  expect(permission.explainPermission).not.toHaveBeenCalled()
})

it.each([
  ['he is silenced', () => useGame().setBolSpectator(true)],
  ['the room is no longer minimised', (end: () => void) => end()],
])('who speaks in a minimised room is heard until %s', async (_, silence) => {
  const voice = await speakInRoom()
  const end = voice.keepChannel()
  scope.stop()
  await vi.advanceTimersByTimeAsync(60_000)
  expect(phone.isHeard()).toBe(true)
  silence(end)
  await vi.advanceTimersByTimeAsync(0)
  expect([phone.state.channel, phone.isHeard()]).toEqual(['8264', false])
  end()
})
