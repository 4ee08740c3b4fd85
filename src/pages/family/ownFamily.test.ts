/*
 * Tests what a player sees of a family: the list, the refuel sheet, the settings and the detail
 * page with its application button and tabs. Each test sets the replies of the API or of `pay`,
 * mounts one component through `open`, and then reads the text, the toasts or the callbacks.
 * Confirmation dialogs are answered with yes by the replaced `modal`, so a click leads straight to
 * the request. Mocks and storage are shared by the whole file, so tests set the values that they
 * depend on.
 */
import { afterEach, expect, test, vi } from 'vitest'
import type { Component } from 'vue'
import { $API } from '@/api'
import { storage, toast } from '@/kit'
import { mountPage } from '../../../tests/mountPage'
import FamilyPage from './detail/detail.vue'
import FamilySettings from './detail/components/FamilySettings.vue'
import RefuelSheet from './detail/components/RefuelSheet.vue'
import FamilyList from './index/index.vue'

const error = { errno: 200, errmsg: '', usermsg: '' }
/**
 * `vi.mock` is moved above the imports, so the function that its factory uses must be hoisted too.
 */
const pay = vi.hoisted(() => vi.fn())
vi.mock('@/account/paying', async (original) => ({ ...(await original<object>()), pay }))
vi.mock('@/kit', async (original) => ({
  ...(await original<object>()),
  modal: async () => true,
  toast: vi.fn(),
}))

const open = (page: Component, props = {}) => mountPage(page, props, { family_id: '7' }).host

afterEach(() => void vi.useRealTimers())

test('after creating a family, the player finds it above the list', async () => {
  vi.spyOn($API.jiazu, 'familylist').mockResolvedValue({ error, familyList: [] })
  storage.set('userInfo', { userBase: { family_id: 0 } } as never)
  const host = open(FamilyList)
  expect(host.textContent).toContain('成为族长')
  // The list is still mounted here: it has to react to the change in storage without being opened
  // again.
  storage.set('userInfo', { userBase: { family_id: 7 } } as never)
  await vi.waitFor(() => expect(host.textContent).toContain('我的家族'))
})

// An undefined reply leaves open whether the points were paid. `onBought` must be called once in
// that case too, so that the family's points are loaded again.
test.each([
  ['bought', { error }],
  ['perhaps bought', undefined],
])('activity points that were %s are shown at once', async (_, reply) => {
  pay.mockResolvedValue(reply)
  const onBought = vi.fn()
  const host = open(RefuelSheet, { show: true, info: {}, onBought })
  host.querySelector<HTMLElement>('.primary')!.click()
  await vi.waitFor(() => expect(onBought).toHaveBeenCalledOnce())
})

test("quick taps after a purchase don't buy again", async () => {
  vi.useFakeTimers()
  pay.mockResolvedValue({ error })
  const host = open(RefuelSheet, { show: true, info: {}, onBought() {} })
  const button = host.querySelector<HTMLElement>('.primary')!
  // The lock may be on the button or on an element around it, hence `closest`.
  const takesTaps = () => !button.closest('.tap-locked')
  // The sheet must have been open for a moment before its button takes taps.
  await vi.advanceTimersByTimeAsync(700)
  expect(takesTaps()).toBe(true)
  button.click()
  // The button is checked 650 ms and 1100 ms after the click, and is still locked both times. The
  // tap after each check prolongs the lock.
  for (const pause of [650, 450]) {
    await vi.advanceTimersByTimeAsync(pause)
    expect(takesTaps()).toBe(false)
    button.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true }))
  }
  // After a purchase, the button ignores taps for a moment. Each tap extends that, up to 1.5 s.
  await vi.advanceTimersByTimeAsync(420)
  // 650 + 450 + 420 = 1520 ms after the click, just past the limit of 1.5 s, so the last tap can't
  // hold the lock any longer.
  expect(takesTaps()).toBe(true)
})

test('the settings show the stored limit for the title of elder', () => {
  const host = open(FamilySettings, {
    info: { family_name: '', family_desc: '', elder_limit_level: 3 },
  })
  // The stored value is a level and not an amount: level 3 is displayed as `<3000`.
  expect(host.textContent).toContain('<3000')
})

test.each([
  [0, 'arrives', '已成功申请，请等待审核'],
  [7, 'arrives', '已加入家族'],
  [0, 'is lost', '已成功申请，请等待审核'],
])(
  'a player applies and is then in family %i (0 = none), and the reply %s: toast %s',
  async (...row) => {
    const [family_id, answer, text] = row
    storage.set('uid', 'x')
    const familyInfo = { cur_user_canjoin: 1, family_master_member: [], family_medal: [] }
    const replies = { familyinfo: { familyInfo }, memberlist: { memberList: [] } }
    // The cast to 'join' only satisfies the type checker; the loop replaces `familyinfo` and
    // `memberlist`.
    for (const [call, reply] of Object.entries(replies))
      vi.spyOn($API.jiazu, call as 'join').mockResolvedValue({ error, ...reply })
    vi.spyOn($API.jiazu, 'join').mockImplementation(async () => {
      // The `familyinfo` mock returns this same object, so the page finds the application when it
      // loads the family again. That is how it can report success although the reply was lost.
      familyInfo.cur_user_canjoin = 0
      if (answer === 'is lost') throw { errMsg: 'request:fail' }
      return { error }
    })
    const user = [{ userBase: { family_id }, userAsset: {} }]
    vi.spyOn($API.user, 'getUserInfo').mockResolvedValue({ error, userList: { user } } as never)
    const host = open(FamilyPage)
    await vi.waitFor(() => expect(host.querySelector('.primary')).toBeTruthy())
    host.querySelector<HTMLElement>('.primary')!.click()
    await vi.waitFor(() => expect(toast).toHaveBeenLastCalledWith(text))
    // Otherwise the toast of this row would still be the last call when the next row starts.
    vi.mocked(toast).mockClear()
  },
)

test('unsaved settings stay while another tab is open, unless another manager changes them', async () => {
  const family = { can_control: 1, family_master_member: [], family_medal: [], family_desc: 'old' }
  vi.spyOn($API.jiazu, 'memberlist').mockResolvedValue({ error, memberList: [] })
  const ask = vi.spyOn($API.jiazu, 'familyinfo')
  // Each reply gets its own copy, so a later change to `family` reaches the page only with the
  // next request.
  ask.mockImplementation(async () => ({ error, familyInfo: { ...family } as never }))
  const host = open(FamilyPage)
  // The settings stay in the document while another tab is open and are only hidden by their
  // style, so the selector skips a hidden form.
  const notice = () =>
    host.querySelector<HTMLTextAreaElement>('.settings:not([style*=none]) textarea')
  await vi.waitFor(() => expect(host.textContent).toContain('管理'))
  const [, members, , settings] = host.querySelectorAll<HTMLElement>('[role=tab]')
  const lookAtMembers = async () => {
    members.click()
    await vi.waitFor(() => expect(notice()).toBeNull())
    settings.click()
    await vi.waitFor(() => expect(notice()).toBeTruthy())
  }
  settings.click()
  await vi.waitFor(() => expect(notice()).toBeTruthy())
  notice()!.value = 'new'
  // Setting `value` by code fires no event, and the form learns of the new text only through
  // `input`.
  notice()!.dispatchEvent(new Event('input'))
  await lookAtMembers()
  expect(notice()!.value).toBe('new')
  // The draft 'new' was based on 'old'. Now that the stored text differs from 'old', the draft
  // must give way to it.
  family.family_desc = 'by another manager'
  await lookAtMembers()
  expect(notice()!.value).toBe('by another manager')
})
