/*
 * Simulates an on-screen keyboard by changing the window's size, and checks when
 * `followFullHeight` sets `--full-height`. The steps depend on each other: `followFullHeight`
 * remembers the last width and greatest height between them.
 */
import { expect, it, vi } from 'vitest'
import { followFullHeight } from './fullHeight'

const resize = (width: number, height: number) => {
  Object.assign(window, { innerWidth: width, innerHeight: height })
  dispatchEvent(new Event('resize'))
  return document.documentElement.style.getPropertyValue('--full-height')
}

it('on a tablet, the app keeps its height while the keyboard is open', () => {
  vi.useFakeTimers()
  const field = document.createElement('input')
  document.body.append(field)
  resize(820, 1180)
  followFullHeight()
  expect(resize(820, 800)).toBe('')
  expect(resize(820, 1180)).toBe('')

  field.focus()
  expect(resize(820, 800)).toBe('1180px')
  expect(resize(820, 760)).toBe('1180px')
  // The field keeps the focus, though the player turns the tablet and closes the keyboard.
  expect(resize(1180, 440)).toBe('')
  expect(resize(1180, 820)).toBe('')

  // The previous step raised the remembered height from 440 to 820, so with the field still
  // focused, 440 now counts as an open keyboard.
  expect(resize(1180, 440)).toBe('820px')
  field.blur()
  vi.advanceTimersByTime(300)
  expect(resize(1180, 440)).toBe('')
  vi.useRealTimers()
})
