/*
 * Fires device and permission events on plain event targets that stand in for the browser's, and
 * checks how often the step has run and whether the stored refusal is still there.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { storage } from '@/kit'
import { useOnMicrophoneAvailable } from './useOnMicrophoneAvailable'

afterEach(() => vi.unstubAllGlobals())

it('runs the step when a microphone is plugged in or allowed; only the permission deletes a stored refusal', async () => {
  const mediaDevices = new EventTarget()
  const permission = Object.assign(new EventTarget(), { state: 'prompt' })
  vi.stubGlobal('navigator', { mediaDevices, permissions: { query: async () => permission } })
  const name = 'android.permission.RECORD_AUDIO'
  storage.set(name, 'NO')
  const step = vi.fn()
  const scope = effectScope()
  scope.run(() => useOnMicrophoneAvailable(step))
  // The permission arrives through a promise, so its changes can be listened to only after that
  // has resolved.
  await Promise.resolve()

  const change = (state: string) => {
    permission.state = state
    permission.dispatchEvent(new Event('change'))
    return [step.mock.calls.length, storage.get(name)]
  }
  mediaDevices.dispatchEvent(new Event('devicechange'))
  // The one call comes from the plugged-in device: a denial adds none.
  expect(change('denied')).toEqual([1, 'NO'])
  expect(change('granted')).toEqual([2, ''])
  scope.stop()
  expect(change('granted')).toEqual([2, ''])
})
