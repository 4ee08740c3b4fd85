/*
 * Drives `useScene` through the store, without a component: a step stores a message and a phase,
 * waits a tick, and reads the name of the scene. An effect scope owns the watcher of each test and
 * stops it afterwards.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { effectScope, type EffectScope, nextTick } from 'vue'
import { useGame } from '@/store'
import { useScene } from './useScene'

let scope: EffectScope
let scene: ReturnType<typeof useScene>

const setPhase = async (phase: number, message?: object) => {
  // Both changes come before the tick, so the watcher sees the message and the phase together in
  // one run.
  if (message) useGame().setQueryListMsg(message)
  useGame().setGameStatus(phase)
  await nextTick()
  return scene.value?.name
}

beforeEach(() => {
  vi.useFakeTimers()
  setActivePinia(createPinia())
  scope = effectScope()
  scene = scope.run(() => useScene())!
})
afterEach(() => {
  scope.stop()
  vi.useRealTimers()
})

it('shows the scenes of a challenge when their messages arrive, also for seat 0', async () => {
  const record = { lanchSeqId: 0, acceptSeqId: '1', failSeqId: 0 }
  expect(await setPhase(4000, record)).toBeUndefined()
  expect(await setPhase(5000)).toBeUndefined()
  expect(await setPhase(5000, { lanchSeqId: '0', acceptSeqId: 1 })).toBe('challenge')
  // The copy matters: the watcher compares references, so only a new object counts as a new
  // message.
  expect(await setPhase(5200, { ...record })).toBe('result')
  expect(await setPhase(6000, { ...record, failSeqId: -1 })).toBeUndefined()
  expect(await setPhase(6000, { ...record })).toBe('shot')
  expect(await setPhase(7000)).toBe('shot')
  expect(await setPhase(2000)).toBeUndefined()
})

it('closes a scene if no new phase arrives for 15 seconds', async () => {
  await setPhase(6000, { failSeqId: 2 })
  vi.advanceTimersByTime(14_000)
  expect(await setPhase(7000)).toBe('shot')
  vi.advanceTimersByTime(14_000)
  // Phase 7000 restarted the limit: 28 seconds have passed since phase 6000, but only 14 since the
  // last change.
  expect(scene.value?.name).toBe('shot')
  vi.advanceTimersByTime(1500)
  expect(scene.value).toBeUndefined()
})
