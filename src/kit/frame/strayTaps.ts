import { watch } from 'vue'
import { top } from '../stack'

/** Between two taps of a series. ms */
const maxPause = 400
/** A double tap on 返回 leaves one page; a series that goes on leaves more. ms */
const doubleTapTime = 300
/** Who taps on for so long after a tap that counted means what he sees by then. ms */
const maxSeriesTime = 1400
/** px */
const maxDistance = 30
const controls = 'a, button, [role]'
const popUps = '[role="dialog"], .van-overlay'

/** A pop-up that is fading away lets taps through already. */
const isGone = (element: Element) =>
  !element.getClientRects().length || getComputedStyle(element).pointerEvents === 'none'
const nameOf = (control: Element) => control.getAttribute('aria-label') ?? control.textContent
/** Pictures have no name, and tell nothing. */
const isSame = (control: Element, other: Element) =>
  !!nameOf(control) && nameOf(control) === nameOf(other)

/**
 * Who taps quickly in one place means what he saw there at first: the rest of his taps is neither for the
 * page or pop-up that opened meanwhile, nor for what lay below a control that has gone. Browsers count
 * them in `detail`, but each in its own way, and some not at all; 0 is a key or a screen reader.
 */
export const useStrayTapFilter = () => {
  let lastTap: MouseEvent | undefined
  /** The control for which the last tap was that counted. */
  let lastControl: Element | undefined
  let countedAt = 0
  /** The page that it was on has gone, or is covered. */
  let isOtherPage = false
  let pageChangedAt = 0
  watch(top, () => {
    pageChangedAt = performance.now()
    isOtherPage = true
  })

  const continuesSeries = ({ detail, timeStamp, clientX, clientY }: MouseEvent) =>
    !!detail &&
    !!lastTap &&
    timeStamp - lastTap.timeStamp <= maxPause &&
    timeStamp - countedAt <= maxSeriesTime &&
    Math.hypot(clientX - lastTap.clientX, clientY - lastTap.clientY) < maxDistance

  const isStray = (control: Element, { timeStamp }: MouseEvent) => {
    if (!lastControl) return false
    if (isOtherPage) {
      return timeStamp - pageChangedAt <= doubleTapTime || !isSame(control, lastControl)
    }
    const popUp = control.closest(popUps)
    return isGone(lastControl) || (!!popUp && !popUp.contains(lastControl))
  }

  // Who has written in between means his next tap.
  addEventListener('input', () => (lastTap = undefined))

  const dropStrayTap = (event: MouseEvent) => {
    const target = event.target as Element
    const control = target.closest(controls) ?? target
    const isDropped = continuesSeries(event) && isStray(control, event)
    lastTap = event
    if (!isDropped) {
      lastControl = control
      countedAt = event.timeStamp
      isOtherPage = false
      return
    }
    event.stopPropagation()
    event.preventDefault()
  }
  // Questions lie beside the pages.
  addEventListener('click', dropStrayTap, true)
}
