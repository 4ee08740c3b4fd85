/*
 * Tests purchases against a small server in memory that sells one item for 100 diamonds and
 * replaces missing diamonds with gold ones, ten to one. Each test passes a `send` function to
 * `sendPurchase`: `server` replies, `lost` does the work but loses the reply. The balance, the
 * number of requests and the stored replies then show whether a tap was sent, repeated or answered
 * without a request. `beforeEach` resets this shared state and loads the profile.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { $API } from '@/api'
import { storage } from '@/kit'
import type { ApiReply } from '@/records'
import { acceptGoldOffer, closePurchase, expectedRefusal, sendPurchase } from './consent'
import { loadProfile } from './profile'

/**
 * In these tests, 200 means success, 435 is the offer of gold diamonds and 500 any other refusal.
 */
const answer = (errno: number, data?: ApiReply['error']['data']): ApiReply => ({
  error: { errno, errmsg: '', usermsg: '', data },
})

const price = 100
/**
 * Not reset between tests, so each sign-in gets a `uid` that was not used before.
 */
let account = 0
/**
 * Stays the same when a player signs in again, whereas the `uid` changes.
 */
let player: number
let asset: { coinNum: number; goldCoinNum: number }
/** Whether the server has offered gold diamonds: then it treats the next request as consent. */
let wasOffered: boolean
/**
 * Replies by request id. A repeated id gets the old reply and changes no balance.
 */
let done: Map<string, ApiReply>

/**
 * With 45 diamonds, 55 are missing: the first request gets the offer of 6 gold diamonds (5.5
 * rounded up), the second takes them and leaves 44 of 50. The server can't tell whether the player
 * agreed, so a careless second request would pay.
 */
const work = (): ApiReply => {
  const missing = price - asset.coinNum
  if (missing > 0 && !wasOffered) {
    wasOffered = true
    const needTransGoldCoinNums = Math.ceil(missing / 10)
    return answer(435, { surplusNormalCoin: missing, needTransGoldCoinNums })
  }
  if (missing > 0) asset.goldCoinNum -= Math.ceil(missing / 10)
  // Keeps the change if there were enough diamonds: 1000 leave 900.
  asset.coinNum = Math.max(0, -missing)
  return answer(200)
}
const server = vi.fn(async (id: string) => {
  if (!done.has(id)) done.set(id, work())
  return done.get(id)!
})
/**
 * The server acts before the error, so a purchase may be paid although the app sees a failure.
 */
const lost = async (id: string) => {
  await server(id)
  throw new Error('lost')
}
const buy = (send: typeof server | typeof lost = server) => sendPurchase('rose', send)

beforeEach(async () => {
  asset = { coinNum: 45, goldCoinNum: 50 }
  wasOffered = false
  done = new Map()
  server.mockClear()
  storage.clear()
  player = 1
  storage.set('uid', `buyer ${++account}`)
  vi.spyOn($API.user, 'getUserInfo').mockImplementation(async () => {
    // Copies the balance, so that a later change to `asset` reaches the app only with the next
    // request for the profile.
    const user = [{ userBase: { tolvaneId: player }, userAsset: { ...asset } }]
    return { ...answer(200), userList: { user } } as never
  })
  // Must come last: it needs the new `uid` and the mock.
  await loadProfile()
})

test('more taps get the same refusal without a request, and agreeing to it pays once', async () => {
  const both = await Promise.all([buy(), buy()])
  const third = await buy()
  expect([...both, third].map(({ error }) => error.errno)).toEqual([435, 435, 435])
  expect(server).toHaveBeenCalledTimes(1)
  acceptGoldOffer(third)
  expect((await buy()).error.errno).toBe(200)
  expect(asset).toEqual({ coinNum: 0, goldCoinNum: 44 })
})

test('the next tap gets a refusal whose reply was lost', async () => {
  await expect(buy(lost)).rejects.toThrow()
  expect((await buy()).error.errno).toBe(435)
  // The second tap must have repeated the id. With a new one, the server would have taken 6 gold
  // diamonds.
  expect(asset.goldCoinNum).toBe(50)
})

test('a refusal with a lost reply does not stop the next tap if its reason is over', async () => {
  await expect(
    buy(async (id) => {
      // Repeating this id would bring 500 again, so the 200 below shows that a new id was sent.
      done.set(id, answer(500))
      throw new Error('lost')
    }),
  ).rejects.toThrow()
  asset.coinNum = 100
  expect((await buy()).error.errno).toBe(200)
})

test('a player who has agreed pays once if the reply is lost, and is asked again for the next purchase', async () => {
  acceptGoldOffer(await buy())
  await expect(buy(lost)).rejects.toThrow()
  const again = await buy()
  expect(again.error.errno).toBe(435)
  acceptGoldOffer(again)
  expect((await buy()).error.errno).toBe(200)
  // The last tap got the stored reply. A new purchase with no diamonds left would have taken 10
  // more gold ones.
  expect(asset.goldCoinNum).toBe(44)
})

test('a refused purchase is sent again when the player has enough diamonds', async () => {
  await buy()
  await loadProfile()
  asset.coinNum = 100
  await loadProfile()
  expect((await buy()).error.errno).toBe(200)
  expect(asset).toEqual({ coinNum: 0, goldCoinNum: 50 })
})

test('the offer includes diamonds that the player has spent since', async () => {
  await buy()
  await loadProfile()
  asset.coinNum = 15
  await loadProfile()
  const { error } = await buy()
  // The server's stored offer still says 55 and 6, and a new request would be paid. These numbers
  // are therefore worked out in the app: 100 - 15 = 85, and 8.5 is rounded up.
  expect(error.data).toEqual({ surplusNormalCoin: 85, needTransGoldCoinNums: 9 })
})

test('a player who has agreed is not asked again if the server has forgotten its offer', async () => {
  acceptGoldOffer(await buy())
  // The next request only brings the offer back, so a single tap has to send another one to pay.
  wasOffered = false
  expect((await buy()).error.errno).toBe(200)
  expect(asset.goldCoinNum).toBe(44)
})

test('after a purchase has succeeded without a reply, the same request is a new purchase', async () => {
  asset.coinNum = 1000
  await expect(buy(lost)).rejects.toThrow()
  closePurchase('rose')
  await buy()
  // Two ids mean two purchases. Without `closePurchase`, the tap could count as a repeat of the
  // first.
  expect(done.size).toBe(2)
})

/** Signs in with a new account key: the app forgets its open purchases, as after a reload. */
const signIn = (as: number) => {
  player = as
  storage.set('uid', `buyer ${++account}`)
  return loadProfile()
}

test('a reload or sign-in does not count as consent, and each player has separate offers', async () => {
  await buy()
  await signIn(1)
  const refusal = await buy()
  expect(refusal.error.data).toEqual({ surplusNormalCoin: 55, needTransGoldCoinNums: 6 })
  expect(server).toHaveBeenCalledTimes(1)

  await signIn(2)
  // The simulated server has one flag for all players, so it is reset by hand for the second one.
  wasOffered = false
  await buy()
  expect(server).toHaveBeenCalledTimes(2)

  await signIn(1)
  acceptGoldOffer(await buy())
  expect((await buy()).error.errno).toBe(200)
  expect([server.mock.calls.length, asset.goldCoinNum]).toEqual([3, 44])
})

test('a purchase that waits for an earlier one is not sent after the player has signed out', async () => {
  // Gets its real function when the first purchase is sent, and then decides when that request
  // fails.
  let lose = () => {}
  const first = buy(
    () => new Promise<never>((_, reject) => (lose = () => reject(new Error('lost')))),
  )
  // Collects both results before the failure, so that neither rejection goes unhandled.
  const ends = Promise.allSettled([first, buy()])
  await signIn(2)
  lose()
  expect((await ends).map(({ status }) => status)).toEqual(['rejected', 'rejected'])
  expect(server).not.toHaveBeenCalled()
})

test.each<[string, () => void, number]>([
  ['the player has enough diamonds', () => (asset.coinNum = 100), price],
  ['the price is lower', () => {}, 40],
  ['the purchase has turned out to be paid', () => closePurchase('rose'), price],
])('after a reload, gold diamonds are not offered any more once %s', async (_, happen, shown) => {
  await sendPurchase('rose', server, price)
  await loadProfile()
  storage.set('uid', `buyer ${++account}`)
  // Makes sure that the offer outlasts a reload. Otherwise the last check would also pass if
  // nothing had been remembered.
  expect((await expectedRefusal('rose', price))?.error.errno).toBe(435)
  storage.set('uid', `buyer ${++account}`)
  // The profile is not loaded again here, so a higher balance must be fetched while the refusal is
  // looked up. A price of 40 is covered by the 45 diamonds.
  happen()
  expect(await expectedRefusal('rose', shown)).toBeUndefined()
})

test.each([
  ['lost', () => Promise.reject(new Error('lost'))],
  ['refused', async () => answer(500) as never],
])(
  'a refused purchase is not sent again if the request for the new balance was %s',
  async (_, fail) => {
    asset.coinNum = 0
    await loadProfile()
    // The app still knows a balance of 0. When it later sees 60, that must not pass for new
    // diamonds that cover the price of 100.
    asset.coinNum = 60
    // Only one request for the balance fails; later ones use the mock from `beforeEach` again.
    vi.mocked($API.user.getUserInfo).mockImplementationOnce(fail)
    await buy()
    await signIn(1)
    expect((await buy()).error.errno).toBe(435)
    expect(server).toHaveBeenCalledTimes(1)
  },
)

test('a player who has got enough diamonds pays with them, even if an earlier balance was lost', async () => {
  vi.mocked($API.user.getUserInfo).mockRejectedValueOnce(new Error('lost'))
  await sendPurchase('rose', server, price)
  asset.coinNum = price
  await loadProfile()
  expect(await expectedRefusal('rose', price)).toBeUndefined()
})

test('a reload before the offer has arrived does not count as consent', async () => {
  await expect(sendPurchase('rose', lost, price)).rejects.toThrow()
  await signIn(1)
  const refusal = await sendPurchase('rose', server, price)
  expect(refusal.error.data).toEqual({ surplusNormalCoin: 55, needTransGoldCoinNums: 6 })
  // Still one request, although its reply was lost: the refusal follows from the price and the
  // balance, 100 - 45 = 55.
  expect([server.mock.calls.length, asset.goldCoinNum]).toEqual([1, 50])
  acceptGoldOffer(refusal)
  await sendPurchase('rose', server, price)
  expect([server.mock.calls.length, asset.goldCoinNum]).toEqual([2, 44])
})

test.each([
  ['was refused', work],
  ['never arrived', () => {}],
])(
  'a tap after a lost request that %s does not count as consent if the server cannot recognise repeats',
  async (...row) => {
    const [, happen] = row
    // Ignores the id and stores no reply, so a repeat counts as a new request. After the row "was
    // refused", it would take gold diamonds at once.
    const buy = () => sendPurchase('rose', async () => work(), price)
    const loseReply = async () => {
      happen()
      throw new Error('lost')
    }
    await expect(sendPurchase('rose', loseReply, price)).rejects.toThrow()
    const refusal = await buy()
    expect([refusal.error.errno, asset.goldCoinNum]).toEqual([435, 50])
    acceptGoldOffer(refusal)
    expect([(await buy()).error.errno, asset.goldCoinNum]).toEqual([200, 44])
  },
)
