import { runBackHandler } from '../backHandlers'
import { followCaret } from './caret'
import { followComposing } from './composing'

const controls = 'a[href], button:enabled, input:enabled, textarea:enabled, [tabindex="0"]'

/** Browsers press only their own buttons. */
const customControls = '[role][tabindex="0"]:not(button, [role="dialog"])'

/** The ground behind a pop-up takes the focus, but has nothing to do with it. */
const overlay = '.van-overlay'

/** What a mouse would press in the middle of an element. */
const elementAtCentre = (element: Element) => {
  const { x, y, width, height } = element.getBoundingClientRect()
  return document.elementFromPoint(x + width / 2, y + height / 2)
}

/** Something lies over it, it lies where nobody sees it, or nothing can be pressed at all. */
const isCovered = (element: Element) => {
  if (element.matches(overlay)) return true
  const pressed = elementAtCentre(element)
  return !pressed?.closest('#frame') || !(element.contains(pressed) || pressed.contains(element))
}

/** Takes the focus from what is covered to the next control that is not. */
const focusNextUncovered = (covered: HTMLElement, backwards = false) => {
  const all = [...document.querySelectorAll<HTMLElement>(controls)]
  const place = all.indexOf(covered)
  const others = [...all.slice(place + 1), ...all.slice(0, Math.max(place, 0))]
  if (backwards) others.reverse()
  const next = others.find(
    (other) => !other.matches(overlay) && other.contains(elementAtCentre(other)),
  )
  if (next) next.focus()
  else covered.blur()
}

const focused = () => {
  const element = document.activeElement
  return element instanceof HTMLElement && element !== document.body ? element : undefined
}

/** What has the focus is brought into sight even where nobody could scroll back. */
const resetHiddenScroll = (from: Element | undefined, next?: EventTarget | null) => {
  for (let box = from?.parentElement; box; box = box.parentElement) {
    if (!box.scrollLeft && !box.scrollTop) continue
    if (next instanceof Node && box.contains(next)) return
    const { overflowX, overflowY } = getComputedStyle(box)
    if (overflowX === 'hidden') box.scrollLeft = 0
    if (overflowY === 'hidden') box.scrollTop = 0
  }
}

export const topDialog = () =>
  [...document.querySelectorAll<HTMLElement>('[role="dialog"]')].find((it) =>
    it.contains(elementAtCentre(it)),
  )

const textFields = 'input, textarea'

/**
 * Gives the focus to what has opened, unless the player writes or something lies over it. The
 * returned function gives it back, if it is still there.
 */
export const lendFocus = (opened: HTMLElement) => {
  const before = focused()
  // On a busy machine it may still have to slide into the window.
  const isBelow = !!elementAtCentre(opened) && isCovered(opened)
  if (before?.matches(textFields) || isBelow) return () => {}
  // Who was quick with Tab is in it already.
  const isInside = !!before && opened.contains(before)
  const wasFocusVisible = before?.matches(':focus-visible')
  if (!isInside) opened.focus({ preventScroll: true })
  return () => {
    const now = focused()
    if (now && !opened.contains(now)) return
    now?.blur()
    // Who has tapped on it would see a ring around it after he has written.
    if (!isInside && (wasFocusVisible || (now && !now.matches(textFields))))
      before?.focus({ preventScroll: true })
  }
}

/** Browsers are content with a part of what has the focus, or with its edge. */
const scrollIntoFullView = (element: Element) =>
  element.scrollIntoView({ block: 'nearest', inline: 'nearest' })

let focusTimer: ReturnType<typeof setTimeout>

const onTab = ({ shiftKey }: KeyboardEvent) => {
  // What asks something comes first, also when it was covered as it opened.
  const start = focused()
  const isLost = !start || isCovered(start)
  if (isLost && !shiftKey) topDialog()?.focus({ preventScroll: true })
  clearTimeout(focusTimer)
  // The browser moves the focus first.
  focusTimer = setTimeout(() => {
    const element = focused()
    if (!element) return
    scrollIntoFullView(element)
    if (isCovered(element)) focusNextUncovered(element, shiftKey)
  })
}

/** Enter and the space bar press what has the focus, once, and only if a mouse could press it. */
const pressFocused = (event: KeyboardEvent) => {
  const element = focused()
  if (!element || element.matches(textFields)) return
  clearTimeout(focusTimer)
  scrollIntoFullView(element)
  const isBelow = isCovered(element)
  const isCustom = element.matches(customControls)
  if (!isBelow && !isCustom && !event.repeat) return
  event.preventDefault()
  event.stopPropagation()
  if (isBelow) focusNextUncovered(element)
  else if (!event.repeat) element.click()
}

/** The keyboard reaches what a mouse reaches; Escape closes what the back key would, but no page. */
export const followKeyboard = () => {
  followComposing()
  followCaret()
  addEventListener('focusout', ({ target, relatedTarget }) => {
    // An element keeps the focus that only the window has lost.
    if (target !== document.activeElement) resetHiddenScroll(target as Element, relatedTarget)
  })
  const afterClick = () => {
    const pressed = focused()
    // A phone has moved a text above its keyboard.
    if (!pressed?.matches(textFields)) resetHiddenScroll(pressed)
  }
  addEventListener('click', afterClick, true)
  addEventListener(
    'keydown',
    (event) => {
      // Safari ends a word before it tells of the key that did so: only the code 229 is left.
      if (event.isComposing || event.keyCode === 229) return
      if (event.key === 'Tab') onTab(event)
      if (event.key === 'Enter' || event.key === ' ') pressFocused(event)
      if (event.key !== 'Escape') return
      event.stopPropagation()
      // What opened a panel gets the focus, though that still lies over it while it goes.
      if (runBackHandler()) clearTimeout(focusTimer)
    },
    true,
  )
}
