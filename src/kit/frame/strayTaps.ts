import { watch } from 'vue'
import { top } from '../stack'

/** Between two taps of a series. ms */
const longestPause = 400
/** A double tap on 返回 leaves one page; a series that goes on leaves more. ms */
const doubleTapTime = 300
/** Who taps on for so long after a tap that counted means what he sees by then. ms */
const longestSeries = 1400
/** px */
const fingertip = 30
const controls = 'a, button, [role]'
const popUps = '[role="dialog"], .van-overlay'

/** A pop-up that is fading away lets taps through already. */
const hasGone = (element: Element) =>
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
export const useStrayTaps = () => {
  let last: MouseEvent | undefined
  /** The control for which the last tap was that counted. */
  let tapped: Element | undefined
  let countedAt = 0
  /** The page that it was on has gone, or is covered. */
  let isElsewhere = false
  let openedAt = 0
  watch(top, () => {
    openedAt = performance.now()
    isElsewhere = true
  })

  const goesOn = ({ detail, timeStamp, clientX, clientY }: MouseEvent) =>
    !!detail &&
    !!last &&
    timeStamp - last.timeStamp <= longestPause &&
    timeStamp - countedAt <= longestSeries &&
    Math.hypot(clientX - last.clientX, clientY - last.clientY) < fingertip

  const isStray = (control: Element, { timeStamp }: MouseEvent) => {
    if (!tapped) return false
    if (isElsewhere) {
      return timeStamp - openedAt <= doubleTapTime || !isSame(control, tapped)
    }
    const popUp = control.closest(popUps)
    return hasGone(tapped) || (!!popUp && !popUp.contains(tapped))
  }

  // Who has written in between means his next tap.
  addEventListener('input', () => (last = undefined))

  const dropStrayTap = (event: MouseEvent) => {
    const target = event.target as Element
    const control = target.closest(controls) ?? target
    const isDropped = goesOn(event) && isStray(control, event)
    last = event
    if (!isDropped) {
      tapped = control
      countedAt = event.timeStamp
      isElsewhere = false
      return
    }
    event.stopPropagation()
    event.preventDefault()
  }
  // Questions lie beside the pages.
  addEventListener('click', dropStrayTap, true)
}
