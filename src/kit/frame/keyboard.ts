import { runBackHandler } from '../backHandlers'
import { followCaret } from './caret'
import { followComposing } from './composing'

const controls = 'a[href], button:enabled, input:enabled, textarea:enabled, [tabindex="0"]'

/** Elements that act as buttons. Browsers let the keyboard press only real buttons and links. */
const customControls = '[role][tabindex="0"]:not(button, [role="dialog"])'

/** Overlay behind a pop-up. It can have the focus, but can't be used with the keyboard. */
const overlay = '.van-overlay'

/** Returns what a mouse would click in the middle of the element; null outside of the window. */
const elementAtCentre = (element: Element) => {
  const { x, y, width, height } = element.getBoundingClientRect()
  return document.elementFromPoint(x + width / 2, y + height / 2)
}

/** Whether the element can't be pressed: covered, out of view, an overlay, or taps are blocked. */
const isCovered = (element: Element) => {
  if (element.matches(overlay)) return true
  const pressed = elementAtCentre(element)
  return !pressed?.closest('#frame') || !(element.contains(pressed) || pressed.contains(element))
}

/** Moves the focus from a covered element to the next one that isn't covered. */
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

/**
 * Undoes scrolling in boxes with `overflow: hidden`: the player can't scroll them, but browsers do,
 * to show a focused element. Resets the boxes that contain `from`, but not `next`.
 */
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
 * Moves the focus to an element that has just opened, unless the player is writing or the element
 * is covered. The returned function normally moves the focus back, but does nothing if the player
 * has focused something outside of the element.
 */
export const lendFocus = (opened: HTMLElement) => {
  const before = focused()
  // An element that is out of view doesn't count as covered: on a slow device, it may be about to
  // slide in.
  const isBelow = !!elementAtCentre(opened) && isCovered(opened)
  if (before?.matches(textFields) || isBelow) return () => {}
  // A player who was quick with Tab may have moved the focus into the element already.
  const isInside = !!before && opened.contains(before)
  const wasFocusVisible = before?.matches(':focus-visible')
  if (!isInside) opened.focus({ preventScroll: true })
  return () => {
    const now = focused()
    if (now && !opened.contains(now)) return
    now?.blur()
    // Don't move the focus back if the player was writing in `opened` and `before` had no focus
    // ring: browsers would now show a ring around `before`.
    if (!isInside && (wasFocusVisible || (now && !now.matches(textFields))))
      before?.focus({ preventScroll: true })
  }
}

/** Shows the whole element. Browsers scroll only until a part of the focused element is visible. */
const scrollIntoFullView = (element: Element) =>
  element.scrollIntoView({ block: 'nearest', inline: 'nearest' })

let tabKeyTimer: ReturnType<typeof setTimeout>

const onTabKey = ({ shiftKey }: KeyboardEvent) => {
  // If no element has the focus, or if the focused one is covered, Tab starts at the open dialog.
  // Shift+Tab doesn't.
  const start = focused()
  const isLost = !start || isCovered(start)
  if (isLost && !shiftKey) topDialog()?.focus({ preventScroll: true })
  clearTimeout(tabKeyTimer)
  // Wait until the browser has moved the focus.
  tabKeyTimer = setTimeout(() => {
    const element = focused()
    if (!element) return
    scrollIntoFullView(element)
    if (isCovered(element)) focusNextUncovered(element, shiftKey)
  })
}

/**
 * Lets Enter and the space bar press the focused element, but only once while the key is held down.
 * If the element is covered, moves the focus to the next one instead.
 */
const pressFocused = (event: KeyboardEvent) => {
  const element = focused()
  if (!element || element.matches(textFields)) return
  clearTimeout(tabKeyTimer)
  scrollIntoFullView(element)
  const isBelow = isCovered(element)
  const isCustom = element.matches(customControls)
  if (!isBelow && !isCustom && !event.repeat) return
  event.preventDefault()
  event.stopPropagation()
  if (isBelow) focusNextUncovered(element)
  else if (!event.repeat) element.click()
}

/** Lets players use the app by keyboard. Escape closes panels, as going back does, but no pages. */
export const supportKeyboard = () => {
  followComposing()
  followCaret()
  addEventListener('focusout', ({ target, relatedTarget }) => {
    // Ignore switching to another window: the element stays active, and must stay in view.
    if (target !== document.activeElement) resetHiddenScroll(target as Element, relatedTarget)
  })
  const afterClick = () => {
    const pressed = focused()
    // Leave a text field in place: the phone has scrolled it above the on-screen keyboard.
    if (!pressed?.matches(textFields)) resetHiddenScroll(pressed)
  }
  addEventListener('click', afterClick, true)
  addEventListener(
    'keydown',
    (event) => {
      // Ignore keys that belong to an input method, e.g. Enter to choose a word. In Safari,
      // `isComposing` is already false for such a key: only key code 229 identifies it.
      if (event.isComposing || event.keyCode === 229) return
      if (event.key === 'Tab') onTabKey(event)
      if (event.key === 'Enter' || event.key === ' ') pressFocused(event)
      if (event.key !== 'Escape') return
      event.stopPropagation()
      // Cancel the pending check of `onTabKey`. The closing panel still covers the element that
      // gets the focus back, so the check would move the focus to another element.
      if (runBackHandler()) clearTimeout(tabKeyTimer)
    },
    true,
  )
}
