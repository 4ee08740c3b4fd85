/*
 * Checks what remains on the phone, and what the player is told, after each way to leave an
 * account: signing out, deletion, and a sign-in on another phone. Storage and stores are real,
 * while requests, messages and page changes are faked. The fake clock lets the tests look at the
 * state just before and after the delayed removal, and have replies arrive after the next sign-in.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { loadLaunchArguments, storage } from '@/kit'
import type { MedalNoticeItem } from '@/records'
import { endLink, linkedRoom, readLink } from '@/room/session/roomLink'
import { useGame } from '@/store'
import { deleteAccount, logOut, obeySignOut } from './signOut'

const kit = vi.hoisted(() => ({
  http: vi.fn(),
  networkType: vi.fn(),
  reLaunch: vi.fn(),
  toast: vi.fn(),
}))
vi.mock('@/kit', async (original) => ({ ...(await original<object>()), ...kit }))

/**
 * Belongs to the player, so each way of leaving removes it. The values in `phone` outlast a
 * sign-out and go only with a deleted account.
 */
const account = {
  uid: 'me',
  userInfo: { userBase: { tolvaneId: 5 } },
  youngStatus: '1',
  phone: '13800000003',
  phoneRegion: '+86',
}
const phone = { canChangeSex: 1, staticVersion: '7' }
const proof = { telNum: '13800000003', verifyCode: '1234', reason: '我想休息很长一段时间' }

/**
 * Reads each key through `storage`, so that values compare in the form in which they were set. The
 * cast only satisfies the types.
 */
const stored = () =>
  Object.fromEntries(Object.keys(localStorage).map((key) => [key, storage.get(key as 'uid')]))
const answer = (errno: number, errmsg = '') =>
  kit.http.mockResolvedValue({ status: 200, headers: {}, body: { error: { errno, errmsg } } })

beforeEach(() => {
  vi.useFakeTimers()
  storage.clear()
  setActivePinia(createPinia())
  Object.entries({ ...account, ...phone }).forEach(([key, value]) =>
    storage.set(key as 'uid', value as never),
  )
  kit.networkType.mockResolvedValue('wifi')
  answer(200)
})
afterEach(() => {
  vi.useRealTimers()
  vi.clearAllMocks()
})

// `meanwhile` is what storage holds 1 ms before the sign-in page opens, and `after` is what it
// holds then. Only a sign-out by another phone keeps the account until the last moment; the other
// ways have removed it by then.
it.each([
  ['signs out', logOut, '退出登录成功', 1000, phone, phone],
  [
    'signs out while the server is down',
    () => {
      kit.http.mockRejectedValue({ errMsg: 'no answer' })
      return logOut()
    },
    ...(['退出登录成功', 1000, phone, phone] as const),
  ],
  [
    'is signed out by another phone',
    () => obeySignOut('me'),
    ...(['您的账号已经在别的设备上登录', 1500, { ...account, ...phone }, phone] as const),
  ],
  ['deletes the account', () => deleteAccount(proof), '注销成功', 1500, {}, {}],
])(
  'data that the phone keeps of a player who %s',
  async (_, leave, notice, time, meanwhile, after) => {
    // Not awaited: it may wait for timers that only move with the lines below.
    void leave()
    await vi.advanceTimersByTimeAsync(time - 1)
    expect(kit.toast.mock.calls).toEqual([[notice]])
    expect(stored()).toEqual(meanwhile)
    expect(kit.reLaunch).not.toHaveBeenCalled()
    await vi.advanceTimersByTimeAsync(1)
    expect(stored()).toEqual(after)
    expect(kit.reLaunch.mock.calls).toEqual([['/pages/users/login/index']])
  },
)

it.each([
  ['signs out', logOut, '退出登录成功', 'next'],
  ['signs out of a server that keeps the account key', logOut, '退出登录成功', 'me'],
  ['deletes the account', () => deleteAccount(proof), '注销成功', 'next'],
])(
  'a player who %s gets one message even if the only reply is the end of the session',
  async (_, leave, notice, key) => {
    // The request fails after 10 s. The push at 2 s ends the session first, and the player is
    // signed in again at 4 s, so the failure meets a new session.
    kit.http.mockReturnValue(new Promise((_answer, lose) => setTimeout(lose, 10_000)))
    leave().catch(() => {})
    await vi.advanceTimersByTimeAsync(2000)
    void obeySignOut('me')
    await vi.advanceTimersByTimeAsync(2000)
    // The player signs in again. The late failure of the first request must change nothing.
    storage.set('uid', key)
    await vi.runAllTimersAsync()
    expect(kit.toast.mock.calls).toEqual([[notice]])
    expect(kit.reLaunch).toHaveBeenCalledTimes(1)
    expect(storage.get('uid')).toBe(key)
  },
)

it.each([
  ['there is no network', logOut, '网络状况不佳，请检查后重试'],
  ['the server refuses the deletion', () => deleteAccount(proof), '验证码错误'],
])('the player stays signed in if %s', async (_, leave, notice) => {
  // Applies to both rows. The deletion still shows the server's message, so it does not depend on
  // this check.
  kit.networkType.mockResolvedValue('none')
  answer(500, '验证码错误')
  await leave()
  await vi.runAllTimersAsync()
  expect(kit.toast.mock.calls).toEqual([[notice]])
  expect(stored()).toEqual({ ...account, ...phone })
  expect(kit.reLaunch).not.toHaveBeenCalled()
})

it('after a refused deletion, a sign-in on another phone still shows its message', async () => {
  answer(500, '验证码错误')
  await deleteAccount(proof)
  // The refused deletion must not leave a mark that a sign-out is in progress, or this one would
  // stay silent and keep the account.
  void obeySignOut('me')
  await vi.runAllTimersAsync()
  expect(kit.toast).toHaveBeenLastCalledWith('您的账号已经在别的设备上登录')
  expect(stored()).toEqual(phone)
})

it.each([
  ['was opened can be opened again', () => endLink(8264), ''],
  ['still waits goes on waiting', () => {}, 8264],
])('a link that %s for the next player', async (_, follow, waiting) => {
  const tap = async () => {
    history.replaceState(null, '', '?roomId=8264&t=1')
    await loadLaunchArguments()
    readLink()
  }
  await tap()
  // Either marks the link as followed or leaves it waiting. Signing out must forget the first
  // state, so that the same link works again, but must keep a room that still waits.
  follow()
  void logOut()
  await vi.runAllTimersAsync()
  expect(linkedRoom()).toBe(waiting)
  await tap()
  expect(linkedRoom()).toBe(8264)
})

it('the next player does not get the medals of a deleted account', async () => {
  const game = useGame()
  game.keepMedalsOf(5)
  game.setWaitMedalArr([{ id: 1 } as MedalNoticeItem])
  void deleteAccount(proof)
  await vi.runAllTimersAsync()
  // Switching to another id is what would bring up medals left behind in the store.
  game.keepMedalsOf(6)
  expect(game.waitMedalArr).toEqual([])
})
