import { watch } from 'vue'
import { top } from '../stack'

/** Between two taps of a series. ms */
const longestPause = 400
/** Who goes back page after page may tap a little faster. ms */
const backTime = 300
/** px */
const fingertip = 30
const controls = 'a, button, [role]'
const popUps = '[role="dialog"], .van-overlay'

const hasGone = (element: Element) => !element.getClientRects().length

/**
 * Who taps quickly in one place means what he saw there at first: the rest of his taps is neither for the
 * page or pop-up that opened meanwhile, nor for what lay below a control that has gone. Browsers count
 * them in `detail`, but each in its own way, and some not at all; 0 is a key or a screen reader.
 */
export const useStrayTaps = () => {
  let last: MouseEvent | undefined
  /** The control that took the last tap; a new page has none until a tap is meant for it. */
  let tapped: Element | undefined
  let openedAt = 0
  let isNew = false
  watch(top, (page, old) => {
    openedAt = performance.now()
    isNew = (page?.id ?? 0) > (old?.id ?? 0)
    tapped = undefined
  })

  const goesOn = ({ detail, timeStamp, clientX, clientY }: MouseEvent) =>
    !!detail &&
    !!last &&
    timeStamp - last.timeStamp <= longestPause &&
    Math.hypot(clientX - last.clientX, clientY - last.clientY) < fingertip

  const isStray = (target: Element, { timeStamp }: MouseEvent) => {
    if (!tapped) return isNew || timeStamp - openedAt <= backTime
    const popUp = target.closest(popUps)
    return hasGone(tapped) || (!!popUp && !popUp.contains(tapped))
  }

  return (event: MouseEvent) => {
    const target = event.target as Element
    const isDropped = goesOn(event) && isStray(target, event)
    last = event
    if (!isDropped) {
      tapped = target.closest(controls) ?? target
      return
    }
    event.stopPropagation()
    event.preventDefault()
  }
}
