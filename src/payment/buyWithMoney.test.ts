/*
 * Runs Apple purchases from the tap to the credited order, and a few wallet purchases, with the
 * phone's payment functions and the server replaced by mocks. The code that stores orders and
 * receipts is real, so a test can buy, sign in as someone else and buy again, and the second
 * purchase meets what the first one left behind. Tests set what Apple still holds open and how the
 * server answers, then check the returned order and how often the player was charged and a
 * purchase was closed.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { storage } from '@/kit'
import type { RechargeItem, UserRecord } from '@/records'
import { submitOpenPurchases } from './apple'
import { buyWithMoney, resumePurchases } from './buyWithMoney'

/**
 * Vitest moves `vi.mock` calls above the imports, so the objects that their factories use must be
 * hoisted too.
 */
const phone = vi.hoisted(() => ({
  platform: 'ios',
  // Plain functions keep their results when `vi.resetAllMocks()` runs; `beforeEach` has to give
  // the mocks their replies again.
  hasProvider: () => true,
  hasApp: async () => true,
  // Reads the platform at each call, so a test can switch between Apple and the wallets by setting
  // `phone.platform`.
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
vi.mock('./reportError', () => ({ reportError: vi.fn() }))

const item = { itemId: 102, productId: 'gold.30' } as RechargeItem
/**
 * Answers both requests: the one that creates an order and the one that verifies a receipt.
 */
const accepted = { error: { errno: 200 }, orderId: 'order' }
const refused = { error: { errno: 500, errmsg: '支付凭证无效', usermsg: '商品已下架' } }
/**
 * The default `username` equals the order id in `accepted`, so Apple seems to return the very
 * purchase that was just started.
 */
const bought = (state = '1', username = 'order') => ({
  transactionState: state,
  transactionReceipt: 'receipt',
  payment: { productId: 'gold.30', username },
})

/** Buys the item and returns the credited order. */
const buy = async (options = {}) => {
  // Stays undefined if `bought` isn't called. Apple purchases call it before `buyWithMoney`
  // settles, so the value is final here.
  let order: string | undefined
  await buyWithMoney(item, { ...options, bought: (credited) => (order = credited) })
  return order
}

/** Each sign-in sets another account key. */
const signIn = (tolvaneId: number) => {
  // Stored orders are matched by `tolvaneId`, not by this key: `signIn(1)` after `signIn(1)` is
  // still the same buyer.
  storage.set('uid', `key ${Math.random()}`)
  storage.set('userInfo', { userBase: { tolvaneId } } as UserRecord)
}

beforeEach(() => {
  vi.resetAllMocks()
  // Orders and receipts are kept in storage, so those of one test would be sent again in the next.
  storage.clear()
  signIn(1)
  phone.platform = 'ios'
  phone.appleStore.openTransactions.mockResolvedValue([])
  phone.appleStore.requestProducts.mockResolvedValue(undefined)
  phone.appleStore.finish.mockResolvedValue(undefined)
  phone.pay.mockResolvedValue(bought())
  server.createOrder.mockResolvedValue(accepted)
  server.verifyReceipt.mockResolvedValue(accepted)
})

it.each([
  ['that was credited is completed', () => {}, 'order', 1],
  [
    'that was not credited stays open',
    () => server.verifyReceipt.mockResolvedValue(refused),
    undefined,
    0,
  ],
  [
    'without a reply stays open',
    () => server.verifyReceipt.mockRejectedValue(Error()),
    undefined,
    0,
  ],
] as const)('an Apple purchase %s', async (_, prepare, order, finished) => {
  prepare()
  expect(await buy()).toBe(order)
  expect(phone.appleStore.finish).toHaveBeenCalledTimes(finished)
})

it.each([
  ['a loaded profile', () => {}],
  ['no loaded profile at first', () => storage.remove('userInfo')],
])(
  'with %s, does not charge again for a paid purchase that is credited only at the second try',
  async (_, prepare) => {
    prepare()
    // The refusal removes the stored receipt but keeps the order and its product, and the purchase
    // stays open at Apple.
    server.verifyReceipt.mockResolvedValueOnce(refused)
    expect(await buy()).toBeUndefined()
    // In the second case the order was stored without a buyer. It then counts as the signed-in
    // player's own, so it still prevents another charge.
    signIn(1)
    phone.appleStore.openTransactions.mockResolvedValue([bought()])
    expect(await buy()).toBe('order')
    expect(phone.pay).toHaveBeenCalledTimes(1)

    // Nothing is open at Apple and the credited order was forgotten, so this tap is a new sale.
    phone.appleStore.openTransactions.mockResolvedValue([])
    await buy()
    expect(phone.pay).toHaveBeenCalledTimes(2)
  },
)

// The new order 'order' is forgotten, because the returned transaction names another one. That one
// is verified and reported instead.
it('credits the order of an earlier purchase if Apple returns that one', async () => {
  phone.pay.mockResolvedValue(bought('1', 'an earlier one'))
  expect(await buy()).toBe('an earlier one')
  expect(server.verifyReceipt).toHaveBeenCalledWith('receipt', 'an earlier one')
})

it.each([
  ['lost', () => server.verifyReceipt.mockRejectedValueOnce(new Error('lost')), 'kept by Apple', 1],
  ['refused', () => server.verifyReceipt.mockResolvedValue(refused), undefined, 0],
] as const)(
  'a purchase that only Apple knew is completed only when it is credited; the first reply was %s',
  async (_, prepare, order, finished) => {
    // After a lost reply the receipt stays stored. The second tap sends it, gets it credited and
    // returns its order without a new payment. After a refusal, the second tap pays again, and
    // Apple returns the same purchase.
    prepare()
    phone.pay.mockResolvedValue(bought('1', 'kept by Apple'))
    expect(await buy()).toBeUndefined()
    phone.appleStore.openTransactions.mockResolvedValue([bought('1', 'kept by Apple')])
    expect(await buy()).toBe(order)
    // One payment if the second tap completed the purchase (2 - 1), two if it didn't (2 - 0).
    expect(phone.pay).toHaveBeenCalledTimes(2 - finished)
    expect(phone.appleStore.finish).toHaveBeenCalledTimes(finished)
  },
)

it('credits a purchase that only Apple knew at the first tap, and charges only for the next one', async () => {
  // Only the first tap finds the open purchase; later calls get the empty list from `beforeEach`.
  phone.appleStore.openTransactions.mockResolvedValueOnce([bought('1', 'kept by Apple')])
  expect(await buy()).toBe('kept by Apple')
  expect(phone.pay).not.toHaveBeenCalled()
  await buy()
  expect(phone.pay).toHaveBeenCalledTimes(1)
})

it('accepts an order id that the server sends as a number', async () => {
  server.createOrder.mockResolvedValue({ ...accepted, orderId: 7 })
  await buy()
  expect(phone.pay).toHaveBeenCalledWith('apple', { productId: 'gold.30', username: '7' })
})

// The other player's receipt is sent and accepted, but the order's stored buyer is player 1. It is
// therefore left out of player 2's results and can't replace his purchase.
it('sells an item for which another player on this phone has paid without getting it yet', async () => {
  server.verifyReceipt.mockResolvedValueOnce(refused)
  await buy()
  signIn(2)
  phone.appleStore.openTransactions.mockResolvedValue([bought()])
  server.createOrder.mockResolvedValue({ ...accepted, orderId: 'his own' })
  phone.pay.mockResolvedValue(bought('1', 'his own'))
  expect(await buy()).toBe('his own')
  expect(phone.pay).toHaveBeenCalledTimes(2)
})

it('sells an item again that may have been credited, and sends the receipt until it surely was', async () => {
  // The first reply is lost after the receipt was stored. A later refusal is therefore "unclear"
  // for the buyer: the lost request may have credited the purchase.
  server.verifyReceipt.mockRejectedValueOnce(new Error('lost')).mockResolvedValue(refused)
  await buy()
  phone.appleStore.openTransactions.mockResolvedValue([bought()])
  // A refusal for another player doesn't show whether the purchase was credited.
  signIn(2)
  await submitOpenPurchases()
  expect(phone.appleStore.finish).not.toHaveBeenCalled()

  signIn(1)
  // For the buyer, the unclear purchase is closed at Apple and a message is shown instead of a
  // second charge. The order and its receipt stay stored.
  expect(await buy()).toBeUndefined()
  expect(JSON.stringify(phone.modal.mock.lastCall)).toContain('请稍后检查账户余额')
  expect(phone.appleStore.finish.mock.calls).toEqual([[bought()]])
  expect(phone.pay).toHaveBeenCalledTimes(1)

  // The old receipt now comes from storage alone. Its refusal no longer stops the sale, so the
  // second order is paid.
  phone.appleStore.openTransactions.mockResolvedValue([])
  server.createOrder.mockResolvedValue({ ...accepted, orderId: 'second' })
  phone.pay.mockResolvedValue(bought('1', 'second'))
  server.verifyReceipt.mockImplementation(async (_, order) =>
    order === 'second' ? accepted : refused,
  )
  expect(await buy()).toBe('second')

  const handedIn = async () => {
    // `mockClear` forgets the recorded calls but keeps the reply, so just the receipts of this
    // submission are returned.
    server.verifyReceipt.mockClear()
    await submitOpenPurchases()
    return server.verifyReceipt.mock.calls
  }
  // Once the old receipt is accepted, its order is forgotten, and the next submission has nothing
  // to send.
  server.verifyReceipt.mockResolvedValue(accepted)
  expect(await handedIn()).toEqual([['receipt', 'order']])
  expect(await handedIn()).toEqual([])
})

it('sends the receipts of paid purchases, and removes only failed ones', async () => {
  // State '0' is left alone. State '2' is neither paid nor pending, so it is closed without
  // sending a receipt. State '1' is sent, and its refusal keeps it open.
  phone.appleStore.openTransactions.mockResolvedValue([bought('0'), bought('2'), bought('1')])
  server.verifyReceipt.mockResolvedValue(refused)
  await submitOpenPurchases()
  expect(server.verifyReceipt).toHaveBeenCalledTimes(1)
  expect(phone.appleStore.finish.mock.calls).toEqual([[bought('2')]])
})

it('runs one purchase at a time, and sends no other receipts until it has ended', async () => {
  // The first call sets `isBuying` before it first waits, so the other two already find it set.
  const [first, second] = await Promise.all([buy(), buy(), resumePurchases()])
  expect([first, second]).toEqual(['order', undefined])
  expect(server.createOrder).toHaveBeenCalledTimes(1)
  expect(phone.appleStore.openTransactions).toHaveBeenCalledTimes(1)
})

it('shows why the server refuses an order, and starts no payment', async () => {
  phone.platform = 'android'
  server.createOrder.mockResolvedValue(refused)
  // A given channel skips the question which wallet to use, and a failed order then ends the
  // purchase.
  expect(await buy({ channel: 3 })).toBeUndefined()
  expect(phone.toast).toHaveBeenCalledWith('商品已下架')
  expect(phone.pay).not.toHaveBeenCalled()
})

it.each(['ios', 'android'])('on %s, reports an order before its payment', async (platform) => {
  phone.platform = platform
  const steps: string[] = []
  // The payment fails on purpose: the order must be reported even if no result follows.
  phone.pay.mockImplementation(async () => Promise.reject(steps.push('payment')))
  await buy({ channel: 3, ordered: (order: string) => steps.push(order) })
  expect(steps).toEqual(['order', 'payment'])
})
