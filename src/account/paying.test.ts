/*
 * Runs `pay` against a small fake server and checks what the player is told, what is sent and what
 * is charged when a reply gets lost or the account changes. `server` and `drawsLeft` hold the
 * server's state. The mocked `getUserInfo` reads `server` at each load, so a test changes the
 * balance there and `pay` learns of it by reloading. `send` plays the purchase request and is
 * scripted by each test. Before each test, a new player signs in and loads the profile.
 */
import { beforeEach, expect, type Mock, test, vi } from 'vitest'
import { $API } from '@/api'
import { storage } from '@/kit'
import { toastNoReply } from '@/server/request'
import { connections } from '@/server/webSocket'
import type { ApiReply } from '@/records'
import { reloadBalanceAfter } from './inquire'
import { diamonds, draws, type Means, newFamily, wealth, withdrawal } from './means'
import { pay } from './paying'
import { loadProfile, noteBalanceChange } from './profile'

/**
 * `vi.mock` runs before the imports, so the stubs that its factory uses must be created just as
 * early. By default the player declines in the modal.
 */
const kit = vi.hoisted(() => ({ toast: vi.fn(), modal: vi.fn(async () => false) }))
vi.mock('@/kit', async (original) => ({ ...(await original<object>()), ...kit }))
vi.mock('@/server/request', async (original) => ({
  ...(await original<object>()),
  toastNoReply: vi.fn(),
}))

const ok: ApiReply = { error: { errno: 200, errmsg: '', usermsg: '' } }
/** The player's balances and family on the server. */
let server: { coinNum: number; goldCoinNum: number; wealthNum: number; family_id: number }
let drawsLeft: number
/**
 * Grows with each test and each switch of account. State that outlives a test, such as the
 * purchases kept per `uid`, therefore never meets the same player again.
 */
let account = 0

beforeEach(async () => {
  // This removes the recorded calls but keeps implementations, so tests that need a fresh script
  // call `send.mockReset()`.
  vi.clearAllMocks()
  server = { coinNum: 100, goldCoinNum: 5, wealthNum: 100, family_id: 0 }
  drawsLeft = 3
  storage.clear()
  storage.set('uid', `player ${++account}`)
  vi.spyOn($API.user, 'getUserInfo').mockImplementation(async () => {
    const { family_id, ...userAsset } = server
    const user = [{ userBase: { family_id }, userAsset }]
    return { ...ok, userList: { user } } as never
  })
  // Without this load, no balance would be known before the first payment.
  await loadProfile()
})

/**
 * Returns a function, because the tables below are built before `beforeEach` has created `server`.
 */
const change = (changes: Partial<typeof server>) => () => void Object.assign(server, changes)
const send = vi.fn<(requestId: string) => Promise<ApiReply>>()
const onLateSuccess = vi.fn()
const buy = (means: Means = diamonds(20), what = 'rose', amount?: number) =>
  pay({ what, amount, means, send, whereToCheck: '背包', onLateSuccess })
const sell = async () => {
  server.coinNum -= 20
  return ok
}
/** Lets the server do `work` for the next purchase, whose reply is lost. */
const lose = (work: () => unknown = () => {}) =>
  send.mockImplementationOnce(async () => {
    // The work is done before the error is thrown: the server may have booked the purchase
    // although the app sees a failure.
    await work()
    throw new Error('lost')
  })

/**
 * Each entry lists whether `pay` returned a reply, then the number of calls of `toastNoReply` and
 * of `toast`.
 */
const expectedReactions = {
  paid: [true, 0, 0],
  unpaid: [false, 1, 0],
  unknown: [false, 0, 1],
}
const reactionTo = async (reply: Promise<ApiReply | undefined>) => [
  !!(await reply),
  vi.mocked(toastNoReply).mock.calls.length,
  kit.toast.mock.calls.length,
]

const raffle = async () => ({ ...ok, surplusRaffleCount: drawsLeft })
// The means are created inside the test, because `newFamily` remembers the family at its creation.
// In the gold row, 95 blue and 2 gold diamonds are gone; that makes 115 if a gold one counts as 10
// blue ones. In the row with the room message, 80 would fit the price, but `reloadBalanceAfter`
// has reported another change, so the result stays unknown.
test.each<[string, () => Means, () => unknown, keyof typeof expectedReactions]>([
  ['goods: the balance is lower by the price', () => diamonds(20), change({ coinNum: 80 }), 'paid'],
  [
    'goods: gold diamonds have paid a part',
    () => diamonds(115),
    change({ coinNum: 5, goldCoinNum: 3 }),
    'paid',
  ],
  ['goods: the balance is the same', () => diamonds(20), change({}), 'unpaid'],
  [
    'goods: the player has also got a reward',
    () => diamonds(20),
    change({ coinNum: 280 }),
    'unknown',
  ],
  [
    'goods: a message in the room was paid, too',
    () => diamonds(20),
    () => reloadBalanceAfter(Promise.resolve(change({ coinNum: 80 })())),
    'unknown',
  ],
  [
    'exchange: the wealth is lower by the amount',
    () => wealth(4),
    change({ wealthNum: 96 }),
    'paid',
  ],
  [
    'exchange: a gift has increased the wealth',
    () => wealth(4),
    change({ wealthNum: 101 }),
    'unknown',
  ],
  ['withdrawal: less wealth', () => withdrawal, change({ wealthNum: 1 }), 'paid'],
  ['withdrawal: it may be booked later', () => withdrawal, change({}), 'unknown'],
  ['festival: fewer draws', () => draws(raffle), () => (drawsLeft = 2), 'paid'],
  ['festival: as many draws', () => draws(raffle), () => {}, 'unpaid'],
  ['festival: the player has earned a draw', () => draws(raffle), () => (drawsLeft = 4), 'unknown'],
  [
    'family: there is a new one',
    () => newFamily(20),
    change({ coinNum: 80, family_id: 7 }),
    'paid',
  ],
  [
    'family: the player has joined an existing one',
    () => newFamily(20),
    change({ family_id: 7 }),
    'unknown',
  ],
  ['family: there is none', () => newFamily(20), change({}), 'unpaid'],
])('the balance is checked after a lost reply: %s', async (_, means, work, outcome) => {
  lose(work)
  expect(await reactionTo(buy(means()))).toEqual(expectedReactions[outcome])
})

test('a payment is judged by the balance before its request', async () => {
  // The player opens a page that loads the new balance before the reply is lost.
  lose(async () => {
    change({ coinNum: 80 })()
    // The known balance is now 80. Compared with that, the purchase would look unpaid; compared
    // with the 100 from before the request, it is paid.
    await loadProfile()
  })
  expect(await buy()).toBeDefined()
})

test('a balance that may be out of date is reloaded before a purchase', async () => {
  await reloadBalanceAfter(Promise.resolve(change({ coinNum: 90 })()))
  lose()
  // With the outdated 100 as the starting point, 90 would be neither 100 nor 80, and the outcome
  // would be unknown.
  expect(await reactionTo(buy())).toEqual(expectedReactions.unpaid)
})

test.each<[string, () => void, boolean, number]>([
  ['booked late, it is not paid again', change({ coinNum: 80 }), true, 1],
  ['still unpaid, it is sent again', change({}), true, 2],
  ['unclear, the player is asked first', change({ coinNum: 85 }), false, 1],
])('the next tap checks the result of the first purchase: %s', async (_, happen, isPaid, sent) => {
  // The reset must come before `lose`, or it would drop the lost reply that `lose` has queued.
  send.mockReset().mockImplementation(sell)
  lose()
  await buy()
  happen()
  expect(!!(await buy())).toBe(isPaid)
  expect(send).toHaveBeenCalledTimes(sent)
  expect(kit.modal).toHaveBeenCalledTimes(isPaid ? 0 : 1)
})

test('a player who repeats an unclear purchase learns that it had succeeded, and can then buy again', async () => {
  storage.set('doesOnce', { api: true })
  let done = ''
  // Like a server that recognises repeats: a known id gets a success without a second charge.
  send.mockReset().mockImplementation(async (id) => (id === done ? ok : sell()))
  send.mockImplementationOnce(async (id) => {
    done = id
    // 100 - 20 for the purchase + 200 from elsewhere: matches neither outcome.
    server.coinNum = 280
    throw new Error('lost')
  })
  await buy()
  // The player declines here, so nothing is sent.
  await buy()
  expect(send).toHaveBeenCalledTimes(1)
  kit.modal.mockResolvedValueOnce(true)
  // The reply belongs to the first purchase, so it is reported by `onLateSuccess` instead of being
  // returned.
  expect(await buy()).toBeUndefined()
  expect([onLateSuccess.mock.calls.length, server.coinNum]).toEqual([1, 280])
  expect(await buy()).toBeDefined()
  expect(server.coinNum).toBe(260)
})

test('if the server cannot recognise repeats, its success counts even if the balance changes later', async () => {
  send.mockReset().mockResolvedValue(ok)
  lose()
  await buy(withdrawal)
  kit.modal.mockResolvedValueOnce(true)
  expect(await buy(withdrawal)).toBeDefined()
})

test('another amount is another request, but belongs to the same purchase', async () => {
  send.mockReset().mockRejectedValue(new Error('lost'))
  const exchange = (amount: number) => buy(wealth(amount), 'exchange', amount)
  for (const amount of [4, 4, 6]) await exchange(amount)
  // The unchanged wealth shows each try as unpaid. The same amount keeps its id, another amount
  // gets a new one.
  const [first, again, other] = send.mock.calls.map(([id]) => id)
  expect([again === first, other === first]).toEqual([true, false])
  // The server books the exchange of 6 late. The player's next try, with 4, counts as a retry of
  // that exchange: it must not exchange 4 more.
  server.wealthNum = 94
  expect(await exchange(4)).toBeUndefined()
  expect([onLateSuccess.mock.calls.length, send.mock.calls.length]).toEqual([1, 3])
})

test('as long as no reply arrives, further taps only check the first purchase', async () => {
  send.mockReset().mockResolvedValue(ok)
  lose(change({ coinNum: 80 }))
  const profile = vi.mocked($API.user.getUserInfo)
  // One failure for the check after the lost reply, one for the check at the second tap.
  profile.mockRejectedValueOnce(undefined).mockRejectedValueOnce(undefined)
  expect([await buy(), await buy()]).toEqual([undefined, undefined])
  // The next purchase finds out that the first one was paid, and is then sent itself.
  await buy(diamonds(1), 'beer')
  // The two requests are the lost one and the one for beer; the second tap sent none.
  expect([send.mock.calls.length, onLateSuccess.mock.calls.length]).toEqual([2, 1])
})

test('a purchase that was paid during an outage is reported when the connection is back', async () => {
  send.mockReset()
  lose(change({ coinNum: 80 }))
  vi.mocked($API.user.getUserInfo).mockRejectedValueOnce(undefined)
  await buy()
  // Signals a new connection. The check then runs in the background, so the test has to wait for
  // it.
  connections.value += 1
  await vi.waitFor(() => expect(onLateSuccess).toHaveBeenCalledTimes(1))
  expect(storage.get('userInfo')).toMatchObject({ userAsset: { coinNum: 80 } })
})

test('purchases wait for each other, and none is dropped', async () => {
  send.mockReset().mockResolvedValue(ok)
  lose(change({ coinNum: 80 }))
  // The second call starts while the first is still running, yet counts as a purchase of its own.
  const both = [buy(), buy()]
  expect((await Promise.all(both)).every(Boolean)).toBe(true)
  expect(send).toHaveBeenCalledTimes(2)
})

/** Signs in another player during the next call of a mocked function. The call succeeds. */
const switchDuring = (call: Mock<(...args: never[]) => Promise<unknown>>) =>
  call.mockImplementationOnce(async () => {
    storage.set('uid', `player ${++account}`)
    // The object is truthy, so as an answer from the modal it means yes.
    return ok
  })
/**
 * Looked up at each call, because `beforeEach` installs the spy only after this line has run.
 */
const profile = () => vi.mocked($API.user.getUserInfo)
/**
 * Makes a purchase whose outcome stays unclear: the next try asks the player whether to continue.
 */
const buyWithUnclearOutcome = async () => {
  // 15 less instead of 20 fits neither outcome.
  lose(change({ coinNum: 85 }))
  await buy()
}

test.each<[string, () => unknown]>([
  [
    'an earlier purchase is sent',
    () => {
      switchDuring(send)
      // Not awaited, so that the purchase under test has to queue behind this one.
      void buy(diamonds(1), 'beer')
    },
  ],
  [
    'the balance is loaded for an earlier refusal',
    () => {
      const reply = { error: { ...ok.error, errno: 435 } }
      // The name starts with "undefined" because the mocked profile has no `tolvaneId`. The price
      // of 200 exceeds the balance of 100, so the refusal still applies.
      storage.set('goldOffers', { 'undefined rose': { reply, price: 200 } })
      switchDuring(profile())
    },
  ],
  [
    'the outcome of an earlier try is checked',
    async () => {
      await buyWithUnclearOutcome()
      switchDuring(profile())
    },
  ],
  [
    'the player is asked whether to continue',
    async () => {
      await buyWithUnclearOutcome()
      switchDuring(kit.modal)
    },
  ],
  [
    'the balance is loaded',
    () => {
      noteBalanceChange()
      switchDuring(profile())
    },
  ],
  ['the request is sent', () => switchDuring(send)],
  [
    'the outcome is checked',
    () => {
      // The balance is already known, so the first load to come is the check after the loss.
      lose()
      switchDuring(profile())
    },
  ],
  [
    'the balance is compared after a repeated request',
    async () => {
      storage.set('doesOnce', { api: true })
      await buyWithUnclearOutcome()
      kit.modal.mockResolvedValueOnce(true)
      send.mockImplementationOnce(async () => {
        // Set only while the request runs; otherwise the check before the repeat would use up the
        // switch.
        switchDuring(profile())
        return ok
      })
    },
  ],
])(
  'the next player gets no message and pays nothing if the account changes while %s',
  async (_, prepare) => {
    // Records who is signed in at each request, except for those that `lose`, `switchDuring` or a
    // test scripts itself.
    const senders: unknown[] = []
    send.mockReset().mockImplementation(async () => {
      senders.push(storage.get('uid'))
      return ok
    })
    const buyer = storage.get('uid')
    // Must follow the reset above, which would delete the replies queued here.
    await prepare()
    // Messages from the preparation, such as those of the unclear purchase, must not count.
    kit.toast.mockClear()
    vi.mocked(toastNoReply).mockClear()
    expect(await reactionTo(buy())).toEqual([false, 0, 0])
    expect(onLateSuccess).not.toHaveBeenCalled()
    expect(senders.every((sender) => sender === buyer)).toBe(true)
    // Make sure that the account has changed.
    expect(storage.get('uid')).not.toBe(buyer)
  },
)
