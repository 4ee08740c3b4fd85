/*
 * Feeds gifts into the store's queue and reads the two lanes that `useGiftLanes` fills, with fake
 * time in place of real delays. The lanes live in an effect scope that is stopped after each test,
 * which ends their watchers. The steps in time follow two limits: a banner lasts 3500 ms after its
 * last gift, and the queue pauses 100 ms after each gift.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope, type EffectScope } from 'vue'
import { setForeground } from '@/kit/pages'
import { type GiftShowItem, useGame } from '@/store'
import { useGiftLanes } from './useGiftLanes'

let scope: EffectScope
let lanes: ReturnType<typeof useGiftLanes>
const taken = vi.fn()
const give = (giftId: number, fromAvat = 'a.png', giftNum = 1) =>
  useGame().pushWaitGiftList({
    ...({ mId: Math.random(), fromUser: '小明', toUser: '小红' } as GiftShowItem),
    giftId,
    fromAvat,
    giftNum,
  })
/**
 * A lane reads as gift id and count, so '3x2' is gift 3 given twice; an empty lane stays
 * undefined.
 */
const shown = () => lanes.map((banner) => banner && `${banner.gift.giftId}x${banner.gift.giftNum}`)

beforeEach(() => {
  vi.useFakeTimers()
  setActivePinia(createPinia())
  taken.mockReset()
  const game = useGame()
  scope = effectScope()
  lanes = scope.run(() =>
    useGiftLanes({
      waiting: () => game.waitGiftList,
      shift: game.shiftWaitGiftList,
      clear: game.clearWatiGiftList,
      duration: 3500,
      onTaken: taken,
    }),
  )!
})
afterEach(() => {
  scope.stop()
  vi.useRealTimers()
})

test('a repeated gift increases the count of its banner, which stays 3.5 s after the last one', async () => {
  for (let time = 0; time < 5; time += 1) {
    give(1)
    await vi.advanceTimersByTimeAsync(1000)
  }
  expect(shown()).toEqual(['1x5', undefined])
  // The fifth gift came at 4000 ms, so its banner ends at 7500. This step reaches 7400 and the
  // next 7600.
  await vi.advanceTimersByTimeAsync(2400)
  expect(shown()).toEqual(['1x5', undefined])
  await vi.advanceTimersByTimeAsync(200)
  expect(shown()).toEqual([undefined, undefined])
})

test('a third gift replaces the older banner, and the next one the other banner', async () => {
  const seen: unknown[] = []
  // Each step of 150 ms outlasts the 100 ms pause, but all five stay under 3500 ms, so no banner
  // ends by itself.
  for (const id of [1, 2, 3, 4, 3]) {
    give(id)
    await vi.advanceTimersByTimeAsync(150)
    seen.push(shown())
  }
  expect(seen).toEqual([
    ['1x1', undefined],
    ['1x1', '2x1'],
    ['3x1', '2x1'],
    ['3x1', '4x1'],
    ['3x2', '4x1'],
  ])
})

test('players with the same name have separate banners while a lane is free', async () => {
  give(1, 'a.png')
  give(1, 'b.png')
  await vi.advanceTimersByTimeAsync(200)
  expect(shown()).toEqual(['1x1', '1x1'])
})

test('every gift is shown once, even if it arrives right after another one', async () => {
  give(1)
  // 80 ms is within the pause after the first gift, so the second has to wait in the queue without
  // being lost.
  await vi.advanceTimersByTimeAsync(80)
  give(2)
  await vi.advanceTimersByTimeAsync(200)
  expect(shown()).toEqual(['1x1', '2x1'])
  expect(taken).toHaveBeenCalledTimes(2)
  expect(useGame().waitGiftList).toEqual([])
})

test("gifts that were given while another app was open aren't shown later", async () => {
  void setForeground(false)
  give(1)
  await vi.advanceTimersByTimeAsync(1000)
  void setForeground(true)
  give(2)
  await vi.advanceTimersByTimeAsync(200)
  expect(shown()).toEqual(['2x1', undefined])
})
