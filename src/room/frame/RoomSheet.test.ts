import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { createApp, h, nextTick, shallowReactive } from 'vue'
import { pressBack } from '@/kit/pages'
import RoomSheet from './RoomSheet.vue'

let unmount = () => {}
beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  unmount()
  vi.useRealTimers()
})

const mount = (props: { onClose?: () => void } = {}) => {
  const state = shallowReactive({ allShow: true, show: true })
  const app = createApp(() => h(RoomSheet, { ...state, ...props }))
  const page = document.createElement('div')
  app.mount(page)
  unmount = () => app.unmount()
  return { state, page, pane: () => page.querySelector('.pane') }
}

it('takes no tap until the finger has rested, nor while it closes', async () => {
  const { state, pane } = mount()
  await vi.advanceTimersByTimeAsync(300)
  pane()!.dispatchEvent(new Event('pointerdown'))
  await vi.advanceTimersByTimeAsync(300)
  expect(pane()).not.toBeNull()
  await vi.advanceTimersByTimeAsync(100)
  expect(pane()).toBeNull()

  state.show = false
  await nextTick()
  expect(pane()).not.toBeNull()
})

it('closes on the back key only where the player may close it', async () => {
  const onClose = vi.fn()
  const { state } = mount({ onClose })
  expect([pressBack('backbutton'), onClose.mock.calls.length]).toEqual([true, 1])
  state.show = false
  await nextTick()
  expect(pressBack('backbutton')).toBe(false)
  unmount()
  mount()
  expect(pressBack('backbutton')).toBe(false)
})

it('lies over the panels that opened before it, until it closes', async () => {
  const levelOf = ({ page }: { page: HTMLElement }) =>
    page.querySelector<HTMLElement>('.sheet')!.style.getPropertyValue('--level')
  const [first, second] = [mount(), mount()]
  expect([levelOf(first), levelOf(second)]).toEqual(['0', '1'])
  first.state.show = false
  await nextTick()
  first.state.show = true
  await nextTick()
  expect([levelOf(first), levelOf(second)]).toEqual(['2', '1'])
})
