import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { openPages, storage } from '@/kit'
import { endLink, linkedRoom, restoreLink } from '@/room/entry/roomLink'
import { useGame } from '@/store'
import { leftPage } from './leftPage'

const app = vi.hoisted(() => ({ hide: () => {}, show: () => {} }))
vi.mock('@/kit', async (original) => ({
  ...(await original<object>()),
  onAppHide: (hook: () => void) => (app.hide = hook),
  onAppShow: (hook: () => void) => (app.show = hook),
}))

const room = '/pages/affair/gameB/gameB?gId=7&zId=8264'
const codePage = '/pages/users/login/authCode'
const minute = 60_000

/** Starts the app, perhaps by a link to a room. */
const start = (linked?: number) => {
  setActivePinia(createPinia())
  if (linked) restoreLink(linked)
  return leftPage()
}
const leave = (...urls: string[]) => {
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
  ['his room', room, 9 * minute, room],
  ['his room after a long time', room, 11 * minute, ''],
  ['his room after the clock was set back', room, -60 * minute, ''],
  ['his new profile', '/pages/users/login/perfectInfo', minute, '/pages/users/login/perfectInfo'],
  ['a page that keeps nothing', '/pages/commonly/set/set', 0, ''],
  ['a guide to the game', '/pages/affair/game/gameTutorial', 0, ''],
  ['a secret', `${codePage}?wechatCode=secret&type=wx`, 0, ''],
])('a start leads back to %s', (_, url, time, page) => {
  leave('/pages/tabbar/index/index', url)
  expect(JSON.stringify({ ...localStorage })).not.toContain('secret')
  pass(time)
  expect(start()).toBe(page)
  // What ends the app while he sees it must not meet him again.
  expect(start()).toBe('')
})

it('a room is found again below another page, and forgotten once he is back', () => {
  leave(room, '/pages/affair/recharge/recharge')
  app.show()
  expect(start()).toBe('')
  leave(room, '/pages/affair/recharge/recharge')
  expect(start()).toBe(room)
})

it('who leaves a room at once to which he was brought back gets out of it, though not for long', () => {
  leave(room)
  start()
  leave(room)
  expect(start()).toBe('')

  leave(room)
  start()
  pass(minute)
  leave(room)
  expect(start()).toBe(room)
})

it('who has asked to leave a room is not brought back, though the answer comes when he has gone', () => {
  useGame().setExiting(true)
  leave(room)
  expect(start()).toBe('')
})

it('a code may be read twice, but not after it has signed him in', () => {
  for (let time = 0; time < 2; time++) {
    leave(codePage)
    expect(start()).toBe(codePage)
  }
  leave(codePage)
  storage.set('uid', 'me')
  expect(start()).toBe('')
})

it('a link comes before a room each time that he taps on it', () => {
  for (let time = 0; time < 2; time++) {
    expect(start(1001)).toBe('')
    expect(linkedRoom()).toBe(1001)
    // It has led him into its room.
    endLink(1001)
    leave(room)
  }
  expect(start()).toBe(room)
  expect(linkedRoom()).toBe('')
})

it('a link waits while a new player looks elsewhere for what his first room asks', () => {
  start(1001)
  leave('/pages/tabbar/index/index')
  expect(start()).toBe('')
  expect(linkedRoom()).toBe(1001)
})

it.each([
  ['tapped on again', 1001],
  ['named no more', undefined],
])('a link that is %s waits for a sign-in', (_, linked) => {
  start(1001)
  leave(codePage)
  expect(start(linked)).toBe(codePage)
  expect(linkedRoom()).toBe(1001)
})
