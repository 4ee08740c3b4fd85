/*
 * Checks which ends of sounds are reported as events. The simulated `playSound` plays nothing:
 * each call adds a function to `playing` that ends its sound with a given result, in the order of
 * the calls. After ending a sound, a test awaits `settle`, so that the promise callbacks have run
 * before it looks at `emit`.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { Sound } from '../sound'
import { effectPlayer } from './effects'

type End = Awaited<Sound['done']>
const playing: ((how: End) => void)[] = []

vi.mock('../sound', () => ({
  playSound: (): Sound => {
    let end!: (how: End) => void
    const done = new Promise<End>((resolve) => (end = resolve))
    playing.push(end)
    return { done, stop: () => end('stopped'), setVolume: () => {} }
  },
}))

const emit = vi.fn()
const settle = () => new Promise((resolve) => setTimeout(resolve))

beforeEach(() => {
  playing.length = 0
  emit.mockClear()
})

test('each effect reports its own end, even if its file is missing', async () => {
  const player = effectPlayer(emit)
  player.playEffect({ soundId: 1, filePath: 'clip' })
  player.playEffect({ soundId: 2, filePath: 'missing' })
  playing[1]('failed')
  await settle()
  expect(emit.mock.calls).toEqual([['AudioEffectFinished', 2]])
  playing[0]('ended')
  await settle()
  expect(emit).toHaveBeenLastCalledWith('AudioEffectFinished', 1)
})

test('effects and music that are stopped or replaced report nothing', async () => {
  const player = effectPlayer(emit)
  player.playEffect({ soundId: 1, filePath: 'old list' })
  await player.stopAllEffects()
  player.playEffect({ soundId: 1, filePath: 'cut short' })
  player.playEffect({ soundId: 1, filePath: 'new list' })
  player.startAudioMixing('day')
  player.startAudioMixing('night')
  player.stopAudioMixing()
  await settle()
  expect(emit).not.toHaveBeenCalled()
  // Index 2 is "new list", after "old list" (0) and "cut short" (1). It is still the current sound
  // with id 1, so its end counts.
  playing[2]('ended')
  await settle()
  expect(emit.mock.calls).toEqual([['AudioEffectFinished', 1]])
})
