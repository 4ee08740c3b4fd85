import { beforeEach, expect, it, vi } from 'vitest'
import { storage } from '@/kit'
import type { RechargeItem } from '@/records'
import { handInOpenPurchases } from './apple'
import { buyWithMoney, resumePurchases } from './buyWithMoney'

const phone = vi.hoisted(() => ({
  platform: 'ios',
  hasProvider: () => true,
  isInstalled: async () => true,
  systemInfo: () => ({ platform: phone.platform }),
  toast: vi.fn(),
  modal: vi.fn(async () => ({ confirm: true })),
  showWaiting: () => () => {},
  navigateTo: vi.fn(),
  pay: vi.fn(),
  appleStore: { requestProducts: vi.fn(), openTransactions: vi.fn(), finish: vi.fn() },
}))
const server = vi.hoisted(() => ({ createOrder: vi.fn(), verifyReceipt: vi.fn() }))
vi.mock('@/kit', async (original) => ({ ...(await original<object>()), ...phone }))
vi.mock('./order', async (original) => ({ ...(await original<object>()), ...server }))
vi.mock('@/account/inquire', () => ({ inquireMoney: vi.fn() }))
vi.mock('@/account/teenMode', () => ({ mayPay: () => true }))
vi.mock('@/utils/utils', () => ({ reportError: vi.fn() }))

const item = { itemId: 102, productId: 'gold.30' } as RechargeItem
const accepted = { error: { errno: 200 }, orderId: 'order' }
const refused = { error: { errno: 500, errmsg: '支付凭证无效', usermsg: '商品已下架' } }
const bought = (state = '1') => ({
  transactionState: state,
  transactionReceipt: 'receipt',
  payment: { productId: 'gold.30', username: 'order' },
})

beforeEach(() => {
  vi.resetAllMocks()
  phone.platform = 'ios'
  phone.appleStore.openTransactions.mockResolvedValue([])
  phone.appleStore.requestProducts.mockResolvedValue(undefined)
  phone.appleStore.finish.mockResolvedValue(undefined)
  phone.pay.mockResolvedValue(bought())
  server.createOrder.mockResolvedValue(accepted)
  server.verifyReceipt.mockResolvedValue(accepted)
})

it.each([
  ['credited', () => {}, 'order', 1],
  ['not credited', () => server.verifyReceipt.mockResolvedValue(refused), undefined, 0],
  ['credited, perhaps', () => server.verifyReceipt.mockRejectedValue(Error()), undefined, 0],
] as const)('ends an Apple purchase only once it was %s', async (_, prepare, order, finished) => {
  prepare()
  expect(await buyWithMoney(item)).toBe(order)
  expect(phone.appleStore.finish).toHaveBeenCalledTimes(finished)
})

it('takes no second payment for what was paid and only now is credited', async () => {
  server.verifyReceipt.mockResolvedValueOnce(refused)
  expect(await buyWithMoney(item)).toBeUndefined()
  phone.appleStore.openTransactions.mockResolvedValue([bought()])
  expect(await buyWithMoney(item)).toBe('order')
  expect(phone.pay).toHaveBeenCalledTimes(1)

  phone.appleStore.openTransactions.mockResolvedValue([])
  await buyWithMoney(item)
  expect(phone.pay).toHaveBeenCalledTimes(2)
})

it('sells to a player what another one on this phone has paid and waits for', async () => {
  storage.set('uid', 'me')
  server.verifyReceipt.mockResolvedValueOnce(refused)
  await buyWithMoney(item)
  storage.set('uid', 'you')
  phone.appleStore.openTransactions.mockResolvedValue([bought()])
  server.createOrder.mockResolvedValue({ ...accepted, orderId: 'his own' })
  expect(await buyWithMoney(item)).toBe('his own')
  expect(phone.pay).toHaveBeenCalledTimes(2)
})

it('hands in what was paid before, and drops only what has failed', async () => {
  phone.appleStore.openTransactions.mockResolvedValue([bought('0'), bought('2'), bought('1')])
  server.verifyReceipt.mockResolvedValue(refused)
  await handInOpenPurchases()
  expect(server.verifyReceipt).toHaveBeenCalledTimes(1)
  expect(phone.appleStore.finish.mock.calls).toEqual([[bought('2')]])
})

it('sells one thing at a time, and hands in nothing besides', async () => {
  const [first, second] = await Promise.all([
    buyWithMoney(item),
    buyWithMoney(item),
    resumePurchases(),
  ])
  expect([first, second]).toEqual(['order', undefined])
  expect(server.createOrder).toHaveBeenCalledTimes(1)
  expect(phone.appleStore.openTransactions).toHaveBeenCalledTimes(1)
})

it('tells why a channel gives no order, and pays nothing', async () => {
  phone.platform = 'android'
  server.createOrder.mockResolvedValue(refused)
  expect(await buyWithMoney(item, { channel: 3 })).toBeUndefined()
  expect(phone.toast).toHaveBeenCalledWith('商品已下架')
  expect(phone.pay).not.toHaveBeenCalled()
})
