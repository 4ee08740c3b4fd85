/*
 * Checks `usePhaseVoice` against the real store, with fakes for the room's voice and for the
 * signal that a microphone has changed. `enter` moves the game on; what the player may do then
 * shows in `isSay`, `hasWord` and `isMicrophoneLocked`, and whether the player hears others in
 * `hears`. Announcements are stepped through by advancing the fake timers. Each test gets a new
 * store and effect scope, but the hoisted objects keep their values from one test to the next.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { computed, type EffectScope, effectScope, nextTick, ref, watch } from 'vue'
import { $API } from '@/api'
import { setForeground } from '@/kit/pages'
import { useGame } from '@/store'
import { usePhaseVoice } from './usePhaseVoice'

/**
 * Hoisted because the `vi.mock` factories run before the ordinary constants here are initialized.
 */
const hears = vi.hoisted(() => ({ all: true }))
const microphone = vi.hoisted(() => ({ works: true, isInterrupted: false, appear: () => {} }))
vi.mock('@/room/voice/useMicrophoneChange', () => ({
  // Keeps the composable's callback, so that a test can call `microphone.appear()` as if a
  // microphone had just become usable.
  useMicrophoneChange: (step: () => void) => (microphone.appear = step),
}))
vi.mock('@/room/voice/useRoomVoice', () => ({
  useRoomVoice: ({ isBarred, hasWord }: Record<'isBarred' | 'hasWord', () => boolean>) => {
    const isSay = ref(false)
    watch(isBarred, (barred) => barred && close(), { flush: 'sync' })
    const open = (orElse?: () => void) => {
      if (!microphone.works) return orElse?.()
      isSay.value = !isBarred()
      microphone.isInterrupted = false
    }
    const close = () => void (isSay.value = false)
    return {
      isSay,
      // During an interruption `isSay` stays true although nobody hears the player; `overSay`
      // depends on this difference.
      isHeard: () => isSay.value && !microphone.isInterrupted,
      hasWord: computed(hasWord),
      open,
      close,
      toggle: () => (isSay.value ? close() : open()),
      hearAll: () => void (hears.all = true),
      hearNobody: () => void (hears.all = false),
    }
  },
}))

let scope: EffectScope
beforeEach(() => {
  vi.useFakeTimers()
  setActivePinia(createPinia())
  scope = effectScope()
  const game = useGame()
  game.setGameStatus('')
  // If the game weren't running, the evil-only phases would be open to everybody.
  game.setZroom({ isStarted: 1 })
  game.setGameSelf({ isSelf: 1, userBase: {}, userGame: { seqId: 2 } } as never)
})
afterEach(() => {
  scope.stop()
  vi.useRealTimers()
})

const enter = async (phase: number, speaker: number | null = null) => {
  useGame().setTalkPlayer(speaker)
  useGame().setGameStatus(phase)
  await nextTick()
}

it('lets only the evil camp talk and hear by night, also who comes in just then', async () => {
  const voice = scope.run(usePhaseVoice)!
  expect(hears.all).toBe(false)
  const state = () => {
    voice.close()
    voice.toggle()
    return [voice.isSay.value, hears.all]
  }
  await enter(14000)
  expect(state()).toEqual([false, false])
  await enter(9000)
  expect(state()).toEqual([true, true])
  useGame().setBadPerson(true)
  await enter(14200)
  expect(state()).toEqual([true, true])
  // This phase locks the microphone for evil players too, but they go on hearing the others.
  await enter(7000)
  expect(state()).toEqual([false, true])
})

it('opens the microphone of whose turn it is, the first time after the announcement', async () => {
  const voice = scope.run(usePhaseVoice)!
  await enter(8000, 2)
  // The announcement has to end between 9.9 s and 10.1 s after the phase begins.
  await vi.advanceTimersByTimeAsync(9900)
  expect([voice.isSay.value, voice.ifAudioPlay.value]).toEqual([false, true])
  await vi.advanceTimersByTimeAsync(200)
  expect([voice.isSay.value, voice.ifAudioPlay.value]).toEqual([true, false])

  const over = vi.spyOn($API.gameC, 'submitAction')
  const reply = (errno: number) => Promise.resolve({ error: { errno } } as never)
  const lost = () => Promise.reject(new Error('lost'))
  // Until the server has taken the end of his speech, it waits for him.
  for (const [answer, isOver] of [
    [lost, false],
    [() => reply(500), false],
    [() => reply(200), true],
  ] as const) {
    over.mockImplementationOnce(answer)
    void voice.overSay()
    expect([voice.isSay.value, voice.hasWord.value]).toEqual([false, false])
    await vi.advanceTimersByTimeAsync(0)
    // After a lost or refused request the turn begins again and the microphone reopens; after
    // errno 200 the lock stays.
    expect([voice.isSay.value, voice.hasWord.value]).toEqual([!isOver, !isOver])
  }

  await enter(8000, 3)
  expect(voice.isMicrophoneLocked.value).toBe(true)
  await enter(8000, 2)
  expect(voice.isSay.value).toBe(true)
})

it('lets who is silent in his turn speak as soon as he can, and end his speech if he cannot', async () => {
  const voice = scope.run(usePhaseVoice)!
  const end = vi
    .spyOn($API.gameC, 'submitAction')
    .mockResolvedValue({ error: { errno: 200 } } as never)
  // A spy on this method in an earlier test may have recorded calls, which would spoil the counts
  // in `tap`.
  end.mockClear()
  const beginSilent = async (round: number) => {
    microphone.works = false
    voice.close()
    useGame().setCurrentRound(round)
    await enter(10500, 2)
    expect([voice.isSay.value, voice.hasWord.value]).toEqual([false, true])
  }
  const tap = async () => {
    void voice.overSay()
    await vi.advanceTimersByTimeAsync(0)
    return [voice.isSay.value, end.mock.calls.length]
  }
  await beginSilent(1)
  microphone.works = true
  microphone.appear()
  expect(voice.isSay.value).toBe(true)

  await beginSilent(2)
  microphone.works = true
  expect(await tap()).toEqual([true, 0])
  expect(await tap()).toEqual([false, 1])

  // A phone call has silenced him.
  await beginSilent(4)
  microphone.works = true
  microphone.appear()
  microphone.isInterrupted = true
  // `openOnTurn` does nothing while `isSay` is true, so `overSay` has to close the microphone
  // before it reopens it. Nothing is sent: the count stays 1.
  expect(await tap()).toEqual([true, 1])
  expect(microphone.isInterrupted).toBe(false)

  await beginSilent(3)
  // The attempt to open fails, so the same tap goes on to end the speech, and the count rises to
  // 2.
  expect(await tap()).toEqual([false, 2])
  microphone.works = true
})

it('forgets an announced speech when the phase ends before it begins', async () => {
  const voice = scope.run(usePhaseVoice)!
  // 25 s is more than the limit of 10 s, so this speech is announced and its start is put off.
  useGame().setVoteCountDownTime(25)
  await enter(10500, 2)
  await enter(12000, 2)
  await vi.advanceTimersByTimeAsync(20_000)
  expect([voice.isSay.value, voice.isMicrophoneLocked.value]).toEqual([false, true])
})

it('gives the word to each nominator, and only when he sees the room', async () => {
  const voice = scope.run(usePhaseVoice)!
  await enter(10500, 3)
  expect([voice.isSay.value, voice.isMicrophoneLocked.value]).toEqual([false, true])
  void setForeground(false)
  await enter(10500, 2)
  expect([voice.isSay.value, voice.isMicrophoneLocked.value]).toEqual([false, false])
  void setForeground(true)
  // Once the status is fresh again, a watcher opens the microphone, though neither phase nor
  // speaker has changed.
  useGame().setNewestStatus({ gId: 7, serverTime: 1 })
  await nextTick()
  expect(voice.isSay.value).toBe(true)
})

it('tells how a phase begins to those who were there', async () => {
  scope.run(usePhaseVoice)
  const clips = () => useGame().gameCBgAudioArray.map(({ filePath }) => filePath.split('/').at(-1))
  // No phase came before this one, so it counts as an entry and its narration is skipped.
  await enter(3000)
  expect(clips()).toEqual([])
  await enter(9000)
  expect(clips()).toEqual(['ziyoufayn.mp3'])
})

it('begins anew with the same phase of another day', async () => {
  const voice = scope.run(usePhaseVoice)!
  await enter(9000)
  voice.toggle()
  useGame().setCurrentRound(4)
  await enter(9000)
  expect(voice.isSay.value).toBe(false)
})
