/*
 * Tests the pop-up that shows won prizes one by one. The prizes wait in a list in the user store
 * that the mounted pages share, so the tests check that only the visible page shows a prize, and
 * that a claim removes just the prize it was made for. `rType` decides which of two requests
 * reports a claim. The last test also uses the storage, from which unclaimed prizes return after a
 * restart.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { receivePrize, showUnclaimedPrizes } from '@/account/prizes'
import { $API } from '@/api'
import { storage, toast } from '@/kit'
import { useUser } from '@/store'
import WinningPrizes from '@/components/prizes/WinningPrizes.vue'
import { mountPage } from '../../../tests/mountPage'

// Replaces only `toast`, so that its calls can be observed; the rest of the kit stays real.
vi.mock('@/kit', async (original) => ({
  ...(await original<object>()),
  toast: vi.fn(),
}))

/** Selector of the card, unless it is hidden or fading out. */
const openCard = '.van-popup:not(.van-fade-leave-active, [style*=none])'

const mountPopup = () => {
  const { host, show } = mountPage(WinningPrizes)
  return {
    show,
    claim: () => host.querySelector<HTMLElement>('.primary')!.click(),
    // Cuts the prize's title out of the card's text; undefined if no card is open.
    shown: () => /获得(.+?)活动/.exec(host.querySelector(openCard)?.textContent ?? '')?.[1],
  }
}

beforeEach(() => {
  vi.restoreAllMocks()
  setActivePinia(createPinia())
})
const replyWith = (errno: number) => ({ error: { errno, errmsg: '', usermsg: '' } })

test("a late reply to a claim doesn't remove the next prize", async () => {
  const user = useUser()
  const [home, me] = [mountPopup(), mountPopup()]
  // Collects the replies in the order of the claims, so that the test can send the second one
  // first.
  const sendReplies: (() => void)[] = []
  vi.spyOn($API.user, 'reportBouns').mockImplementation(
    () => new Promise((resolve) => sendReplies.push(() => resolve(replyWith(200)))),
  )
  for (const [index, bonus_title] of ['甲', '乙'].entries())
    user.pushWinningPrizesList({ id: index + 1, bonus_title, bonus_list: [], rType: 'win' })

  home.show()
  await nextTick()
  home.claim()
  me.show()
  await nextTick()
  // The first claim is still pending, so this page claims the same prize '甲' again.
  me.claim()
  sendReplies[1]()
  await vi.waitFor(() => expect(me.shown()).toBe('乙'))
  sendReplies[0]()
  // Lets the handlers of the late reply finish. `vi.waitFor` would be no use here, as the expected
  // state already holds before they run.
  await new Promise((resolve) => setTimeout(resolve))
  expect(me.shown()).toBe('乙')
  expect(user.winningPrizesList).toMatchObject([{ bonus_title: '乙' }])
})

test('the visible page shows one prize after the other, even if the server refuses one', async () => {
  const user = useUser()
  const [home, me] = [mountPopup(), mountPopup()]
  // The request for '乙' is refused, yet '丙' must follow, or one bad prize would block all later
  // ones.
  const win = vi.spyOn($API.user, 'reportBouns').mockResolvedValue(replyWith(500))
  const reg = vi.spyOn($API.user, 'reportRegBouns').mockResolvedValue(replyWith(200))
  const prize = { bonus_list: [] }
  user.pushWinningPrizesList({ ...prize, id: 1, bonus_title: '甲', rType: 'reg' })
  user.pushWinningPrizesList({ ...prize, id: 2, bonus_title: '乙', rType: 'win' })
  user.pushWinningPrizesList({ ...prize, id: 3, bonus_title: '丙', rType: 'reg' })

  home.show()
  await nextTick()
  expect([home.shown(), me.shown()]).toEqual(['甲', undefined])
  me.show()
  await nextTick()
  expect([home.shown(), me.shown()]).toEqual([undefined, '甲'])

  me.claim()
  await vi.waitFor(() => expect(me.shown()).toBe('乙'))
  me.claim()
  await vi.waitFor(() => expect(me.shown()).toBe('丙'))
  me.claim()
  await vi.waitFor(() => expect(user.winningPrizesList).toEqual([]))
  // The player taps again while the card fades out.
  vi.mocked(toast).mockClear()
  await nextTick()
  // The list is empty now, so this tap must neither send a request nor show a message.
  me.claim()
  await nextTick()
  expect(toast).not.toHaveBeenCalled()
  // Each prize was reported once through the request for its type; the refused one wasn't sent
  // again.
  expect([win.mock.calls, reg.mock.calls]).toEqual([[[2]], [[1], [3]]])
  expect(user.prizesLock).toBe(false)
})

test("a claimed prize doesn't reappear after a restart, even if the claim got no reply", async () => {
  storage.set('userInfo', { userBase: { tolvaneId: 5 } } as never)
  const page = mountPopup()
  vi.spyOn($API.user, 'reportBouns').mockRejectedValue(new Error('no reply'))
  const prize = { bonus_list: [], rType: 'win' } as const
  receivePrize({ ...prize, id: 1, bonus_title: '甲' })
  receivePrize({ ...prize, id: 2, bonus_title: '乙' })
  await nextTick()
  page.claim()
  // After a reconnection, the server may send the prize again.
  receivePrize({ ...prize, id: 1, bonus_title: '甲' })
  // The toast tells that the failed claim has been handled.
  await vi.waitFor(() => expect(toast).toHaveBeenCalled())
  expect(page.shown()).toBe('甲')
  // A new store stands for a restart: the list in memory is gone, so the prizes below can only
  // come from the storage.
  setActivePinia(createPinia())
  showUnclaimedPrizes()
  expect(useUser().winningPrizesList).toMatchObject([{ bonus_title: '乙' }])
})
