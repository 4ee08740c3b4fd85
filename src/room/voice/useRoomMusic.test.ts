/*
 * Runs the room music against a fake engine that only notes whether endless music is playing, with
 * a fake clock for the delay before the start.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { effectScope, nextTick } from 'vue'
import { useGame } from '@/store'
import { useRoomMusic } from './useRoomMusic'

it('repeats the music while `plays` returns true, and starts none after the page has closed', async () => {
  vi.useFakeTimers()
  setActivePinia(createPinia())
  const game = useGame()
  const state = { plays: false }
  game.bindEngine({
    adjustAudioMixingVolume() {},
    // Only a `cycle` of -1, which repeats without end, counts as playing.
    startAudioMixing: (_: string, { cycle }: { cycle: number }) => (state.plays = cycle === -1),
    stopAudioMixing: () => (state.plays = false),
  } as never)
  const scope = effectScope()
  const music = { file: '_doc/gamehMusic/pzBg.mp3', volume: 70, plays: () => game.isStart }
  scope.run(() => useRoomMusic(music))

  game.setStart(true)
  await vi.advanceTimersByTimeAsync(1000)
  expect(state.plays).toBe(true)
  game.setStart(false)
  await nextTick()
  expect(state.plays).toBe(false)

  // The page closes while the start is still pending. Without cancelling that timer, the music
  // would begin 1000 ms later, well within the 5000 ms below.
  game.setStart(true)
  await nextTick()
  scope.stop()
  await vi.advanceTimersByTimeAsync(5000)
  expect(state.plays).toBe(false)
  vi.useRealTimers()
})
