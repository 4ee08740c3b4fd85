/*
 * Checks how long the link to a room waits, what drops it and when it counts again. `start` acts
 * as a reload, with a new store but the same address, while `tap` puts a link into the address and
 * reads it. Before each test, the link to room 8264 already waits.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it } from 'vitest'
import { loadLaunchArguments, storage } from '@/kit'
import { dropLinkOnHide, endLink, followLink, linkedRoom, readLink } from './roomLink'
import { useEntering } from './useEntering'

const start = async () => {
  setActivePinia(createPinia())
  await loadLaunchArguments()
  readLink()
}
const tap = async (link: string) => {
  history.replaceState(null, '', link)
  await loadLaunchArguments()
  readLink()
}

beforeEach(async () => {
  sessionStorage.clear()
  storage.clear()
  storage.set('realNameStatus', 1)
  await start()
  await tap('?roomId=8264&t=1')
  expect(linkedRoom()).toBe(8264)
})

it('a link that has led into its room does so no more, nor after a reload', async () => {
  // Clears the waiting room but keeps stamp 1, so the same link opens nothing when it is read
  // again.
  endLink(8264)
  await tap('?roomId=8264&t=1')
  expect(linkedRoom()).toBe('')
  await start()
  expect(linkedRoom()).toBe('')
})

const lookAwayOnTheWay = () => {
  endLink(8264)
  return useEntering().run(async () => {
    // No link waits any more, so `dropLink` does nothing here. The stamp is freed only because
    // `isEntering` is true while this function runs.
    dropLinkOnHide()
    return false
  })
}

/** The version check ends before any page stands. */
const checkEarly = () => {
  storage.set('uid', 'me')
  followLink()
}

it.each([
  ['he looked away before its room was found', dropLinkOnHide],
  ['he looked away before its room let him in', lookAwayOnTheWay],
  ['no page could lead him there', checkEarly],
])('a link is dropped, and counts at the next tap: %s', async (_, drop) => {
  await drop()
  readLink()
  expect(linkedRoom()).toBe('')
  await tap('?roomId=8264&t=1')
  expect(linkedRoom()).toBe(8264)
})

it('a link waits for a new player, though he looks away or the page is loaded again', async () => {
  storage.remove('realNameStatus')
  dropLinkOnHide()
  // The stamp is already known, but as a room still waits, the launch arguments are kept for the
  // reload below.
  readLink()
  expect(linkedRoom()).toBe(8264)
  await start()
  expect(linkedRoom()).toBe(8264)
})
