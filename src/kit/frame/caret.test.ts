/*
 * Checks with fake timers that `followCaret` spares the caret while a mouse button is down.
 */
import { expect, it, vi } from 'vitest'
import { followCaret } from './caret'

it('keeps the start of a text selection until a second after the mouse button is released', () => {
  vi.useFakeTimers()
  followCaret()
  document.body.textContent = '缺一个人，来吗？'
  // Browsers send these events in this order.
  dispatchEvent(new MouseEvent('mousedown'))
  getSelection()!.collapse(document.body.firstChild, 2)
  dispatchEvent(new FocusEvent('focusout'))
  // The first delay ends with the button still down, so removal now waits for "mouseup" and then a
  // full second more.
  vi.advanceTimersByTime(5000)
  dispatchEvent(new MouseEvent('mouseup'))
  vi.advanceTimersByTime(999)
  expect(getSelection()!.rangeCount).toBe(1)
  vi.advanceTimersByTime(1)
  expect(getSelection()!.rangeCount).toBe(0)
  vi.useRealTimers()
})
