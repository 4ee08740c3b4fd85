/*
 * Presses the buttons of the speaking player's panel in fake time, to check that hasty or repeated
 * taps spend nothing unintended. `speak` mounts the panel and returns its controls: `touch` and
 * `tap` each use up 300 ms, and `showStatus` completes the pending `refreshStatus`. A test can
 * thus decide when the panel gets its new status after a purchase.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import { $API } from '@/api'
import { storage } from '@/kit'
import type { GiftCatalogItem, TakenSeat } from '@/records'
import { mountPanel } from '@/room/testPanel'
import { useDialogue, useGame } from '@/store'
import UserTalking from './userTalking.vue'

beforeEach(() => {
  vi.useFakeTimers()
  setActivePinia(createPinia())
})
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

const reply = { error: { errno: 200, errmsg: '', usermsg: '' } }
const userBase = { tolvaneId: 1, nickName: '甲' }
/**
 * Seat 0 is a real seat, and `speak` passes the same 0 to `setVideoSeqId`, so this player is the
 * one speaking.
 */
const self = { isEmpty: 0, isSelf: 1, userBase, userGame: { seqId: 0 } } as TakenSeat

/** Opens the panel while the player is speaking and can buy more time. */
const speak = async () => {
  vi.spyOn($API.user, 'getUserInfo').mockRejectedValue(undefined)
  const game = useGame()
  game.setGameUserList({ user: [self] } as never)
  game.setVideoSeqId(0)
  game.setShowTimeAddBtn(true)
  let showStatus = () => {}
  const refreshStatus = () => new Promise<void>((resolve) => (showStatus = resolve))
  const { page, unmount } = mountPanel(UserTalking, {}, { refreshStatus })
  // Looks the button up again for each press, since the panel can replace it. Without `clicks` the
  // button gets `pointerdown` alone.
  const touch = async (name: string, clicks = false) => {
    const buttons = [...page.querySelectorAll('button')]
    const button = buttons.find(({ textContent }) => textContent?.includes(name))!
    button.dispatchEvent(new Event('pointerdown', { bubbles: true }))
    if (clicks) button.click()
    await vi.advanceTimersByTimeAsync(300)
  }
  const tap = (name: string) => touch(name, true)
  await vi.advanceTimersByTimeAsync(800)
  return { game, touch, tap, showStatus: () => showStatus(), unmount }
}

it('quick taps on a button that has been replaced buy nothing until the player has seen the new one', async () => {
  const addTime = vi.spyOn($API.game, 'useAddTime').mockResolvedValue(reply)
  const sendGift = vi.spyOn($API.game, 'sendGift').mockResolvedValue(reply as never)
  useDialogue().setGiftLists([{ gift_id: 1, name: '鲜花' } as GiftCatalogItem])
  const { game, touch, tap, showStatus, unmount } = await speak()
  // More taps must not buy more time while the status with the additional time is pending.
  for (let taps = 0; taps < 4; taps++) await tap('加时卡')
  expect(addTime).toHaveBeenCalledOnce()
  game.setShowTimeAddBtn(false)
  showStatus()
  await nextTick()
  // The player keeps tapping at the position of 加时卡, where 送花 is now. The app drops these clicks,
  // so 送花 gets only `pointerdown`.
  for (let taps = 0; taps < 3; taps++) await touch('送花')
  // Counted from the swap, the presses start at 0, 300, 600, 900 and 1200 ms, and none of them
  // sends a gift. The taps at 1500 and 1800 ms send one each.
  for (let taps = 0; taps < 2; taps++) await tap('送花')
  expect(sendGift).not.toHaveBeenCalled()
  await tap('送花')
  await tap('送花')
  expect(sendGift).toHaveBeenCalledTimes(2)

  // The seat stays the same, but the player's id changes. After a pause of 800 ms the first tap
  // counts.
  game.setGameUserList({ user: [{ ...self, userBase: { tolvaneId: 2 } }] } as never)
  await vi.advanceTimersByTimeAsync(800)
  await tap('送花')
  expect(sendGift).toHaveBeenCalledTimes(3)
  unmount()
})

it('asks before spending gold diamonds on more time, even if the first reply was lost', async () => {
  storage.set('userInfo', { userBase: {}, userAsset: { coinNum: 0, goldCoinNum: 50 } } as never)
  // The one-time rejection is used up first, so only the first purchase loses its reply.
  const addTime = vi.spyOn($API.game, 'useAddTime').mockRejectedValueOnce(new Error('no answer'))
  addTime.mockResolvedValue(reply)
  const { tap, showStatus, unmount } = await speak()
  await tap('加时卡')
  showStatus()
  await vi.advanceTimersByTimeAsync(500)
  await tap('加时卡')
  // The second tap has sent nothing yet: the request goes out when the button in the payment
  // dialog is pressed.
  expect(addTime).toHaveBeenCalledOnce()
  document.querySelector<HTMLElement>('.mixed-payment button')!.click()
  await vi.advanceTimersByTimeAsync(0)
  expect(addTime).toHaveBeenCalledTimes(2)
  unmount()
})
