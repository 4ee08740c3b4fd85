/*
 * Tests a room's voice from the tap on the microphone to what others can hear, together with the
 * joining, retrying and leaving of channels. A fake engine in the game store keeps the channel,
 * token and microphone state, and emits the events to which the code under test listens. Each test
 * opens a room page as an effect scope, and stopping that scope closes the page. Token replies,
 * permission answers and the clock are controlled by the test, so that steps can overlap in a
 * chosen order.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { type EffectScope, effectScope } from 'vue'
import { $API } from '@/api'
import { storage, type VoiceEngine, type VoiceEvents } from '@/kit'
import { setForeground } from '@/kit/pages'
import { useGame } from '@/store'
import { leaveVoice } from './channel'
import { useRoomVoice } from './useRoomVoice'

/**
 * `vi.mock` runs before the imports, so the mocks that its factories use have to be hoisted too.
 * Permission is granted unless a test says otherwise.
 */
const permission = vi.hoisted(() => ({
  ensurePermission: vi.fn(async () => true),
  explainPermission: vi.fn(),
}))
vi.mock('@/utils/permission', () => permission)
const toast = vi.hoisted(() => vi.fn())
vi.mock('@/kit', async (original) => ({ ...(await original<object>()), toast }))

/** Voice engine that only stores its channel and what can be heard. */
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
  // Passes no arguments, so it suits only events whose listeners can do without them.
  const emit = (event: keyof VoiceEvents) =>
    listeners.forEach(({ name, listener }) => name === event && listener())
  const engine = {
    setParameters() {},
    setChannelProfile: async () => {},
    setClientRole: async () => {},
    enableAudio: async () => {},
    enableAudioVolumeIndication() {},
    async enableLocalAudio(on: boolean) {
      // Without a microphone the call still succeeds: the failure shows only in the event and in
      // `captures`.
      state.captures = on && state.hasMicrophone
      if (on && !state.hasMicrophone) emit('NoMicrophone')
    },
    isInterrupted: () => state.isInterrupted,
    muteLocalAudioStream: async (on: boolean) => void (state.muted = on),
    muteAllRemoteAudioStreams: (on: boolean) => void (state.hearsOthers = !on),
    async joinChannel({ channel, token }: { channel: string; token: string }) {
      // Makes a test fail if a channel is joined before the last one was left.
      if (state.channel) throw new Error('still in a channel')
      // The token 'stale' plays a refusal by the voice service, which is reported as an event and
      // not as a rejected promise.
      if (token === 'stale') return emit('onJoinChannelFailed')
      // Joining stops the capture and mutes the player, so a microphone that was opened earlier
      // has to be opened again afterwards.
      Object.assign(state, { channel, token, captures: false, muted: true })
      emit('JoinChannelSuccess')
    },
    async leaveChannel() {
      // No event without a channel: `join` leaves as a precaution each time, and that must not
      // look like a lost connection.
      if (!state.channel) return
      state.channel = ''
      emit('LeaveChannel')
    },
    renewToken: async (token: string) => void (state.token = token),
    addListener(name: keyof VoiceEvents, listener: () => void) {
      // A fresh entry for each call lets the same function be added twice and removed separately.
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
  // The reset also drops one-time replies that an earlier test has left unused.
  tokens.mockReset().mockResolvedValue(answer('token'))
  phone = fakeEngine()
  // With an engine in the store, `join` takes this one and creates none.
  useGame().bindEngine(phone.engine)
  useGame().setRoomId(8264)
  scope = effectScope()
})

afterEach(() => {
  scope.stop()
  vi.useRealTimers()
})

it("a room page leaves the last room's channel before joining its own, and its own when it closes", async () => {
  phone.state.channel = '1001'
  await openRoom().join()
  expect(phone.state.channel).toBe('8264')
  scope.stop()
  // Nothing is awaited after the scope stops, so the page must call the engine's `leaveChannel` at
  // once; the fake clears its channel before it returns.
  expect(phone.state.channel).toBe('')
})

const lost = { errMsg: 'request:fail' }

// Both failures lead to another try after 5000 ms, one through the missing token and the other
// through 'onJoinChannelFailed'. The second try gets the default token and succeeds.
it.each([
  ["the server doesn't reply", () => tokens.mockRejectedValueOnce(lost)],
  ['the voice service refuses', () => tokens.mockResolvedValueOnce(answer('stale'))],
])('joins the channel later if %s', async (_, fail) => {
  fail()
  await openRoom().join()
  expect(phone.state.channel).toBe('')
  await vi.advanceTimersByTimeAsync(5000)
  expect(phone.state.channel).toBe('8264')
})

it('stays in the channel after a lost token renewal and a closed connection, until the player leaves', async () => {
  await openRoom().join()
  // The first renewal gets no reply and is repeated after 5000 ms, when 'fresh' arrives.
  tokens.mockRejectedValueOnce(lost).mockResolvedValueOnce(answer('fresh'))
  phone.emit('RequestToken')
  await vi.advanceTimersByTimeAsync(5000)
  expect(phone.state.token).toBe('fresh')

  // Leaving through the engine itself keeps `inEngineRoom` true, which the listener takes for a
  // lost connection, so it joins again after 5000 ms.
  await phone.engine.leaveChannel()
  await vi.advanceTimersByTimeAsync(5000)
  expect(phone.state.channel).toBe('8264')
  await phone.engine.leaveChannel()
  // A retry is pending at this point, and `leaveVoice` has to cancel it. The wait below covers
  // four retry delays.
  await leaveVoice()
  await vi.advanceTimersByTimeAsync(20_000)
  expect(phone.state.channel).toBe('')
})

it("doesn't join a channel if the player leaves the room before the token arrives", async () => {
  let give: (token: ReturnType<typeof answer>) => void = () => {}
  tokens.mockReturnValueOnce(new Promise((resolve) => (give = resolve)))
  const voice = openRoom()
  void voice.join()
  // Lets `join` get as far as the token request, which stays open until `give` is called.
  await vi.advanceTimersByTimeAsync(0)
  // With the channel kept, closing the page doesn't leave it, so `leaveVoice` is what makes the
  // waiting request outdated.
  voice.keepChannel()
  scope.stop()
  await leaveVoice()
  give(answer('token'))
  await vi.advanceTimersByTimeAsync(20_000)
  expect(phone.state.channel).toBe('')
})

it("opens the microphone, and doesn't open it again after it was closed", async () => {
  const voice = openRoom()
  void voice.open()
  await vi.advanceTimersByTimeAsync(150)
  expect([voice.isSay.value, phone.isHeard()]).toEqual([true, true])
  voice.close()
  await vi.advanceTimersByTimeAsync(1000)
  expect([voice.isSay.value, phone.isHeard()]).toEqual([false, false])
})

it("doesn't open a microphone that was closed before it was allowed", async () => {
  let allow: (isAllowed: boolean) => void = () => {}
  permission.ensurePermission.mockReturnValueOnce(new Promise((resolve) => (allow = resolve)))
  const voice = openRoom()
  void voice.open()
  // Closing comes while the permission request is still open, so the later consent must not open
  // anything.
  voice.close()
  allow(true)
  await vi.advanceTimersByTimeAsync(1000)
  expect([voice.isSay.value, phone.isHeard()]).toEqual([false, false])
})

it.each([
  ['during the permission request', 0],
  ['just before the microphone opens', 50],
  ['while the player speaks', 1000],
])('opens the microphone at the first tap, even if the channel is joined %s', async (_, ms) => {
  let allow: (isAllowed: boolean) => void = () => {}
  permission.ensurePermission.mockReturnValueOnce(new Promise((resolve) => (allow = resolve)))
  const voice = openRoom()
  void voice.open()
  // With 0 ms the permission is given only after joining. In the other cases it comes first, and
  // the second `allow` has no effect on the settled promise.
  if (ms) allow(true)
  await vi.advanceTimersByTimeAsync(ms)
  await voice.join()
  allow(true)
  await vi.advanceTimersByTimeAsync(1000)
  expect([voice.isSay.value, phone.isHeard()]).toEqual([true, true])
})

it('mutes the other players from the first moment if `hearNobody` was called before joining', async () => {
  const voice = openRoom()
  // Without an engine there is nothing to mute yet, so the wish has to be remembered until the
  // channel is joined.
  useGame().bindEngine(null)
  voice.hearNobody()
  useGame().bindEngine(phone.engine)
  await voice.join()
  expect(phone.state).toMatchObject({ channel: '8264', hearsOthers: false })
})

it('closes the microphone of a player who may no longer speak, and keeps it closed', async () => {
  const voice = openRoom()
  void voice.open()
  await vi.advanceTimersByTimeAsync(600)
  useGame().setBolSpectator(true)
  await vi.advanceTimersByTimeAsync(0)
  // A tap after the ban must not open the microphone either.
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
  // Capture stops at once, and `hasOther` decides whether the next attempt to enable the
  // microphone succeeds.
  Object.assign(phone.state, { captures: false, hasMicrophone: hasOther })
  phone.emit('MicrophoneLost')
  await vi.advanceTimersByTimeAsync(600)
}

it.each([
  ['goes on with another one', true],
  ['gets a message if there is no other one', false],
])('a player whose microphone is unplugged %s', async (_, hasOther) => {
  const voice = await speakInRoom()
  // The mock is shared by the whole file, so calls from earlier tests have to be forgotten before
  // counting.
  permission.explainPermission.mockClear()
  await loseMicrophone(hasOther)
  expect([voice.isSay.value, phone.isHeard()]).toEqual([hasOther, hasOther])
  expect(permission.explainPermission).toHaveBeenCalledTimes(hasOther ? 0 : 1)
})

it("if an allowed microphone doesn't open, shows one message, and the microphone as closed", async () => {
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
  ['shows a message if the player speaks but no channel can be joined', 'stale', 1],
  ['shows no message if the channel is joined a moment after the tap', 'token', 0],
])('%s', async (_, token, times) => {
  // Applies to every request, so 'stale' would also fail a retry. The 2000 ms below end before the
  // retry delay of 5000 ms anyway.
  tokens.mockResolvedValue(answer(token))
  toast.mockClear()
  const voice = openRoom()
  await voice.open()
  await voice.join()
  await vi.advanceTimersByTimeAsync(2000)
  expect(toast.mock.calls).toEqual(Array(times).fill(['声网初始化延迟']))
})

it('says that there is no microphone, not that the permission is missing', async () => {
  // Only a loudspeaker is listed, so the refused permission is explained by the missing device.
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
  ['the microphone is refused', () => permission.ensurePermission.mockResolvedValueOnce(false)],
  ['there is no microphone', () => (phone.state.hasMicrophone = false)],
])('calls `orElse` once if %s', async (_, fail) => {
  const voice = openRoom()
  await voice.join()
  permission.explainPermission.mockClear()
  const orElse = vi.fn()
  fail()
  void voice.open(orElse)
  await vi.advanceTimersByTimeAsync(600)
  phone.state.hasMicrophone = true
  // This attempt succeeds, which uses up its `orElse`: when the microphone is lost later, the
  // usual message appears instead.
  void voice.open(orElse)
  await vi.advanceTimersByTimeAsync(600)
  expect([voice.isSay.value, phone.isHeard()]).toEqual([true, true])
  expect(permission.explainPermission).not.toHaveBeenCalled()
  await loseMicrophone(false)
  expect(orElse).toHaveBeenCalledOnce()
  expect(permission.explainPermission).toHaveBeenCalledOnce()
})

it('opens the microphone after a phone call if the player has tapped during it, without a message', async () => {
  const voice = openRoom()
  await voice.join()
  permission.explainPermission.mockClear()
  // During a phone call, the system refuses the microphone, and the engine waits for it.
  permission.ensurePermission.mockResolvedValueOnce(false)
  // During an interruption neither the refusal nor the silent microphone counts as final: `isSay`
  // stays true while `isHeard` is false.
  phone.state.isInterrupted = true
  void voice.open()
  await vi.advanceTimersByTimeAsync(600)
  expect([voice.isSay.value, voice.isHeard()]).toEqual([true, false])
  phone.state.isInterrupted = false
  // The same event as for an unplugged microphone prompts the voice to open it again once the call
  // is over.
  phone.emit('MicrophoneLost')
  await vi.advanceTimersByTimeAsync(600)
  expect([voice.isHeard(), phone.isHeard()]).toEqual([true, true])
  expect(permission.explainPermission).not.toHaveBeenCalled()
})

it('opens the microphone even if a headset that appears during the request asks for it again', async () => {
  const wait = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))
  const voice = openRoom()
  await voice.join()
  // Each request triggers another `open` halfway through. If a newer call simply cancelled the
  // older one, the microphone might never open.
  permission.ensurePermission.mockImplementation(async () => {
    await wait(50)
    void voice.open()
    await wait(50)
    return true
  })
  void voice.open()
  await vi.advanceTimersByTimeAsync(1000)
  // The implementation above would otherwise stay in place for the tests that follow.
  permission.ensurePermission.mockResolvedValue(true)
  expect(voice.isSay.value).toBe(true)
})

it('opens another microphone only while the page is visible', async () => {
  const voice = await speakInRoom()
  permission.explainPermission.mockClear()
  void setForeground(false)
  // Another microphone is available, so only the hidden page keeps it from being opened.
  await loseMicrophone(true)
  expect(phone.isHeard()).toBe(false)
  void setForeground(true)
  voice.renew()
  await vi.advanceTimersByTimeAsync(600)
  expect(phone.isHeard()).toBe(true)
  expect(permission.explainPermission).not.toHaveBeenCalled()
})

it.each([
  ['the player may no longer speak', () => useGame().setBolSpectator(true)],
  ['the room is no longer minimised', (end: () => void) => end()],
])('a player who speaks in a minimised room is heard until %s', async (_, silence) => {
  const voice = await speakInRoom()
  const end = voice.keepChannel()
  // The page is closed but its channel is kept, so the voice must go on without the page's scope,
  // here for a minute.
  scope.stop()
  await vi.advanceTimersByTimeAsync(60_000)
  expect(phone.isHeard()).toBe(true)
  silence(end)
  await vi.advanceTimersByTimeAsync(0)
  // Both cases silence the player without leaving the channel.
  expect([phone.state.channel, phone.isHeard()]).toEqual(['8264', false])
  // Stops what the first case has left running. In the second case this is a repeated call, which
  // must do no harm.
  end()
})
