/*
 * Drives the real sign-in pages inside a real `AppFrame`, with API replies that the tests control.
 * Pages are opened with `reLaunch`, operated through the DOM, and judged by the page stack,
 * storage and calls to `startSession`. One frame and one Pinia serve all tests, so state such as
 * the countdown or the open page carries over unless a test sets it.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import { createApp, nextTick } from 'vue'
import { $API } from '@/api'
import { pageStack, reLaunch, registerPages, storage } from '@/kit'
import AppFrame from '@/kit/frame/AppFrame.vue'
import { navigationsEnd, setForeground } from '@/kit/pages'
import { useUser } from '@/store'

const startSession = vi.hoisted(() => vi.fn())
// Just `startSession` is replaced. Ending the previous session stays real, so its effect on
// storage can be checked.
vi.mock('@/app/session', async (original) => ({ ...(await original<object>()), startSession }))
vi.mock('@/kit', async (original) => ({
  ...(await original<object>()),
  hasApp: async () => true,
  hasProvider: () => true,
  pushClientId: () => 'phone',
  signInWith: async () => ({ code: 'of WeChat' }),
}))

const login = 'pages/users/login'
/**
 * Renders nothing, for pages where it matters only that they were opened.
 */
const empty = { load: async () => ({ default: { render: () => null } }) }
const home = 'pages/tabbar/index/index'
registerPages(
  [
    { path: `${login}/index`, load: () => import('./index.vue') },
    { path: `${login}/getPhone`, load: () => import('./getPhone.vue') },
    { path: `${login}/authCode`, load: () => import('./authCode.vue') },
    { path: `${login}/authLogin`, load: () => import('./authLogin.vue') },
    { path: `${login}/perfectInfo`, ...empty },
    { path: home, ...empty },
    { path: 'elsewhere', ...empty },
  ],
  [{ path: home, text: '', icon: '', selectedIcon: '' }],
)
document.body.innerHTML = '<div id="frame"></div>'
const pinia = createPinia()
// Makes the tests' own `useUser()` return the same store that the mounted pages use.
setActivePinia(pinia)
createApp(AppFrame).use(pinia).mount('#frame')

/**
 * During a page change the old view can still be in the document, so views that are leaving or
 * replaced are skipped.
 */
const find = <T extends HTMLElement>(selector: string) =>
  document.querySelector<T>(`.page-view:not(.leaving, .replaced) ${selector}`)!
const tap = async (selector: string) => {
  await vi.waitFor(() => expect(find(selector)).toBeTruthy())
  find(selector).click()
}
const type = async (text: string) => {
  await vi.waitFor(() => expect(find('input')).toBeTruthy())
  const input = find<HTMLInputElement>('input')
  input.value = text
  // Setting `value` from code fires no event, so the page would not notice the text without this.
  input.dispatchEvent(new Event('input'))
  await vi.waitFor(() => expect(input.value).toBe(text))
}
const byWechat = async () => {
  await tap('[role=checkbox]')
  await tap('[aria-label=微信]')
}
/**
 * Last used phone number. Each sign-in takes the next one: a number gets only one code a minute.
 */
let number = 13_800_000_000
const byNumber = async () => {
  await type(`${++number}`)
  await tap('.primary')
}

const error = { errno: 200, errmsg: '', usermsg: '' }
const binding = 'wechatCode=c&type=wx&needReg=0'

// Columns: title, first page, the player's action, the API method it calls, changes to the default
// reply, the page that follows, and the `uid` stored then. An empty `uid` means that the step
// signs nobody in: with `needBindPhone: 1`, for example, the phone number must be bound first.
test.each<[string, string, () => Promise<void>, keyof typeof $API.user, object, string, string]>([
  ['SMS code', 'authCode', () => type('1234'), 'sendCode', {}, home, 'me'],
  ['bound number', `authCode?${binding}`, () => type('1234'), 'wehcatBindPhone', {}, home, 'me'],
  ['WeChat', 'index', byWechat, 'wechatLogin', {}, home, 'me'],
  ['new player', 'index', byWechat, 'wechatLogin', { needReg: 1 }, `${login}/perfectInfo`, 'me'],
  ['no number', 'index', byWechat, 'wechatLogin', { needBindPhone: 1 }, `${login}/getPhone`, ''],
  ['send code', `getPhone?${binding}`, byNumber, 'getAuthCode', {}, `${login}/authCode`, ''],
  ['bind WeChat', 'authLogin?needReg=0', () => tap('.wechat'), 'bindWechat', {}, home, ''],
])(
  'the sign-in step "%s" takes effect only if the player stays on the page',
  async (_, page, act, call, flags, next, uid) => {
    const reply = { error, uId: 'me', needReg: 0, needBindPhone: 0, ...flags }
    // The profile never loads here, and signing in must succeed all the same.
    vi.spyOn($API.user, 'getUserInfo').mockRejectedValue({})
    vi.spyOn($API.statistics, 'submit').mockResolvedValue({ error })
    for (const leaves of [true, false]) {
      storage.clear()
      // Another player has signed in in another tab of the browser.
      storage.set('uid', 'you')
      storage.set('userInfo', { userBase: { tolvaneId: 6 } } as never)
      startSession.mockClear()
      await reLaunch(`/${login}/${page}`)
      // Holds the reply back until the test calls `answer`, so that the player can leave while the
      // request is running.
      let answer = () => {}
      const asked = vi
        .spyOn($API.user, call)
        .mockReset()
        .mockReturnValue(
          new Promise((resolve) => (answer = () => resolve(reply as never))) as never,
        )
      await act()
      // Leaving before the request has been sent would test nothing, so wait for it first.
      await vi.waitFor(() => expect(asked).toHaveBeenCalled())
      if (leaves) await reLaunch('/elsewhere')
      answer()
      if (!leaves) await vi.waitFor(() => expect(pageStack()).toEqual([next]))
      // If the player has left, there is no change to wait for. This lets handlers of the reply
      // run, so that a wrong page change would have begun before `navigationsEnd` waits for it.
      await new Promise((resolve) => setTimeout(resolve))
      await navigationsEnd()
      expect(pageStack()).toEqual([leaves ? 'elsewhere' : next])
      const isIn = !leaves && !!uid
      // After a sign-in, `uid` is `me` and the other player's `userInfo` is gone, with none in its
      // place as the profile failed. Otherwise `you` and the old `userInfo` must be untouched.
      expect([storage.get('uid'), !!storage.get('userInfo')]).toEqual([isIn ? uid : 'you', !isIn])
      if (isIn) expect(storage.get('deviceId')).toBe('phone')
      expect(startSession).toHaveBeenCalledTimes(isIn ? 1 : 0)
    }
  },
)

test('if the reply to a code is lost, the player can send the same code again', async () => {
  await reLaunch(`/${login}/authCode`)
  const refusal = { error: { ...error, errno: 500 } } as never
  const asked = vi.spyOn($API.user, 'sendCode').mockReset()
  // The fourth digit sends the code by itself and that reply is lost; the tap on the button sends
  // it again, and this time the server refuses it.
  asked.mockRejectedValueOnce('lost').mockResolvedValue(refusal)
  await type('1234')
  await tap('.primary')
  await vi.waitFor(() => expect(asked).toHaveBeenCalledTimes(2))
  expect(asked.mock.calls[1]).toEqual(asked.mock.calls[0])
  await vi.waitFor(() => expect(find('.primary')).toBeNull())
})

test('the code page keeps its phone number if another tab removes the stored one', async () => {
  storage.set('phone', '13800000001')
  await reLaunch(`/${login}/authCode`)
  // Changes storage while the app is in the background, as another tab would, and returns the
  // number shown once it is back in front.
  const shownAfter = async (change: () => void) => {
    await setForeground(false)
    change()
    await setForeground(true)
    await nextTick()
    return find('b').textContent
  }
  expect(await shownAfter(() => storage.remove('phone'))).toBe('13800000001')
  // A number that was replaced, not removed, is taken over.
  expect(await shownAfter(() => storage.set('phone', '13800000002'))).toBe('13800000002')
})

test('after binding a phone number, the player can request another code at once', async () => {
  await reLaunch(`/${login}/authCode?${binding}`)
  // Starts a countdown as if a code had just been sent. Binding must set it back to 0, or the next
  // request would have to wait.
  useUser().setDownTimer(60)
  const bound = { error, uId: 'me', needReg: 1 } as never
  vi.spyOn($API.user, 'wehcatBindPhone').mockReset().mockResolvedValue(bound)
  await type('1234')
  await vi.waitFor(() => expect(pageStack()).toEqual([`${login}/perfectInfo`]))
  expect(useUser().countDownTime).toBe(0)
})
