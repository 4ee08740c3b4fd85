/*
 * Queues gifts in the store and counts the files that reach a fake animation player. That player
 * never calls `onFinished`, so the first gift keeps the queue busy until the app goes to the
 * background. `stage` records the files played and whether a view is showing.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { effectScope, nextTick } from 'vue'
import { setForeground } from '@/kit/pages'
import { type GiftShowItem, useGame } from '@/store'
import { useFullScreenGifts } from './useFullScreenGifts'

const stage = vi.hoisted(() => ({ played: [] as string[], shows: false }))
vi.mock('@/kit', async (original) => ({
  ...(await original<object>()),
  createAnimationPlayer: () => ({
    play(file: string) {
      stage.played.push(file)
      stage.shows = true
    },
    remove: () => void (stage.shows = false),
  }),
}))

it('plays full-screen gifts one after another, and drops them while another app is open', async () => {
  setActivePinia(createPinia())
  const scope = effectScope()
  scope.run(() => useFullScreenGifts())
  const give = async (name: string) => {
    const picUrl = `https://cdn/${name}.svga`
    useGame().pushWaitFullSvgaGiftList({ giftIndex: name, picUrl } as GiftShowItem)
    await nextTick()
    return [stage.played.length, stage.shows]
  }
  expect([await give('rose'), await give('castle')]).toEqual([
    [1, true],
    [1, true],
  ])
  // Leaving ends the rose, so the queue reaches the castle and drops it.
  void setForeground(false)
  await nextTick()
  expect(await give('rocket')).toEqual([1, false])
  void setForeground(true)
  await nextTick()
  expect(await give('crown')).toEqual([2, true])
  // The second file is the crown, so neither the castle nor the rocket was kept for later.
  expect(stage.played[1]).toContain('crown')
  scope.stop()
})
