/*
 * Follows a tapped link from the address to the room that it asks for. Before each test the stores
 * and both storages are cleared and a link to room 8264 is left waiting. The tests then end or
 * drop that link, and tap the same address again.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it } from 'vitest'
import { loadLaunchArguments, storage } from '@/kit'
import { useEntryLock } from '@/room/entry/useEntryLock'
import { endLink, linkedRoom, readLink } from '@/room/session/roomLink'
import { dropLinkOnHide, followLink } from './followLink'

/**
 * Stands for a reload: the stores are new, but `sessionStorage`, `storage` and the address stay as
 * they were.
 */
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

it("a link that was followed doesn't work again, not even after a reload", async () => {
  endLink(8264)
  await tap('?roomId=8264&t=1')
  expect(linkedRoom()).toBe('')
  await start()
  expect(linkedRoom()).toBe('')
})

/**
 * Hides the app inside the entry lock, after the link has ended, so that `dropLinkOnHide` reaches
 * its `allowSameLink` branch.
 */
const lookAwayOnTheWay = () => {
  endLink(8264)
  return useEntryLock().run(async () => {
    dropLinkOnHide()
    return false
  })
}

/** Follows the link before the first page is open: the check for updates may end that early. */
const checkEarly = () => {
  storage.set('uid', 'me')
  followLink()
}

it.each([
  ['the app was hidden before the room was found', dropLinkOnHide],
  ['the app was hidden before the player was in the room', lookAwayOnTheWay],
  ['no page was open yet', checkEarly],
])('a link is dropped, but works when it is tapped again: %s', async (_, drop) => {
  await drop()
  readLink()
  expect(linkedRoom()).toBe('')
  await tap('?roomId=8264&t=1')
  expect(linkedRoom()).toBe(8264)
})

it('a link waits for a new player, even if the app is hidden or reloaded', async () => {
  // Without a verified real name, `dropLinkOnHide` returns before it drops anything.
  storage.remove('realNameStatus')
  dropLinkOnHide()
  readLink()
  expect(linkedRoom()).toBe(8264)
  await start()
  expect(linkedRoom()).toBe(8264)
})
