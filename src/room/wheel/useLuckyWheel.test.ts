/*
 * Tests the lucky wheel in two ways: first `useLuckyWheel` alone in an effect scope, then the
 * mounted panel with its tap locks. Fake timers drive the turning, the pauses and the locks, while
 * the spied API functions supply the replies and record the draws.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope, type EffectScope } from 'vue'
import { pay } from '@/account/paying'
import { $API } from '@/api'
import { toast } from '@/kit'
import type { ApiReply, RaffleReply, WheelReply } from '@/records'
import { mountPanel } from '@/room/testPanel'
import LotteryDraw from './lotteryDraw.vue'
import { useLuckyWheel } from './useLuckyWheel'

vi.mock('@/account/paying', async (paying) => {
  const real = await paying<{ pay: typeof pay }>()
  // The spy calls the real `pay`, so draws still reach `lottery`, yet a test can replace a single
  // reply.
  return { ...real, pay: vi.fn(real.pay) }
})
vi.mock('@/kit', async (kit) => ({ ...(await kit<object>()), toast: vi.fn() }))

const ok = { error: { errno: 200, errmsg: '', usermsg: '' } }
const prize = (id: number) => ({ id, thumb: '', count: 1 })
/**
 * Prize 4 comes first, so the wheel turns for 4000 ms. The fourth prize is there to be cut off, as
 * at most three are shown.
 */
const drawn: ApiReply<RaffleReply> = {
  ...ok,
  raffleList: [4, 1, 2, 3].map(prize),
  rampageEndSec: 0,
  curRampagePoint: 20,
}
const wheelReply: ApiReply<WheelReply> = {
  ...ok,
  winList: [],
  rampageEndSec: 0,
  curRampagePoint: 10,
}

let scope: EffectScope
let wheel: ReturnType<typeof useLuckyWheel>
beforeEach(() => {
  vi.useFakeTimers()
  setActivePinia(createPinia())
  vi.spyOn($API.user, 'getUserInfo').mockRejectedValue(undefined)
  vi.spyOn($API.statistics, 'submit').mockResolvedValue(ok)
  // The reset drops the calls of earlier tests, so call counts start at zero.
  vi.spyOn($API.game, 'lottery').mockReset().mockResolvedValue(drawn)
  vi.spyOn($API.game, 'getTurntable').mockReset().mockResolvedValue(wheelReply)
  scope = effectScope()
  // The scope lets `onScopeDispose` register; stopping it acts like leaving the room.
  wheel = scope.run(useLuckyWheel)!
})
afterEach(() => {
  scope.stop()
  vi.useRealTimers()
})

test('two quick taps pay once, and the prizes appear after the wheel has stopped', async () => {
  await wheel.open()
  await Promise.all([wheel.draw(10), wheel.draw(10)])
  expect($API.game.lottery).toHaveBeenCalledOnce()
  expect(wheel.luck.value).toBe(20)
  const { duration } = wheel.spin.value
  await vi.advanceTimersByTimeAsync(duration)
  expect(wheel.won.value).toBeUndefined()
  // The prizes wait for the turn plus a pause of 1000 ms.
  await vi.advanceTimersByTimeAsync(1000)
  expect(wheel.won.value?.map(({ id }) => id)).toEqual([4, 1, 2])
  expect(wheel.isSpinning.value).toBe(false)
})

test("further taps during the toast after a lost reply don't pay for a second draw", async () => {
  await wheel.open()
  vi.mocked(pay)
    .mockClear()
    .mockResolvedValueOnce({ ...ok, isLost: true })
  // The taps come at 0, 300 and 600 ms, and the loop ends at 900 ms: all within the 1000 ms for
  // which a lost reply keeps `draw` busy. The next tap, at 1200 ms, may pay again.
  for (let tap = 0; tap < 3; tap++) {
    void wheel.draw(100)
    await vi.advanceTimersByTimeAsync(300)
  }
  expect(pay).toHaveBeenCalledOnce()
  await vi.advanceTimersByTimeAsync(300)
  void wheel.draw(100)
  expect(pay).toHaveBeenCalledTimes(2)
})

test('a reply that arrives after the panel has closed starts no countdown', async () => {
  vi.mocked($API.game.getTurntable).mockResolvedValue({ ...wheelReply, rampageEndSec: 60 })
  const opening = wheel.open()
  // Closing marks a newer request, so `open` discards its reply and the 60 seconds never reach the
  // countdown.
  wheel.reset()
  await opening
  expect(wheel.burstLeft.value).toBe(0)
})

test.each([
  ['while the wheel turns', async () => (await wheel.draw(1), wheel.reset())],
  ['by leaving the room while the wheel turns', async () => (await wheel.draw(1), scope.stop())],
  [
    'before the reply',
    () => {
      // The wheel isn't turning yet, so `reset` shows no toast; `draw` shows it once the reply
      // finds the panel closed. Either way there must be exactly one.
      const drawing = wheel.draw(1)
      wheel.reset()
      return drawing
    },
  ],
])('a player who closes the panel %s gets a toast about the prizes', async (_, drawAndClose) => {
  vi.mocked(toast).mockClear()
  await wheel.open()
  await drawAndClose()
  expect(vi.mocked(toast).mock.calls).toEqual([['抽奖成功，奖品已放入礼物背包']])
})

test('quick taps on a ticket only choose it, even after 领取; 开始 always draws', async () => {
  const { page, panel, unmount } = mountPanel(LotteryDraw)
  // Taps the first button whose text contains `name`, then returns the ticket numbers of the draws
  // made since the last tap; `splice` empties the record. As "x1" is also part of "x10" and
  // "x100", smaller tickets must come first in the page.
  const tap = async (name: string, wait: number) => {
    const buttons = [...page.querySelectorAll('button')]
    buttons.find(({ textContent }) => textContent?.includes(name))!.click()
    await vi.advanceTimersByTimeAsync(wait)
    return vi
      .mocked($API.game.lottery)
      .mock.calls.splice(0)
      .map(([{ raffle_nums }]) => raffle_nums)
  }
  ;(panel as { changeAllShow: () => void }).changeAllShow()
  await vi.advanceTimersByTimeAsync(800)
  expect(await tap('x100', 450)).toEqual([])
  expect(await tap('x100', 450)).toEqual([])
  expect(await tap('x10', 650)).toEqual([])
  expect(await tap('x10', 550)).toEqual([])
  // This tap comes 1200 ms after x10 was first chosen and does draw. The 6000 ms cover the turn of
  // 4000 ms and the pause of 1000 ms, so 领取 is there for the next tap.
  expect(await tap('x10', 6000)).toEqual([10])
  expect(await tap('领取', 300)).toEqual([])
  // The tickets accept taps at once after 领取. If the tap on x1 were ignored, x10 would still be
  // chosen, and 开始 would buy ten tickets.
  expect(page.querySelector('.options.tap-locked')).toBeNull()
  expect(await tap('x1', 300)).toEqual([])
  expect(await tap('开始', 0)).toEqual([1])
  unmount()
})

test('the tickets are locked until quick taps that began on 大转盘 are over', async () => {
  const { page, panel, unmount } = mountPanel(LotteryDraw)
  ;(panel as { changeAllShow: () => void }).changeAllShow()
  await vi.advanceTimersByTimeAsync(300)
  // The lock is still there 450 ms after this press and gone after 550 ms.
  page.querySelector('.pane')!.dispatchEvent(new Event('pointerdown', { bubbles: true }))
  await vi.advanceTimersByTimeAsync(450)
  expect(page.querySelector('.options.tap-locked')).not.toBeNull()
  await vi.advanceTimersByTimeAsync(100)
  expect(page.querySelector('.options.tap-locked')).toBeNull()
  unmount()
})
