/*
 * Tests the panel in which players buy a role before the deal. Each test starts in the grab phase
 * with three offers at 50 coins. Purchases wait in `answers` until the test replies with an error
 * number, and `marks` reads what the cards then show.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import { $API } from '@/api'
import * as kit from '@/kit'
import { TeamVotePhase as Phase } from '@/records'
import { useGame } from '@/store'
import { mountPanel } from '@/room/testPanel'
import ScrambleRole from './scrambleRole.vue'

// Keeps the real kit but records its calls.
vi.mock('@/kit', { spy: true })

let page: HTMLElement
let unmount = () => {}
let answers: ((errno: number) => void)[]

const enter = async (phase: number) => {
  useGame().setGameStatus(phase)
  await vi.advanceTimersByTimeAsync(600)
}
const tap = (index: number) => {
  page.querySelectorAll<HTMLElement>('.offers button')[index].click()
  return vi.advanceTimersByTimeAsync(600)
}
/**
 * One entry per card; undefined means that the card has no mark.
 */
const marks = () =>
  [...page.querySelectorAll('.offers button')].map((card) => card.querySelector('b')?.textContent)

beforeEach(async () => {
  vi.useFakeTimers()
  setActivePinia(createPinia())
  // Spies aren't restored after each test, so old calls would spoil the check that nothing
  // navigated.
  vi.mocked(kit.navigateTo).mockReset()
  answers = []
  vi.spyOn($API.statistics, 'submit').mockRejectedValue('nobody listens')
  vi.spyOn($API.game, 'selectRole').mockImplementation(
    () =>
      new Promise((resolve) =>
        answers.push((errno) => resolve({ error: { errno, errmsg: '', usermsg: '' } })),
      ),
  )
  ;({ page, unmount } = mountPanel(ScrambleRole))
  const roleList = [1, 5, 4].map((roleId) => ({ roleId, price: 50 }))
  useGame().setSelectRoleConf({ roleNum: 3, roleList })
  await enter(Phase.roleGrab)
})
afterEach(() => {
  unmount()
  vi.useRealTimers()
})

it('marks a role that another player bought first, and sells the player only one role', async () => {
  await tap(0)
  answers[0](500)
  await nextTick()
  // This card is already marked as taken, so the tap sends nothing. After the purchase of card 1,
  // neither does card 2: two requests in all.
  await tap(0)
  await tap(1)
  answers[1](200)
  await vi.advanceTimersByTimeAsync(10)
  await tap(2)
  expect(answers).toHaveLength(2)
  expect(marks()).toEqual(['被抢了', '抢到了', undefined])
})

it.each([200, 433])('ignores reply %i if it arrives after the deal', async (errno) => {
  await tap(0)
  // The deal ends the sale, so the late reply must neither mark a card in the next grab phase nor
  // navigate.
  await enter(Phase.roleDeal)
  answers[0](errno)
  await vi.advanceTimersByTimeAsync(0)
  await enter(Phase.roleGrab)
  expect(marks()).toEqual([undefined, undefined, undefined])
  expect(kit.navigateTo).not.toHaveBeenCalled()
})

it('a purchase whose reply was lost counts if the balance shows the payment', async () => {
  const ok = { errno: 200, errmsg: '', usermsg: '' }
  // Two reads of the balance: 100 before and 50 after. The difference equals the price, so the
  // purchase counts without a second request.
  const balances = [100, 50]
  vi.spyOn($API.user, 'getUserInfo').mockImplementation(async () => {
    const userAsset = { coinNum: balances.shift(), goldCoinNum: 0 }
    return { error: ok, userList: { user: [{ userBase: {}, userAsset }] } } as never
  })
  const bought = vi.mocked($API.game.selectRole).mockClear()
  bought.mockRejectedValueOnce('lost')
  await tap(0)
  expect(marks()).toEqual(['抢到了', undefined, undefined])
  expect(bought).toHaveBeenCalledOnce()
})
