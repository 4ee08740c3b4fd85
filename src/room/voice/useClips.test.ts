/*
 * Checks the order in which queued clips are played, with a fake `playSound` that records each
 * start and stop in `played`. A clip lasts until the test calls `end`, and `settle` then lets the
 * pending promises and watchers run.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { useGame } from '@/store'
import { useClips } from './useClips'

const played: string[] = []
let isOutputKept = false
/**
 * Each new clip overwrites this, so it ends only the clip that was started last.
 */
let end: (how: 'ended' | 'failed') => void
vi.mock('@/kit', async (original) => ({
  ...(await original<object>()),
  needSound() {
    isOutputKept = true
    return () => (isOutputKept = false)
  },
  playSound(src: string) {
    played.push(src)
    const done = new Promise((resolve) => (end = resolve))
    return { done, stop: () => played.push('stop') }
  },
}))

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const settle = () => vi.advanceTimersByTimeAsync(0)
const say = async (...clips: { src: string; force?: boolean }[]) => {
  clips.forEach(useGame().pushWaitPlayAudio)
  await settle()
}

it('plays clips one after another; a forced clip replaces those before it', async () => {
  setActivePinia(createPinia())
  const scope = effectScope()
  scope.run(useClips)
  await say({ src: 'a' }, { src: 'b' }, { src: 'c' })
  end('ended')
  await settle()
  expect(played.splice(0)).toEqual(['a', 'b'])

  // 'b' is still playing and 'c' waits: 'd' must stop the one and drop the other, but keep 'e'
  // behind it.
  await say({ src: 'd', force: true }, { src: 'e' })
  expect(played.splice(0)).toEqual(['stop', 'd'])
  end('ended')
  await settle()
  expect(played.splice(0)).toEqual(['e'])

  // 'f' waits behind 'e', which is still playing. So it is 'e' that fails below, and 'f' is
  // dropped unplayed.
  await say({ src: 'f' })
  end('failed')
  await settle()
  expect([played.splice(0), useGame().waitPlayAudio]).toEqual([[], []])
  expect(isOutputKept).toBe(true)
  scope.stop()
  expect(isOutputKept).toBe(false)
})
