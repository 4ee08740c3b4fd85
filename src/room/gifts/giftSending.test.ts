/*
 * Checks how gifts are collected, sent as a batch, sent again after consent, and settled when a
 * reply is lost. Fake timers drive the collecting window, and their async variants also let
 * promises settle between timers. The mocked `handlePurchase` decides whether a reply counts as
 * paid. The mocked balance requests read `asset` and `inBag`, which a test changes to imitate what
 * the server took.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { $API } from '@/api'
import { storage } from '@/kit'
import type { GiftCatalogItem, GiftSendEntry, UserRecord } from '@/records'
import { handlePurchase } from '@/payment/purchase'
import { giftSending } from './giftSending'

vi.mock('@/payment/purchase', () => ({
  handlePurchase: vi.fn(),
  // Must be false, because `send` drops the batch while gold diamonds are being offered.
  isGoldOffered: () => false,
}))
// Keeps the real module, including the `storage` that these tests read and write, and replaces
// only `toast`.
vi.mock('@/kit', async (original) => ({ ...(await original<object>()), toast: vi.fn() }))

const gift = { gift_id: 1, name: '玫瑰' } as GiftCatalogItem
const given = (changes: Partial<GiftSendEntry> = {}, row = gift) => ({
  gift: row,
  entry: { uId: 'u', yUId: 7, gId: 3, giftId: 1, giftCount: 1, giftType: 1, ...changes } as const,
})

/** The player's balance on the server. */
let asset = { coinNum: 100, goldCoinNum: 5 }
let inBag = 8
let send: ReturnType<typeof vi.spyOn>
/**
 * Gives one inner list per request, with each entry as gift x count > receiver: '1x11>7' is 11 of
 * gift 1 for player 7.
 */
const sent = () =>
  (send.mock.calls as [{ giftArr: string }][]).map(([{ giftArr }]) =>
    (JSON.parse(giftArr) as GiftSendEntry[]).map((e) => `${e.giftId}x${e.giftCount}>${e.yUId}`),
  )

beforeEach(() => {
  vi.useFakeTimers()
  vi.restoreAllMocks()
  setActivePinia(createPinia())
  const error = { errno: 200, errmsg: '', usermsg: '' }
  send = vi.spyOn($API.game, 'sendGift').mockResolvedValue({ error, coinNum: 5, goldCoinNum: 6 })
  vi.spyOn($API.user, 'getUserInfo').mockImplementation(async () => {
    const user = [{ userBase: {}, userAsset: { ...asset } } as UserRecord]
    return { error, userList: { user } }
  })
  vi.spyOn($API.game, 'userGiftBag').mockImplementation(async () => ({
    error,
    giftList: [{ ...gift, surplus_num: inBag }],
  }))
  // The reset also removes recorded calls and one-time results, so a refusal set up in one test
  // can't reach the next.
  vi.mocked(handlePurchase).mockReset().mockReturnValue(true)
})
afterEach(() => vi.useRealTimers())

test('gifts of quick taps are sent together, equal ones as one entry', async () => {
  const onSent = vi.fn()
  storage.set('userInfo', { userBase: {}, userAsset: { coinNum: 50 } } as never)
  const { give } = giftSending({ window: 200, onSent })
  give(given())
  give(given({ yUId: 8 }))
  await vi.advanceTimersByTimeAsync(199)
  give(given({ giftCount: 10 }))
  expect(send).not.toHaveBeenCalled()
  // The first tap started the 200 ms window and later taps don't extend it. The tap at 199 ms
  // therefore still joins, making 1 + 10 = 11, and the tap after this step starts a second batch.
  await vi.advanceTimersByTimeAsync(1)
  give(given())
  await vi.advanceTimersByTimeAsync(200)
  expect(sent()).toEqual([['1x11>7', '1x1>8'], ['1x1>7']])
  expect(onSent.mock.calls[0][0][0]).toEqual(given({ giftCount: 11 }))
  expect(storage.get('userInfo')).toMatchObject({ userAsset: { coinNum: 5, goldCoinNum: 6 } })
})

test('two taps on "all" give only what the bag contains', async () => {
  const { give } = giftSending({ window: 200, onSent: vi.fn() })
  // The two taps add up to 16, which is cut to the 8 that `surplus_num` allows.
  const row = { ...gift, surplus_num: 8 }
  give(given({ giftCount: 8, giftType: 2 }, row))
  give(given({ giftCount: 8, giftType: 2 }, row))
  await vi.advanceTimersByTimeAsync(200)
  expect(sent()).toEqual([['1x8>7']])
})

test('after consent to pay with gold diamonds, the whole batch is sent again', async () => {
  vi.mocked(handlePurchase).mockReturnValueOnce(false)
  const onSent = vi.fn()
  const { give } = giftSending({ window: 200, onSent })
  give(given())
  give(given({ yUId: 8 }))
  await vi.advanceTimersByTimeAsync(200)
  expect(onSent).not.toHaveBeenCalled()
  // `retry` sends the refused batch itself, without collecting it again, so both receivers are
  // kept. The second reply counts as paid, hence one call of `onSent`.
  vi.mocked(handlePurchase).mock.calls[0][1].retry!()
  await vi.advanceTimersByTimeAsync(200)
  expect(sent()).toEqual([
    ['1x1>7', '1x1>8'],
    ['1x1>7', '1x1>8'],
  ])
  expect(onSent).toHaveBeenCalledOnce()
})

// The last column is how often `onSent` must run. The gift costs 3 blue and 2 gold diamonds: going
// from 100 and 5 to 97 and 3 proves payment, but 97 with 5 gold left doesn't match the price.
test.each<[string, Partial<GiftSendEntry>, () => void, number]>([
  ['the price in blue and gold diamonds', {}, () => (asset = { coinNum: 97, goldCoinNum: 3 }), 1],
  ['another amount', {}, () => (asset = { coinNum: 97, goldCoinNum: 5 }), 0],
  ['the gifts in the bag', { giftType: 2, giftCount: 2 }, () => (inBag -= 2), 1],
  ['nothing in the bag', { giftType: 2, giftCount: 2 }, () => {}, 0],
])(
  'after a lost reply, checks whether the gift was paid: %s is missing',
  async (_, changes, work, batches) => {
    storage.clear()
    // The name of a purchase is stored, and some cases give identical gifts, so each case gets
    // empty storage and an account of its own.
    storage.set('uid', `somebody who misses ${_}`)
    asset = { coinNum: 100, goldCoinNum: 5 }
    send.mockImplementationOnce(async () => {
      // The balance changes before the error is thrown: the server has taken the payment and only
      // the reply is missing.
      work()
      throw new Error('lost')
    })
    const onSent = vi.fn()
    const { give } = giftSending({ window: 200, onSent })
    give(given(changes, { ...gift, coin_num: 3, gold_coin_num: 2 }))
    await vi.advanceTimersByTimeAsync(200)
    expect(onSent).toHaveBeenCalledTimes(batches)
  },
)

test("on a slow connection, a second tap doesn't send another gift", async () => {
  // This reply never arrives. The batch leaves after 200 ms and taps are locked 800 ms later, so
  // `isWaiting` is true at exactly 1000 ms.
  send.mockReturnValueOnce(new Promise(() => {}))
  const { isWaiting, give } = giftSending({ window: 200, onSent: vi.fn() })
  give(given())
  await vi.advanceTimersByTimeAsync(1000)
  expect(isWaiting.value).toBe(true)
  give(given())
  await vi.advanceTimersByTimeAsync(200)
  expect(send).toHaveBeenCalledTimes(1)
})
