/*
 * Checks how the bubble tells a drag from a press, by sending it pointer and click events
 * directly.
 */
import { expect, test, vi } from 'vitest'
import { createApp, nextTick } from 'vue'
import FloatingBubble from './FloatingBubble.vue'

test('dragging the bubble moves it without opening the room; a click by keyboard opens the room', async () => {
  const onOpen = vi.fn()
  const page = document.createElement('div')
  const app = createApp(FloatingBubble, { logo: '', title: '房间', onOpen })
  app.mount(page)
  const bubble = page.querySelector('.bubble')!
  // The page is never added to the document, so it has no layout and these sizes would be 0.
  vi.spyOn(bubble.parentElement!, 'clientWidth', 'get').mockReturnValue(358)
  vi.spyOn(bubble.parentElement!, 'clientHeight', 'get').mockReturnValue(700)
  const point = async (type: string, clientY: number) => {
    bubble.dispatchEvent(new PointerEvent(type, { clientY, bubbles: true }))
    await nextTick()
    return bubble.classList.contains('held')
  }
  await point('pointerdown', 0)
  expect([await point('pointermove', 40), await point('pointerup', 40)]).toEqual([true, false])
  // `detail` is 1 for a single click by pointer and 0 for one by keyboard. The first follows the
  // drag and must be ignored.
  for (const detail of [1, 0])
    page.querySelector('.room')!.dispatchEvent(new MouseEvent('click', { detail }))
  expect(onOpen).toHaveBeenCalledOnce()
  app.unmount()
})
