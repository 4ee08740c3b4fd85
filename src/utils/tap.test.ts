/*
 * Clicks three buttons of one component in quick succession, and checks which actions run and
 * which taps sound.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createApp, h, ref, withDirectives } from 'vue'
import { useSound } from '@/store'
import { useTap } from './tap'

beforeEach(() => {
  vi.useFakeTimers()
  // The app below installs no Pinia, so `useSound` finds its store through the active one.
  setActivePinia(createPinia())
})
afterEach(() => vi.useRealTimers())

test('after a tap, all controls of a component ignore taps for 500 ms', async () => {
  const done: string[] = []
  const seat = ref(1)
  const host = document.createElement('div')
  createApp({
    setup() {
      // Called once per component: the buttons share the lock in its closure.
      const vTap = useTap()
      const button = (action: () => void, modifiers = {}) =>
        withDirectives(h('button'), [[vTap, action, '', modifiers]])
      return () => [
        button(() => done.push(`seat ${seat.value}`)),
        button(() => done.push('vote')),
        button(() => done.push('close'), { free: true, silent: true }),
      ]
    },
  }).mount(host)
  const [pick, vote, close] = host.querySelectorAll('button')
  const clicks = vi.spyOn(useSound(), 'setSoundChannelTwo')

  pick.click()
  vote.click()
  close.click()
  expect(done).toEqual(['seat 1', 'close'])
  // Only `pick` sounds: `vote` was ignored before its sound, and `close` is silent.
  expect(clicks).toHaveBeenCalledOnce()

  // Ends the lock that `pick` started; `close` is free and started none.
  vi.advanceTimersByTime(500)
  vote.click()
  expect(done.at(-1)).toBe('vote')
})
