import { watch } from 'vue'
import { top } from '../stack'

/** Longest time between two taps of a series (quick taps in one place), in ms. */
const maxTapInterval = 400
/**
 * Time after a page change in which all taps of a series are ignored, in ms. Later taps of the
 * series count if they hit a button with the same name as before, so that quick taps on 返回 can
 * leave several pages.
 */
const pageChangeTapLock = 300
/**
 * Time after the last accepted tap in which further taps of the series can be ignored, in ms.
 * Later, the player has seen the page or pop-up that has opened.
 */
const maxSeriesTime = 1400
/** Longest distance between two taps of a series, in px. */
const maxTapDistance = 30
const controls = 'a, button, [role]'
const popUps = '[role="dialog"], .van-overlay'

/** Whether the element has disappeared, or is fading out and lets taps through. */
const isGone = (element: Element) =>
  !element.getClientRects().length || getComputedStyle(element).pointerEvents === 'none'
const nameOf = (control: Element) => control.getAttribute('aria-label') ?? control.textContent
/** Whether two controls have the same name. False if they have no name, e.g. for pictures. */
const haveSameName = (control: Element, other: Element) =>
  !!nameOf(control) && nameOf(control) === nameOf(other)

/**
 * Ignores taps that were meant for something else. If the player taps quickly in one place, the
 * rest of the taps must not hit a page or pop-up that has just opened, or what was below a control
 * that has disappeared. Compares the times and places of taps, because browsers don't count quick
 * taps reliably in `detail`. If `detail` is 0, the click is from a keyboard or a screen reader.
 */
export const useStrayTapFilter = () => {
  let lastTap: MouseEvent | undefined
  /** Control that was hit by the last tap that counted. */
  let lastControl: Element | undefined
  let countedAt = 0
  /** Whether the top page has changed since the last tap that counted. */
  let hasPageChanged = false
  let pageChangedAt = 0
  watch(top, () => {
    pageChangedAt = performance.now()
    hasPageChanged = true
  })

  const continuesSeries = ({ detail, timeStamp, clientX, clientY }: MouseEvent) =>
    !!detail &&
    !!lastTap &&
    timeStamp - lastTap.timeStamp <= maxTapInterval &&
    timeStamp - countedAt <= maxSeriesTime &&
    Math.hypot(clientX - lastTap.clientX, clientY - lastTap.clientY) < maxTapDistance

  const isStray = (control: Element, { timeStamp }: MouseEvent) => {
    if (!lastControl) return false
    if (hasPageChanged) {
      return timeStamp - pageChangedAt <= pageChangeTapLock || !haveSameName(control, lastControl)
    }
    const popUp = control.closest(popUps)
    return isGone(lastControl) || (!!popUp && !popUp.contains(lastControl))
  }

  // Writing ends a series of taps: the player has looked at the page in the meantime.
  addEventListener('input', () => (lastTap = undefined))

  const dropStrayTap = (event: MouseEvent) => {
    const target = event.target as Element
    const control = target.closest(controls) ?? target
    const isDropped = continuesSeries(event) && isStray(control, event)
    lastTap = event
    if (!isDropped) {
      lastControl = control
      countedAt = event.timeStamp
      hasPageChanged = false
      return
    }
    event.stopPropagation()
    event.preventDefault()
  }
  // Listen on the window, because dialogs are outside of the pages.
  addEventListener('click', dropStrayTap, true)
}
