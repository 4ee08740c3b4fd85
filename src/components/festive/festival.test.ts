/*
 * Tests a draw from the tap to the prize on a mounted page. `useFestival` gets its replies from
 * functions that the test passes to `openPage`, and the wheel reports back through `drawPrizeOk`.
 * The fake clock steps through the spin, so a test can tap, leave or look at the wheel at a chosen
 * moment.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { h, nextTick } from 'vue'
import { $API } from '@/api'
import { toast } from '@/kit'
import type { WheelItem } from '@/records'
import { mountPage } from '../../../tests/mountPage'
import Turntable from './turntable.vue'
import { useFestival } from './useFestival'

vi.mock('@/kit', async (original) => ({
  ...(await original<object>()),
  toast: vi.fn(),
}))
vi.mock('@/utils/effect', () => ({ clickSound: '', selectSound: '' }))

const ok = { error: { errno: 200, errmsg: '', usermsg: '' } }
/**
 * One id is a text, while the draw returns the number 2: the prize must be found all the same.
 */
const prizes: readonly WheelItem[] = [1, '2', 3, 4].map((id) => ({ id, name: '', thumb: '' }))

/** Opens a page with the wheel; by default one draw is left. */
const openPage = async (
  raffle: () => Promise<object>,
  surplusRaffleCount = 1,
  ask = async () => ({ ...ok, surplusRaffleCount }),
) => {
  vi.spyOn($API.activity, 'getNewyeartasklist').mockResolvedValue(ok)
  let festival!: ReturnType<typeof useFestival>
  const { host, close } = mountPage({
    setup() {
      festival = useFestival({
        name: () => 'newYear',
        ask,
        raffle: raffle as never,
        spinningText: '正在抽奖中',
      })
      return () =>
        h(Turntable, {
          ref: 'wheel',
          turnTableList: prizes,
          activityConfig: { turntable: '/wheel.png' },
          onDrawPrizeOk: festival.drawPrizeOk,
        })
    },
  })
  // Lets replies that are ready arrive, so that the number of draws is known before a test taps.
  await vi.advanceTimersByTimeAsync(0)
  const angle = () => /\((\d+)/.exec(host.querySelector<HTMLElement>('.disc')!.style.transform)?.[1]
  return { festival, angle, leave: close }
}

beforeEach(() => {
  vi.useFakeTimers()
  vi.mocked(toast).mockClear()
  vi.spyOn($API.user, 'getUserInfo').mockRejectedValue(undefined)
})
afterEach(() => vi.useRealTimers())

it('draws once for several quick taps, and shows the prize when the wheel has stopped', async () => {
  const raffle = vi.fn(async () => ({ ...ok, raffleList: [{ id: 2, thumb: '', count: 1 }] }))
  const { festival, angle } = await openPage(raffle)
  // The second tap comes while the request is pending, the third while the wheel spins; both get a
  // toast instead of a request.
  festival.drawPrize()
  festival.drawPrize()
  await vi.advanceTimersByTimeAsync(100)
  festival.drawPrize()
  expect(raffle).toHaveBeenCalledTimes(1)
  expect(vi.mocked(toast).mock.calls).toEqual([['正在抽奖中'], ['正在抽奖中']])
  // Three full turns, and three quarters of a turn that bring the prize from the right to the top.
  expect(angle()).toBe('1350')
  // This is 4040 ms after the first tap, and the next step makes it 4060 ms; the prize must appear
  // in between.
  await vi.advanceTimersByTimeAsync(3940)
  expect(festival.isPrizeShown).toBe(false)
  await vi.advanceTimersByTimeAsync(20)
  await nextTick()
  expect([festival.isPrizeShown, angle()]).toEqual([true, '270'])

  // 1350 less three turns is 270, the same position. From there the same prize turns the wheel
  // again; from 1350 to 1350 nothing would move.
  festival.drawPrize()
  await vi.advanceTimersByTimeAsync(0)
  expect(angle()).toBe('1350')
})

// The columns are the draws left, the reply, the requests expected from two taps, and the first
// toast. Prize 9 isn't among the ids 1 to 4, so the wheel has no place for it.
it.each([
  ['a tap without any draws left', 0, async () => ok, 0, '抽奖次数不够'],
  [
    'a refusal',
    1,
    async () => ({ error: { ...ok.error, errno: 500, usermsg: '活动已结束' } }),
    2,
    '活动已结束',
  ],
  [
    'a prize that is not on the wheel',
    1,
    async () => ({ ...ok, raffleList: [{ id: 9 }] }),
    2,
    '抽奖成功，奖品请在背包里查看',
  ],
  ['no prize', 1, async () => ok, 2, ''],
])('the draw button still works after %s', async (_, left, reply, requests, message) => {
  const raffle = vi.fn(reply)
  const { festival } = await openPage(raffle, left)
  festival.drawPrize()
  await vi.advanceTimersByTimeAsync(10)
  festival.drawPrize()
  await vi.advanceTimersByTimeAsync(9000)
  expect([raffle.mock.calls.length, festival.isPrizeShown]).toEqual([requests, false])
  expect(vi.mocked(toast).mock.calls[0]?.[0] ?? '').toBe(message)
})

it('a player who leaves while the wheel is spinning sees a toast about the prize', async () => {
  const { festival, leave } = await openPage(async () => ({ ...ok, raffleList: [{ id: 2 }] }))
  festival.drawPrize()
  await vi.advanceTimersByTimeAsync(100)
  leave()
  expect(vi.mocked(toast).mock.calls).toEqual([['抽奖成功，奖品请在背包里查看']])
})

it('shows the number of draws of the newest request, even if the reply to an older one arrives later', async () => {
  const replies: ((left: number) => void)[] = []
  const { festival } = await openPage(
    async () => ok,
    0,
    () =>
      new Promise((resolve) =>
        replies.push((surplusRaffleCount) => resolve({ ...ok, surplusRaffleCount })),
      ),
  )
  // `replies[0]` belongs to the request made on opening, `replies[1]` to this one. The older
  // reply, 3, comes last and must not replace 2.
  void festival.reload()
  replies[1](2)
  await vi.advanceTimersByTimeAsync(0)
  replies[0](3)
  await vi.advanceTimersByTimeAsync(0)
  expect(festival.surplusRaffleCount).toBe(2)
})
