/*
 * Drives `useScrollToNewest` by hand: a stub keeps the observer's callback so that the test can
 * report a new height, and scroll events go to a log with made-up sizes. One log runs through the
 * whole sequence, so a step starts from the scroll position and page height that the step before
 * it left.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { createApp, defineComponent, h, useTemplateRef } from 'vue'
import { useScrollToNewest } from './useScrollToNewest'

afterEach(() => vi.unstubAllGlobals())

test('a player who has scrolled back stays there until a new message arrives', () => {
  let resize = () => {}
  const observer = { observe() {}, disconnect() {} }
  vi.stubGlobal('ResizeObserver', function (callback: () => void) {
    resize = callback
    return observer
  })
  const Log = defineComponent(() => {
    useScrollToNewest(useTemplateRef('log'), useTemplateRef('lines'))
    return () => h('div', { ref: 'log' }, h('div', { ref: 'lines' }, h('p')))
  })
  const page = document.createElement('div')
  const app = createApp(Log)
  app.mount(page)
  const log = page.firstElementChild as HTMLElement
  // The end is at a `scrollTop` of 500 - 200 = 300; with the tolerance of 20, positions above 280
  // count as the end.
  Object.defineProperties(log, { scrollHeight: { value: 500 }, clientHeight: { value: 200 } })
  const scrollTo = vi.fn()
  log.scrollTo = scrollTo
  const scroll = (top: number) => {
    log.scrollTop = top
    log.dispatchEvent(new Event('scroll'))
  }
  const isTakenToEnd = () => {
    scrollTo.mockClear()
    resize()
    return scrollTo.mock.calls.length > 0
  }

  scroll(300)
  expect(isTakenToEnd()).toBe(true)
  scroll(120)
  // Scrolling down a little doesn't end reading back: at 150, the end is still 150 px away.
  scroll(150)
  expect(isTakenToEnd()).toBe(false)
  log.firstElementChild!.append(document.createElement('p'))
  expect(isTakenToEnd()).toBe(true)
  // The log is still scrolling to its end.
  scroll(200)
  expect(isTakenToEnd()).toBe(true)
  scroll(100)
  scroll(300)
  expect(isTakenToEnd()).toBe(true)
  // The keyboard has closed, which makes the page higher.
  vi.stubGlobal('innerHeight', innerHeight + 260)
  scroll(100)
  expect(isTakenToEnd()).toBe(true)
  app.unmount()
})
