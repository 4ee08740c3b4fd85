/*
 * Checks how long a room link stays in force while the player opens it, looks away, returns or
 * reloads the page. `start` plays a page load and `tap` a tap on a link. Each test begins with
 * room 8264 linked.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import { loadLaunchArguments, storage } from '@/kit'
import { useEntering } from '@/room/entry/useEntering'
import { useGame } from '@/store'
import { launch } from './launch'
import { hide, show } from './show'

/**
 * Replaces the stores but leaves both storages alone, as a reload does. What a link still does
 * afterwards can only come from there or from the address.
 */
const start = async () => {
  setActivePinia(createPinia())
  await loadLaunchArguments()
  launch()
  show()
}
const tap = async (link: string) => {
  history.replaceState(null, '', link)
  await loadLaunchArguments()
  show()
}
const linked = () => useGame().appOpenZoomId

beforeEach(async () => {
  vi.useFakeTimers()
  sessionStorage.clear()
  storage.clear()
  storage.set('realNameStatus', 1)
  await start()
  await tap('?roomId=8264&t=1')
  expect(linked()).toBe(8264)
})
afterEach(() => vi.useRealTimers())

it('a link that has led into its room does so no more, nor after a reload', async () => {
  useGame().setAppOpenZoomId('')
  await nextTick()
  await tap('?roomId=8264&t=1')
  expect(linked()).toBe('')
  await start()
  expect(linked()).toBe('')
})

/**
 * Clears the link as a successful entry would, but hides the app while the entry is running and
 * then lets it fail, so the link must not count as used.
 */
const lookAwayOnTheWay = () => {
  useGame().setAppOpenZoomId('')
  return useEntering().run(async () => {
    hide()
    return false
  })
}

it.each([
  ['before its room was found', hide],
  ['before its room let him in', lookAwayOnTheWay],
])('who looked away from a link %s may tap on it again', async (_, lookAway) => {
  await lookAway()
  await nextTick()
  show()
  expect(linked()).toBe('')
  await tap('?roomId=8264&t=1')
  expect(linked()).toBe(8264)
})

it('a link waits for a new player, though he looks away or the page is loaded again', async () => {
  storage.remove('realNameStatus')
  hide()
  await nextTick()
  show()
  expect(linked()).toBe(8264)
  await start()
  expect(linked()).toBe(8264)
})
