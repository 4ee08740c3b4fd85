/*
 * Replays how the system ends the app in the background and the player starts it again. `leave`
 * fills the list of open pages and fires the hide hook, which stores the page; the next `start`
 * makes new stores and reads the page back through `leftPage`. Storage and the fake clock carry
 * over between starts, so the order of leaving, passing time and starting decides the result.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { openPages, storage } from '@/kit'
import { endLink, linkedRoom, restoreLink } from '@/room/session/roomLink'
import { useGame } from '@/store'
import { leftPage } from './leftPage'

/**
 * Hoisted, because the mock factory below runs before the rest of this module. Each start replaces
 * both hooks, so `leave` reaches only those of the latest start.
 */
const app = vi.hoisted(() => ({ hide: () => {}, show: () => {} }))
vi.mock('@/kit', async (original) => ({
  ...(await original<object>()),
  onAppHide: (hook: () => void) => (app.hide = hook),
  onAppShow: (hook: () => void) => (app.show = hook),
}))

const room = '/pages/affair/gameB/gameB?gId=7&zId=8264'
const codePage = '/pages/users/login/authCode'
const minute = 60_000

/** Starts the app. `linked` is the room of a link that the player has tapped. */
const start = (linked?: number) => {
  setActivePinia(createPinia())
  if (linked) restoreLink(linked)
  return leftPage()
}
const leave = (...urls: string[]) => {
  // Changes the array in place, since `leftPage` reads this same imported `openPages`.
  openPages.splice(0, openPages.length, ...urls.map((url) => ({ url }) as never))
  app.hide()
}
const pass = (ms: number) => vi.setSystemTime(Date.now() + ms)

beforeEach(() => {
  vi.useFakeTimers()
  storage.clear()
  start()
})
afterEach(() => vi.useRealTimers())

it.each([
  ['a room', room, 9 * minute, room],
  ['a room after a long time', room, 11 * minute, ''],
  ['a room after the clock was set back', room, -60 * minute, ''],
  ['a new profile', '/pages/users/login/perfectInfo', minute, '/pages/users/login/perfectInfo'],
  ['the settings', '/pages/commonly/set/set', 0, ''],
  ['a game tutorial', '/pages/affair/game/gameTutorial', 0, ''],
  ['a code page with a secret in its address', `${codePage}?wechatCode=secret&type=wx`, 0, ''],
])('the first page after the system has ended the app on %s', (_, url, time, page) => {
  leave('/pages/tabbar/index/index', url)
  // The secret must not even be written, so this searches the whole storage and not just the
  // returned page.
  expect(JSON.stringify({ ...localStorage })).not.toContain('secret')
  pass(time)
  expect(start()).toBe(page)
  // The next start doesn't open the page again: the page itself may have crashed the app.
  expect(start()).toBe('')
})

it('a room below another page is opened again, unless the player has returned to the app before', () => {
  leave(room, '/pages/affair/recharge/recharge')
  app.show()
  expect(start()).toBe('')
  leave(room, '/pages/affair/recharge/recharge')
  expect(start()).toBe(room)
})

it('a room that the app has opened again is not opened once more if the player leaves it at once', () => {
  leave(room)
  start()
  leave(room)
  expect(start()).toBe('')

  leave(room)
  start()
  // A minute is beyond the 20 seconds in which leaving a restored page counts as on purpose, so
  // the room is stored again.
  pass(minute)
  leave(room)
  expect(start()).toBe(room)
})

it('a player who is leaving a room is not brought back to it', () => {
  useGame().setExiting(true)
  leave(room)
  expect(start()).toBe('')
})

it('the code page is opened again each time until the player has signed in', () => {
  // The second round leaves the code page right after it was restored, which would count as on
  // purpose for a room.
  for (let time = 0; time < 2; time++) {
    leave(codePage)
    expect(start()).toBe(codePage)
  }
  leave(codePage)
  storage.set('uid', 'me')
  expect(start()).toBe('')
})

it('a link has priority over a room each time the player taps it', () => {
  // In the second round a stored room competes with the link. The link is already set when
  // `leftPage` runs, so the room gives way.
  for (let time = 0; time < 2; time++) {
    expect(start(1001)).toBe('')
    expect(linkedRoom()).toBe(1001)
    // The player has entered the room of the link.
    endLink(1001)
    leave(room)
  }
  expect(start()).toBe(room)
  expect(linkedRoom()).toBe('')
})

it('a link still waits if the system ends the app before the player has entered the room', () => {
  start(1001)
  // The home tab isn't a page that is restored, so an empty url is stored beside the linked room.
  leave('/pages/tabbar/index/index')
  expect(start()).toBe('')
  expect(linkedRoom()).toBe(1001)
})

it.each([
  ['tapped again', 1001],
  ['not in the address any more', undefined],
])('a link that is %s waits until the player has signed in', (_, linked) => {
  start(1001)
  leave(codePage)
  expect(start(linked)).toBe(codePage)
  expect(linkedRoom()).toBe(1001)
})
