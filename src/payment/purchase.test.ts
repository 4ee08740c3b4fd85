/*
 * Checks that the error number of a reply leads to the right outcome: a toast, the recharge page
 * or the offer of a mixed payment. Dialog, navigation and toast are spies, while the pop-up is the
 * real component and is examined through the DOM. `handlePurchase` mounts that pop-up once and
 * keeps it, so the tests share it and their order matters.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { nextTick, ref } from 'vue'
import { $API } from '@/api'
import { storage } from '@/kit'
import type { ApiReply, MixedPaymentOffer } from '@/records'
import { handlePurchase } from './purchase'

/**
 * Vitest moves `vi.mock` above the imports, so its factory can only use spies that are created in
 * `vi.hoisted`.
 */
const kit = vi.hoisted(() => ({ modal: vi.fn(), navigateTo: vi.fn(), toast: vi.fn() }))
// The rest of the kit stays real, including the `storage` that a test below writes to.
vi.mock('@/kit', async (original) => ({ ...(await original<object>()), ...kit }))

const reply = (errno: number, errmsg = '', data?: MixedPaymentOffer): ApiReply => ({
  error: { errno, errmsg, usermsg: '', data },
})
const isHere = () => true
const popup = () => document.querySelector<HTMLElement>('.mixed-payment')!

beforeEach(() => {
  vi.clearAllMocks()
  // The pop-up's app doesn't install Pinia, so stores rely on this active instance.
  setActivePinia(createPinia())
  // Keep the frame of the last test: all purchases use the same pop-up.
  document.body.innerHTML ||= '<div id="frame"></div>'
  vi.spyOn($API.statistics, 'submit').mockResolvedValue(undefined)
})
afterEach(() => void vi.useRealTimers())

test('a refusal shows its own message, or else that of the caller', () => {
  const fallback = vi.fn()
  expect(handlePurchase(reply(200, 'SUCC'), { isHere, fallback })).toBe(true)
  expect(handlePurchase(reply(500, '座位已空'), { isHere, fallback: '送礼失败' })).toBe(false)
  expect(handlePurchase(reply(500), { isHere, fallback: '送礼失败' })).toBe(false)
  // Code 200 shows nothing, not even "SUCC"; both toasts come from the two refusals with code 500.
  expect(kit.toast.mock.calls).toEqual([['座位已空'], ['送礼失败']])
  expect(fallback).not.toHaveBeenCalled()
  handlePurchase(reply(500), { isHere, fallback })
  expect(fallback).toHaveBeenCalledOnce()
})

test('a low balance opens the recharge page', () => {
  handlePurchase(reply(433), { isHere, event: '余额不足', details: { id: 1 }, fallback: '' })
  expect($API.statistics.submit).toHaveBeenCalledWith('余额不足', { id: 1 })
  expect(kit.navigateTo).toHaveBeenCalledWith('/pages/affair/recharge/recharge?needToast=1')
})

test.each([true, false])(
  'if a purchase asks first, the recharge page opens only if the player agrees: %s',
  async (goes) => {
    kit.modal.mockResolvedValue(goes)
    const close = vi.fn()
    handlePurchase(reply(433), { isHere, event: '余额不足', asksFirst: close, fallback: '' })
    expect(kit.navigateTo).not.toHaveBeenCalled()
    // `close` is called for either answer. The page opens right after it without another wait, so
    // the next lines can check at once.
    await vi.waitFor(() => expect(close).toHaveBeenCalledOnce())
    const page = '/pages/affair/recharge/recharge'
    expect(kit.navigateTo.mock.calls).toEqual(goes ? [[page]] : [])
    expect($API.statistics.submit).toHaveBeenCalledTimes(Number(goes))
  },
)

test.each([433, 435])(
  'refusal %i only shows a message if the player has left the page',
  (errno) => {
    handlePurchase(reply(errno, '余额不足'), { isHere: () => false, fallback: '' })
    expect(kit.toast).toHaveBeenCalledWith('余额不足')
    expect(kit.navigateTo).not.toHaveBeenCalled()
    // Once shown, the pop-up stays in the document even when closed, so this test must run before
    // those that make an offer.
    expect(document.querySelector('.mixed-payment')).toBeNull()
  },
)

test('the latest purchase is repeated when the player agrees to the mixed payment', async () => {
  const [first, second] = [vi.fn(), vi.fn()]
  const offer = { surplusNormalCoin: 55, needTransGoldCoinNums: 6 }
  handlePurchase(reply(435, '', offer), { isHere, retry: first, fallback: '' })
  storage.set('userInfo', { userAsset: { coinNum: 45 } } as never)
  handlePurchase(reply(435, '', offer), { isHere, retry: second, fallback: '' })
  await nextTick()
  expect(popup().textContent).toContain('本次购买还需55钻石')
  expect(popup().textContent).toContain('你的钻石余额：45')
  popup().querySelector('button')!.click()
  // Each offer hands its own `retry` to the shared pop-up, and the later one must replace the
  // earlier one.
  expect(second).toHaveBeenCalledOnce()
  expect(first).not.toHaveBeenCalled()
})

test('the offer of gold diamonds closes when the sale is over', async () => {
  const isOpen = ref(true)
  const isShown = () => popup().style.display !== 'none'
  handlePurchase(reply(435), { isHere, isOnSale: () => isOpen.value, fallback: '' })
  await nextTick()
  expect(isShown()).toBe(true)
  // Nothing calls the pop-up here: it closes only because it tracks the ref that `isOnSale` reads.
  isOpen.value = false
  await vi.waitFor(() => expect(isShown()).toBe(false))
})

test('a player who keeps tapping neither declines nor accepts the offer at first', async () => {
  // Must come before the offer, so that the timers of the pop-up are fake too.
  vi.useFakeTimers()
  handlePurchase(reply(435), { isHere, fallback: '' })
  await nextTick()
  const takesTaps = () => !popup().matches('.tap-locked')
  const tapOutside = () => document.querySelector<HTMLElement>('.van-overlay')!.click()
  const tapOn = () => popup().dispatchEvent(new PointerEvent('pointerdown'))
  // The taps come at 450, 900 and 1350 ms, and after each one the pop-up must be locked. At 2050
  // ms, 700 ms after the last tap, it must accept taps again.
  for (const tap of [tapOutside, tapOn, tapOutside]) {
    await vi.advanceTimersByTimeAsync(450)
    tap()
    expect(takesTaps()).toBe(false)
  }
  expect(popup().style.display).not.toBe('none')
  await vi.advanceTimersByTimeAsync(700)
  expect(takesTaps()).toBe(true)
})
