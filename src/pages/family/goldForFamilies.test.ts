/*
 * Tests two purchases that end in a payment with gold diamonds: activity points in the refuel
 * sheet, and the founding of a family. In both, the first API call is answered with errno 435,
 * which opens a shared dialog; once the player agrees, the call goes out again and succeeds.
 * `open` mounts a page and returns a function that taps buttons by their text, `answers` prepares
 * the replies, and `agree` confirms the dialog. The dialog sits in the document, outside the
 * mounted host, so each test must leave it closed for the next.
 */
import { createPinia } from 'pinia'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { type App, type Component, createApp, h, ref } from 'vue'
import { $API } from '@/api'
import { storage } from '@/kit'
import FoundPage from './bianji/bianji.vue'
import RefuelSheet from './detail/components/RefuelSheet.vue'

/** Replaces the form by one that is already filled in. */
vi.mock('@/components/family/FamilyForm.vue', () => ({
  default: {
    emits: ['update:name', 'update:notice', 'update:picture'],
    // Emitting during setup fills the parent's fields as soon as the form is created.
    setup(_: object, { emit }: { emit: (event: string, text: string) => void }) {
      for (const name of ['name', 'notice', 'picture'])
        emit(`update:${name}`, '十个字的家族公告在这里')
      return () => null
    },
  },
}))

const ok = { errno: 200, errmsg: '', usermsg: '' }
const data = { surplusNormalCoin: 55, needTransGoldCoinNums: 6 }
let app: App
let account = 0

beforeEach(() => {
  storage.clear()
  storage.set('uid', `buyer ${++account}`)
  // Fills the body only if it is empty, because replacing its content would also remove a dialog
  // that an earlier test put there.
  document.body.innerHTML ||= '<div id="frame"></div>'
  const user = [{ userBase: {}, userAsset: { coinNum: 45, goldCoinNum: 500 } }]
  vi.spyOn($API.user, 'getUserInfo').mockResolvedValue({ error: ok, userList: { user } } as never)
})
afterEach(async () => {
  app.unmount()
  // All purchases share one dialog, which takes a moment to close.
  await vi.waitFor(() => expect(isAsked()).toBe(false))
})

const open = (page: Component) => {
  const host = document.createElement('div')
  app = createApp(page).use(createPinia())
  app.mount(host)
  // Taps the first button that contains the text: 'x 10' also matches 'x 100', so the order of the
  // buttons matters.
  return (text: string) =>
    [...host.querySelectorAll('button')].find((one) => one.textContent.includes(text))!.click()
}
const answers = (call: 'refuel' | 'create') =>
  vi
    .spyOn($API.jiazu, call)
    .mockReset()
    .mockResolvedValueOnce({ error: { ...ok, errno: 435, data } })
    .mockResolvedValue({ error: ok })
const question = () => document.querySelector<HTMLElement>('.mixed-payment')
const isAsked = () => !!question() && question()!.style.display !== 'none'
const agree = async () => {
  await vi.waitFor(() => expect(question()!.matches('.tap-locked')).toBe(false))
  question()!.querySelector('button')!.click()
}

test('activity points for a family are paid with gold diamonds if the player agrees', async () => {
  const show = ref(true)
  const onBought = vi.fn()
  const props = {
    info: { family_id: 7 },
    onBought,
    'onUpdate:show': (on: boolean) => (show.value = on),
  }
  const tap = open(() => h(RefuelSheet as Component, { ...props, show: show.value }))
  const refuel = answers('refuel')
  tap('x 10')
  await Promise.resolve()
  tap('支付')
  await vi.waitFor(() => expect(isAsked()).toBe(true))
  // The dialog about gold diamonds closes with the sheet, and reopens at the next attempt to buy.
  show.value = false
  await vi.waitFor(() => expect(isAsked()).toBe(false))
  show.value = true
  await Promise.resolve()
  tap('x 10')
  tap('支付')
  await vi.waitFor(() => expect(isAsked()).toBe(true))
  // Another amount is tapped while the dialog is open. The purchase must keep the 10 that the
  // player was asked about.
  tap('x 100')
  await agree()
  await vi.waitFor(() => expect(onBought).toHaveBeenCalled())
  // Two calls in all: the first attempt got errno 435, the second reopened the dialog without a
  // request, and agreeing sent the other call.
  expect(refuel.mock.calls).toMatchObject([[{ count: 10 }], [{ count: 10 }]])
})

test('a new family is paid with gold diamonds if its creator agrees', async () => {
  const tap = open(FoundPage)
  const create = answers('create')
  tap('申请创建家族')
  // `tap` throws while the button doesn't exist, so `waitFor` repeats it until the payment step is
  // rendered.
  await vi.waitFor(() => tap('确认支付'))
  await vi.waitFor(() => expect(isAsked()).toBe(true))
  await agree()
  await vi.waitFor(() => expect(create).toHaveBeenCalledTimes(2))
})
