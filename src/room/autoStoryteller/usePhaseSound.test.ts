/*
 * Runs `usePhaseSound` on the real store, with fake timers and a fake microphone in place of
 * `useRoomVoice`. A test sets the speaker and the phase through `enter`, the composable's watchers
 * react, and the test reads the outcome from `isSay`, `hears` and `isMicrophoneLocked`. The player
 * under test has `seqId` 2, so speaker 2 means the player's own turn. `hears` and `microphone`
 * outlive a single test, so a test that breaks the microphone must repair it.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { computed, type EffectScope, effectScope, nextTick, ref, watch } from 'vue'
import { $API } from '@/api'
import { setForeground } from '@/kit/pages'
import { useGame } from '@/store'
import { usePhaseSound } from './usePhaseSound'

const hears = vi.hoisted(() => ({ all: true }))
const microphone = vi.hoisted(() => ({ works: true, isInterrupted: false, appear: () => {} }))
vi.mock('@/room/voice/useOnMicrophoneAvailable', () => ({
  useOnMicrophoneAvailable: (step: () => void) => (microphone.appear = step),
}))
vi.mock('@/room/voice/useRoomVoice', () => ({
  useRoomVoice: ({
    isBarred,
    isTurnToSpeak,
  }: Record<'isBarred' | 'isTurnToSpeak', () => boolean>) => {
    const isSay = ref(false)
    // Closes in the same step as the lock: a test checks `isSay` right after calling `overSay`,
    // before any tick.
    watch(isBarred, (barred) => barred && close(), { flush: 'sync' })
    const open = (orElse?: () => void) => {
      // `orElse` runs only on failure: `overSay` waits for it to learn that no microphone opened.
      if (!microphone.works) return orElse?.()
      isSay.value = !isBarred()
      microphone.isInterrupted = false
    }
    const close = () => void (isSay.value = false)
    return {
      isSay,
      isHeard: () => isSay.value && !microphone.isInterrupted,
      isTurnToSpeak: computed(isTurnToSpeak),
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
  game.setZroom({ isStarted: 1 })
  game.setGameSelf({ isSelf: 1, userBase: {}, userGame: { seqId: 2 } } as never)
})
afterEach(() => {
  scope.stop()
  vi.useRealTimers()
})

const enter = async (phase: number, speaker: number | null = null) => {
  // Speaker and phase change in the same tick, so the watcher sees them as one step, not as a new
  // speaker in the old phase.
  useGame().setTalkPlayer(speaker)
  useGame().setGameStatus(phase)
  await nextTick()
}

it('only evil players speak and hear others at night, also if they enter then', async () => {
  const voice = scope.run(usePhaseSound)!
  expect(hears.all).toBe(false)
  const state = () => {
    // Closes first, so that `toggle` tries to open: the first value then tells whether the phase
    // allows speaking.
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
  await enter(7000)
  expect(state()).toEqual([false, true])
})

it("opens the speaker's microphone, for the first speaker after the announcement", async () => {
  const voice = scope.run(usePhaseSound)!
  await enter(8000, 2)
  await vi.advanceTimersByTimeAsync(9900)
  expect([voice.isSay.value, voice.ifAudioPlay.value]).toEqual([false, true])
  await vi.advanceTimersByTimeAsync(200)
  expect([voice.isSay.value, voice.ifAudioPlay.value]).toEqual([true, false])

  const over = vi.spyOn($API.gameC, 'submitAction')
  const reply = (errno: number) => Promise.resolve({ error: { errno } } as never)
  const lost = () => Promise.reject(new Error('lost'))
  // If the server hasn't accepted the end of the speech, the microphone opens again.
  for (const [answer, isOver] of [
    [lost, false],
    [() => reply(500), false],
    [() => reply(200), true],
  ] as const) {
    over.mockImplementationOnce(answer)
    void voice.overSay()
    // `overSay` locks the microphone before it awaits the reply, so the turn looks over at once.
    expect([voice.isSay.value, voice.isTurnToSpeak.value]).toEqual([false, false])
    await vi.advanceTimersByTimeAsync(0)
    expect([voice.isSay.value, voice.isTurnToSpeak.value]).toEqual([!isOver, !isOver])
  }

  await enter(8000, 3)
  expect(voice.isMicrophoneLocked.value).toBe(true)
  // The phase is the same, so the new speaker's turn begins at once, without a second
  // announcement.
  await enter(8000, 2)
  expect(voice.isSay.value).toBe(true)
})

it("a tap opens a silent microphone during the player's turn, and ends the turn if that fails", async () => {
  const voice = scope.run(usePhaseSound)!
  const end = vi
    .spyOn($API.gameC, 'submitAction')
    .mockResolvedValue({ error: { errno: 200 } } as never)
  end.mockClear()
  const beginSilent = async (round: number) => {
    microphone.works = false
    voice.close()
    // Another round makes this a new turn, in which a tap may try the microphone once more before
    // it ends the speech.
    useGame().setCurrentRound(round)
    await enter(10500, 2)
    expect([voice.isSay.value, voice.isTurnToSpeak.value]).toEqual([false, true])
  }
  const tap = async () => {
    // Not awaited: if the microphone opens, the promise inside `overSay` never resolves.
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
  // The first tap only opens the microphone and sends nothing; the second finds the player heard
  // and ends the turn.
  expect(await tap()).toEqual([true, 0])
  expect(await tap()).toEqual([false, 1])

  // A phone call has interrupted the microphone: a tap reopens it.
  await beginSilent(4)
  microphone.works = true
  microphone.appear()
  microphone.isInterrupted = true
  expect(await tap()).toEqual([true, 1])
  expect(microphone.isInterrupted).toBe(false)

  await beginSilent(3)
  expect(await tap()).toEqual([false, 2])
  microphone.works = true
})

it('cancels an announced speech if the phase ends before it begins', async () => {
  const voice = scope.run(usePhaseSound)!
  useGame().setVoteCountDownTime(25)
  await enter(10500, 2)
  await enter(12000, 2)
  // Player 2 is still the speaker, so a start that wasn't cancelled would unlock and open the
  // microphone in the new phase.
  await vi.advanceTimersByTimeAsync(20_000)
  expect([voice.isSay.value, voice.isMicrophoneLocked.value]).toEqual([false, true])
})

it("opens each nominator's microphone only while the player sees the room", async () => {
  const voice = scope.run(usePhaseSound)!
  await enter(10500, 3)
  expect([voice.isSay.value, voice.isMicrophoneLocked.value]).toEqual([false, true])
  void setForeground(false)
  // The turn begins and unlocks the microphone, but it doesn't open by itself while the page is in
  // the background.
  await enter(10500, 2)
  expect([voice.isSay.value, voice.isMicrophoneLocked.value]).toEqual([false, false])
  void setForeground(true)
  useGame().setNewestStatus({ gId: 7, serverTime: 1 })
  await nextTick()
  expect(voice.isSay.value).toBe(true)
})

it('plays the narration of a phase, except to players who have just entered', async () => {
  scope.run(usePhaseSound)
  const clips = () => useGame().gameCBgAudioArray.map(({ filePath }) => filePath.split('/').at(-1))
  await enter(3000)
  expect(clips()).toEqual([])
  await enter(9000)
  expect(clips()).toEqual(['ziyoufayn.mp3'])
})

it('closes the microphone when the same phase of another day begins', async () => {
  const voice = scope.run(usePhaseSound)!
  await enter(9000)
  voice.toggle()
  // The phase number stays 9000; the changed round alone makes `phaseKey` differ, so that the
  // phase begins again.
  useGame().setCurrentRound(4)
  await enter(9000)
  expect(voice.isSay.value).toBe(false)
})
