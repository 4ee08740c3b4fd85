/*
 * Tests what the app tells a player when the reply to a payment is lost. A small server is
 * simulated: `asset` holds the balances, a request may change them before it throws, and the app
 * can read them through the user and withdrawal calls. From the difference the app decides whether
 * the payment went through, failed or is uncertain. `purchase` and `withdrawal` describe the two
 * flows in the same shape, so one table can drive both. Time is faked, so `settle` must run after
 * each step.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { Component } from 'vue'
import { $API } from '@/api'
import { storage } from '@/kit'
import type { GoodsRecord } from '@/records'
import { mountPage } from '../../tests/mountPage'
import Withdraw from './activity/withdraw/withdraw.vue'
import Shop from './goods/index/index.vue'

/**
 * `modal` answers no unless a test says otherwise, so a question about paying again stops the
 * second request.
 */
const kit = vi.hoisted(() => ({ toast: vi.fn(), modal: vi.fn(async () => false) }))
vi.mock('@/kit', async (original) => ({ ...(await original<object>()), ...kit }))

const ok = { error: { errno: 200, errmsg: '', usermsg: '' } }
const card = {
  goods_id: 7001,
  type: 7,
  name: '加时卡',
  goods_thumb: '',
  goods_resources: '',
  goods_price_7: 20,
  is_activity: 1,
} as GoodsRecord

/** The player's balances on the server. */
let asset: { coinNum: number; goldCoinNum: number; wealthNum: number }
/**
 * The balances are copied, so a reply that the app already holds doesn't change with `asset`.
 */
const user = () => ({ userBase: {}, userAsset: { ...asset } })

let player = 0
beforeEach(() => {
  vi.useFakeTimers()
  vi.clearAllMocks()
  setActivePinia(createPinia())
  asset = { coinNum: 100, goldCoinNum: 0, wealthNum: 400 }
  storage.clear()
  // Clearing the storage doesn't clear what modules keep in memory, so each test also gets its own
  // player.
  storage.set('uid', `player ${++player}`)
  vi.spyOn($API.user, 'getUserInfo').mockImplementation(
    async () => ({ ...ok, userList: { user: [user()] } }) as never,
  )
  vi.spyOn($API.goods, 'getGoodsType').mockResolvedValue({ ...ok, typeList: [] })
  vi.spyOn($API.goods, 'getGoodsList').mockResolvedValue({ ...ok, goodsList: [card] })
  vi.spyOn($API.activity, 'getItemlist').mockImplementation(
    async () => ({ ...ok, user: user(), withdrawalInfo: { examineStatus: 1 } }) as never,
  )
})

afterEach(() => vi.useRealTimers())

const settle = () => vi.advanceTimersByTimeAsync(20)
const open = async (page: Component) => {
  mountPage(page)
  await settle()
}
const tap = async (name: string) => {
  const named = [...document.querySelectorAll('button')].filter((button) =>
    button.textContent.includes(name),
  )
  // Takes the last match in the document, since the page behind an open sheet may have a button
  // with the same text.
  named.at(-1)!.click()
  await settle()
}

const purchase = {
  page: Shop,
  cost: { coinNum: -20 },
  start: () => tap('确认支付'),
  button: '立即购买',
  send: () => vi.spyOn($API.goods, 'buyGoods'),
  success: '购买成功，可在游戏中使用',
}
/**
 * A withdrawal of 100 yuan takes 200 from `wealthNum`, which starts at 400.
 */
const withdrawal = {
  page: Withdraw,
  cost: { wealthNum: -200 },
  async start() {
    const field = document.querySelector('input')!
    field.value = '100'
    field.dispatchEvent(new Event('input'))
    await settle()
  },
  button: '提现100元',
  send: () => vi.spyOn($API.activity, 'getWithdrawal'),
  success: '提交成功',
}
const retry = '网络状况不佳，请检查后重试'
const noReply = expect.stringContaining('没有收到回复')

// After the title and the flow, a row says whether the server books the cost, what else changes
// the balance, the expected toast, and how many requests there are after a second tap. A paid
// purchase leaves 100 - 20 = 80, which proves it. With a reward of 200 the balance is 280, which
// proves nothing. A withdrawal with a gift leaves 400 - 200 + 1 = 201, still clearly less than
// before.
it.each([
  ['a purchase that was paid', purchase, true, {}, purchase.success, undefined],
  ['a purchase that was not paid', purchase, false, {}, retry, 2],
  ['a purchase during which a reward arrived', purchase, true, { coinNum: 200 }, noReply, 1],
  ['a withdrawal that was booked', withdrawal, true, {}, withdrawal.success, undefined],
  ['a withdrawal that may be booked later', withdrawal, false, {}, noReply, 1],
  [
    'a withdrawal during which a gift arrived',
    withdrawal,
    true,
    { wealthNum: 1 },
    withdrawal.success,
    undefined,
  ],
] as const)(
  'if the reply to %s is lost, a toast says what the balance proves',
  async (_, { page, cost, start, button, send }, works, more, message, sent) => {
    const change = (by: Partial<typeof asset>) => {
      for (const name of Object.keys(by) as (keyof typeof asset)[]) asset[name] += by[name]!
    }
    const request = send().mockReset().mockResolvedValue(ok)
    request.mockImplementationOnce(async () => {
      // The balance changes before the error, as if the server had done its work and only the
      // reply was lost.
      if (works) change(cost)
      change(more)
      throw new Error('lost')
    })
    await open(page)
    await start()
    await tap(button)
    expect(kit.toast.mock.lastCall?.[0]).toEqual(message)
    // A second tap pays again only if nothing was paid. If that isn't certain, the app asks first.
    if (sent) {
      await tap(button)
      expect(request).toHaveBeenCalledTimes(sent)
      // With two requests there was no question; with one, the app asked and the refusal stopped
      // the second.
      expect(kit.modal).toHaveBeenCalledTimes(2 - sent)
    }
  },
)

it('if the app learns late that a purchase was paid, it says so and closes the sheet', async () => {
  const ask = vi.mocked($API.user.getUserInfo)
  const answer = ask.getMockImplementation()!
  purchase.send().mockImplementationOnce(async () => {
    asset.coinNum -= 20
    // The balance can't be read either, so for now the app has no way to tell whether the purchase
    // was paid, and the sheet stays open.
    ask.mockRejectedValue('lost')
    throw new Error('lost')
  })
  await open(purchase.page)
  await purchase.start()
  const sheet = () => document.querySelector<HTMLElement>('.van-popup')!.style.display
  await tap(purchase.button)
  expect(sheet()).toBe('')
  // From here the balance can be read again, and it shows 80 instead of 100.
  ask.mockImplementation(answer)
  await vi.advanceTimersByTimeAsync(6000)
  expect(kit.toast).toHaveBeenLastCalledWith('加时卡购买成功')
  expect(sheet()).toBe('none')
})

it('if the reply is lost when the player puts on a new item, a toast says so', async () => {
  vi.mocked($API.goods.getGoodsList).mockResolvedValue({ ...ok, goodsList: [{ ...card, type: 1 }] })
  purchase.send().mockResolvedValue(ok)
  // This answers yes to the question after the purchase, so the app goes on to put the item on.
  kit.modal.mockResolvedValueOnce(true)
  const putOn = vi.spyOn($API.goods, 'useGoods').mockRejectedValue('lost')
  await open(purchase.page)
  await purchase.start()
  await tap(purchase.button)
  expect(putOn).toHaveBeenCalledOnce()
  expect(kit.toast.mock.lastCall?.[0]).toBe(retry)
})
