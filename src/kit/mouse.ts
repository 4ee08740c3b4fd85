/** Elements that handle the mouse themselves. */
const mouseAwareElements = 'input, textarea, [data-knows-mouse]'

/** Distance from which a mouse movement counts as a drag, in px. */
const dragThreshold = 8

let simulatedTouch: { target: Element; x: number; y: number; isDragged: boolean } | undefined
let wasDragged = false

const dispatchTouch = (type: string, target: Element, { clientX, clientY }: PointerEvent) => {
  const point = { identifier: 0, target, clientX, clientY }
  const touches = /start|move/.test(type) ? [point] : []
  const event = new Event(type, { bubbles: true, cancelable: true, composed: true })
  const lists = { touches, targetTouches: touches, changedTouches: [point] }
  target.dispatchEvent(Object.assign(event, lists))
}

const onPress = (event: PointerEvent) => {
  wasDragged = false
  const target = event.target as Element
  if (event.pointerType !== 'mouse' || event.button || target.closest(mouseAwareElements)) return
  simulatedTouch = { target, x: event.clientX, y: event.clientY, isDragged: false }
  dispatchTouch('touchstart', target, event)
}

const onMove = (event: PointerEvent) => {
  if (!simulatedTouch) return
  simulatedTouch.isDragged ||=
    Math.hypot(event.clientX - simulatedTouch.x, event.clientY - simulatedTouch.y) > dragThreshold
  if (simulatedTouch.isDragged) dispatchTouch('touchmove', simulatedTouch.target, event)
}

const onRelease = (event: PointerEvent) => {
  if (!simulatedTouch) return
  const { target, isDragged } = simulatedTouch
  simulatedTouch = undefined
  wasDragged = isDragged
  dispatchTouch(event.type === 'pointerup' ? 'touchend' : 'touchcancel', target, event)
}

/** Ignores the click at the end of a drag. */
const dropClick = (event: MouseEvent) => {
  // Clicks by keyboard have `detail` 0.
  if (!wasDragged || !event.detail) return
  event.stopPropagation()
  event.preventDefault()
}

let wheelDistance = 0

/** Scrolling distance after which a picker selects the next option, in px. */
const pickerStep = 50

/** Selects the next or previous option of a picker, e.g. for a year. */
const turnPicker = (column: Element, deltaY: number) => {
  wheelDistance = wheelDistance * deltaY < 0 ? deltaY : wheelDistance + deltaY
  if (Math.abs(wheelDistance) < pickerStep) return
  const chosen = column.querySelector('.van-picker-column__item--selected')
  const next = wheelDistance > 0 ? chosen?.nextElementSibling : chosen?.previousElementSibling
  if (next instanceof HTMLElement) next.click()
  wheelDistance = 0
}

/**
 * Lets the mouse wheel select options of a picker, and scroll a row sideways if the row scrolls
 * further sideways than down.
 */
const onWheel = (event: WheelEvent) => {
  const { deltaX, deltaY } = event
  if (event.ctrlKey || Math.abs(deltaX) > Math.abs(deltaY)) return
  const target = event.target as Element
  const options = target.closest('.van-picker-column')
  if (options) return turnPicker(options, deltaY)
  for (let box: Element | null = target; box; box = box.parentElement) {
    const { overflowX, overflowY } = getComputedStyle(box)
    const scrollableWidth = /auto|scroll/.test(overflowX) ? box.scrollWidth - box.clientWidth : 0
    const scrollableHeight = /auto|scroll/.test(overflowY) ? box.scrollHeight - box.clientHeight : 0
    if (!scrollableWidth && !scrollableHeight) continue
    const before = box.scrollLeft
    if (scrollableWidth > scrollableHeight) box.scrollLeft += deltaY
    if (box.scrollLeft !== before) event.preventDefault()
    return
  }
}

/** Turns mouse presses and drags into touch events: many parts of the app react only to these. */
export const supportMouse = () => {
  addEventListener('pointerdown', onPress, true)
  addEventListener('pointermove', onMove, true)
  addEventListener('pointerup', onRelease, true)
  addEventListener('pointercancel', onRelease, true)
  addEventListener('click', dropClick, true)
  addEventListener('wheel', onWheel, { passive: false })
  // Keep the browser from dragging pictures and links out of the page.
  addEventListener('dragstart', (event) => event.preventDefault())
}
