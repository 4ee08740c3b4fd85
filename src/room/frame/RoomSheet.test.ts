/*
 * Checks how sheets share the screen: which one a step back or a tap outside closes, which one
 * lies on top, and how long a sheet ignores taps. `mount` puts up a sheet in an app of its own,
 * and several calls stack them. The `onClose` mocks only count calls, so a sheet stays open until
 * its test sets `state.show` to false. Time is faked, so waits have to be advanced by hand.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { createApp, h, nextTick, shallowReactive } from 'vue'
import { pressBack } from '@/kit/pages'
import UserProfile from '@/room/people/UserProfile.vue'
import StrategyPicture from '@/room/storyteller/StrategyPicture.vue'
import { mountPanel } from '@/room/testPanel'
import RoomSheet from './RoomSheet.vue'
import StopMask from './stopMask.vue'

/**
 * Removes the sheet mounted last. Each `mount` replaces it, so a test with several sheets must
 * keep the earlier functions and call them itself.
 */
let unmount = () => {}
beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  unmount()
  vi.useRealTimers()
})

const mount = (props: { onClose?: () => void; keepsOpen?: boolean; layer?: string } = {}) => {
  const state = shallowReactive({ allShow: true, show: true })
  const app = createApp(() => h(RoomSheet, { ...state, ...props }))
  const page = document.createElement('div')
  app.mount(page)
  unmount = () => app.unmount()
  return { state, page, pane: () => page.querySelector('.pane') }
}

it('ignores taps until the player has stopped tapping, and while it closes', async () => {
  const { state, pane } = mount()
  await vi.advanceTimersByTimeAsync(300)
  // This tap comes at 300 ms and starts the wait again: the pane that catches taps still stands
  // 300 ms later, and has gone after 400 ms.
  pane()!.dispatchEvent(new Event('pointerdown'))
  await vi.advanceTimersByTimeAsync(300)
  expect(pane()).not.toBeNull()
  await vi.advanceTimersByTimeAsync(100)
  expect(pane()).toBeNull()

  state.show = false
  await nextTick()
  expect(pane()).not.toBeNull()
})

// The number tells how often the upper sheet's `onClose` is called. The sheet below must get no
// call in any of these cases.
it.each([
  ['closes a sheet that the player may close', {}, 1],
  ['leaves a sheet with picked seats open', { keepsOpen: true }, 0],
  ['leaves a sheet open that only the phase closes', { onClose: undefined }, 0],
])('going back %s, and no other sheet is closed', async (_, props, closed) => {
  const below = vi.fn()
  const onClose = vi.fn()
  mount({ onClose: below })
  const removeBelow = unmount
  // `props` comes last so that the third case can replace `onClose` with undefined.
  const { state } = mount({ onClose, ...props })
  // The step back counts as handled even if the sheet stays open. Otherwise it could go on to the
  // sheet below or leave the page.
  expect(pressBack('backbutton')).toBe(true)
  expect([onClose, below].map(({ mock }) => mock.calls.length)).toEqual([closed, 0])
  state.show = false
  await nextTick()
  pressBack('backbutton')
  expect(below).toHaveBeenCalledOnce()
  removeBelow()
})

it("going back closes the panel that was opened last if the one above it can't be closed", () => {
  const { style } = document.documentElement
  // Lifts the first sheet above the one opened after it, so that the order of opening and the
  // order on the screen differ.
  style.setProperty('--layer-assassination', '800')
  mount({ layer: 'assassination' })
  const removeQuestion = unmount
  const onClose = vi.fn()
  mount({ onClose })
  pressBack('backbutton')
  expect(onClose).toHaveBeenCalledOnce()
  removeQuestion()
  style.removeProperty('--layer-assassination')
})

it('a tap outside closes only the topmost panel that the player may close', async () => {
  const [bottom, middle] = [vi.fn(), vi.fn()]
  // The third sheet has no `onClose`. It lies on top, but a tap outside has to pass over it to the
  // middle one.
  const removals = [bottom, middle, undefined].map((onClose) => {
    mount({ onClose })
    return unmount
  })
  const page = document.createElement('div')
  const mask = createApp(StopMask)
  mask.mount(page)
  const tap = (type = 'click') => page.firstElementChild!.dispatchEvent(new Event(type))
  const wayOut = () => page.querySelector('[role="button"]')?.getAttribute('aria-label')
  // Comes right after the sheets have opened, so it must not close anything yet.
  tap()
  await vi.advanceTimersByTimeAsync(500)
  expect(middle).not.toHaveBeenCalled()
  expect(wayOut()).toBe('收起')
  // Only the click closes a sheet. If moves counted as well, `middle` would be called three times.
  for (const type of ['touchmove', 'touchmove', 'click']) tap(type)
  expect([middle, bottom].map(({ mock }) => mock.calls.length)).toEqual([1, 0])

  // Unlike the sheet without `onClose`, one that `keepsOpen` stops the tap: nothing beneath it
  // closes, and the mask offers no button until it has gone.
  const { state } = mount({ onClose: vi.fn(), keepsOpen: true })
  await vi.advanceTimersByTimeAsync(500)
  tap()
  expect(middle).toHaveBeenCalledOnce()
  expect(wayOut()).toBeUndefined()
  state.show = false
  await vi.advanceTimersByTimeAsync(500)
  tap()
  expect(middle).toHaveBeenCalledTimes(2)
  mask.unmount()
  for (const remove of removals) remove()
})

it('closes enlarged pictures when it opens', async () => {
  vi.useRealTimers()
  const user = { userBase: { nickName: '小明', cdnPortraitUrl: 'a.png' } }
  const profile = mountPanel(UserProfile, { user })
  const { page, panel, unmount: remove } = mountPanel(StrategyPicture)
  page.append(profile.page)
  // Tells whether the strategy picture and the enlarged portrait are open. A preview that is
  // hidden or already fading out counts as closed.
  const pictures = () => [
    !!page.querySelector('.strategy'),
    !!document.querySelector('.van-image-preview:not([style*="none"], .van-fade-leave-active)'),
  ]
  ;(panel as { changeAllShow(): void }).changeAllShow()
  profile.page.querySelector<HTMLElement>('.face')!.click()
  await vi.waitFor(() => expect(pictures()).toEqual([true, true]))
  mount()
  await vi.waitFor(() => expect(pictures()).toEqual([false, false]))
  remove()
  profile.unmount()
})

it('covers the panels of its layer that were opened before it', async () => {
  const zIndexOf = ({ page }: { page: HTMLElement }) =>
    page.querySelector<HTMLElement>('.sheet')!.style.zIndex
  const [first, second] = [mount(), mount()]
  expect([zIndexOf(first), zIndexOf(second)]).toEqual(['0', '1'])
  first.state.show = false
  // Without this tick, Vue would see no change of `show`, and the sheet wouldn't count as opened
  // again.
  await nextTick()
  first.state.show = true
  await nextTick()
  // Reopening gives the first sheet the next number, 2, rather than its old 0, so it now covers
  // the second.
  expect([zIndexOf(first), zIndexOf(second)]).toEqual(['2', '1'])
})
