/*
 * Tests loading and claiming of reward chests, mainly when replies are lost or arrive in the wrong
 * order. Both request helpers are mocked, so that each test decides what the server answers and
 * when. The composable runs in an effect scope of its own, which is stopped after each test.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { type EffectScope, effectScope } from 'vue'
import { $API } from '@/api'
import { knownDiamonds, loadProfile } from '@/account/profile'
import { storage } from '@/kit'
import type { ActivityBox } from '@/records'
import { claimOrToast, fetchOrToast } from '@/server/requestOrToast'
import { useActivityBoxes } from './useActivityBoxes'

const ok = { error: { errno: 200, errmsg: '', usermsg: '' } }
// Vitest moves this call above the imports, so the composable gets the mocks although it is
// imported earlier in the text.
vi.mock('@/server/requestOrToast', () => ({ fetchOrToast: vi.fn(), claimOrToast: vi.fn() }))

const closed = { boxId: 1, rewardStatus: 0 } as ActivityBox

let scope: EffectScope
beforeEach(() => {
  scope = effectScope()
  // By default requests are accepted but bring no list, which `load` treats as an empty one.
  vi.mocked(fetchOrToast).mockReset().mockResolvedValue(ok)
  vi.mocked(claimOrToast).mockReset().mockResolvedValue(ok)
})
afterEach(() => scope.stop())
const open = (onClaimed?: () => void) => scope.run(() => useActivityBoxes(onClaimed))!

it('reloads the balance after claiming a chest, because the balance shows whether a purchase without a reply was paid', async () => {
  storage.set('uid', 'me')
  const userAsset = { coinNum: 100, goldCoinNum: 0 }
  // Each reply gets a copy of the balance. With a shared object, the change to 140 below could
  // reach the loaded profile without any reload.
  vi.spyOn($API.user, 'getUserInfo').mockImplementation(async () => {
    const user = [{ userBase: {}, userAsset: { ...userAsset } }]
    return { ...ok, userList: { user } } as never
  })
  await loadProfile()
  userAsset.coinNum += 40
  await open().claim(closed)
  await vi.waitFor(() => expect(knownDiamonds()).toBe(140))
})

it('a chest stays open if it was claimed while the list was loading', async () => {
  const { boxes, load, claim } = open()
  const list = (rewardStatus: number) => ({ ...ok, boxList: [{ ...closed, rewardStatus }] })
  vi.mocked(fetchOrToast).mockResolvedValueOnce(list(0))
  await load()
  let sendReply: (reply: object) => void = () => {}
  vi.mocked(fetchOrToast).mockReturnValueOnce(
    new Promise((resolve) => (sendReply = resolve as never)),
  )
  // This load takes the held-back reply. The one that the claim starts gets the next mocked reply,
  // in which the chest is open.
  const late = load()
  vi.mocked(fetchOrToast).mockResolvedValue(list(1))
  await claim(closed)
  // The oldest list arrives last and shows the chest as closed. `load` must drop it, because the
  // claim has started a newer load.
  sendReply(list(0))
  await late
  expect(boxes.value).toMatchObject([{ rewardStatus: 1 }])
})

it.each([
  ['open', 1],
  ['closed', 0],
])(
  'if a claim gets no reply and the reloaded chest is %s, its reward is shown %i times',
  async (_, rewardStatus) => {
    const onClaimed = vi.fn()
    // Undefined stands for a lost reply, so `claim` has to find out from the reloaded list whether
    // the chest was opened.
    vi.mocked(claimOrToast).mockResolvedValue(undefined)
    vi.mocked(fetchOrToast).mockResolvedValue({
      ...ok,
      boxList: [{ ...closed, rewardStatus } as ActivityBox],
    })
    await open(onClaimed).claim(closed)
    // The status is also the expected number of calls: 1 for an open chest, 0 for a closed one.
    expect(onClaimed).toHaveBeenCalledTimes(rewardStatus)
  },
)
