/** These know the mouse themselves. */
const atHome = 'input, textarea, [data-knows-mouse]'

/** How far a hand moves while it only presses. px */
const slack = 8

let finger: { target: Element; x: number; y: number; isDragged: boolean } | undefined
let wasDragged = false

const touch = (type: string, target: Element, { clientX, clientY }: PointerEvent) => {
  const point = { identifier: 0, target, clientX, clientY }
  const touches = /start|move/.test(type) ? [point] : []
  const event = new Event(type, { bubbles: true, cancelable: true, composed: true })
  const lists = { touches, targetTouches: touches, changedTouches: [point] }
  target.dispatchEvent(Object.assign(event, lists))
}

const press = (event: PointerEvent) => {
  wasDragged = false
  const target = event.target as Element
  if (event.pointerType !== 'mouse' || event.button || target.closest(atHome)) return
  finger = { target, x: event.clientX, y: event.clientY, isDragged: false }
  touch('touchstart', target, event)
}

const move = (event: PointerEvent) => {
  if (!finger) return
  finger.isDragged ||= Math.hypot(event.clientX - finger.x, event.clientY - finger.y) > slack
  if (finger.isDragged) touch('touchmove', finger.target, event)
}

const release = (event: PointerEvent) => {
  if (!finger) return
  const { target, isDragged } = finger
  finger = undefined
  wasDragged = isDragged
  touch(event.type === 'pointerup' ? 'touchend' : 'touchcancel', target, event)
}

/** The end of a drag is no tap. */
const dropClick = (event: MouseEvent) => {
  // A key's click has no place in a row of clicks.
  if (!wasDragged || !event.detail) return
  event.stopPropagation()
  event.preventDefault()
}

let turned = 0

/** A notch of the wheel, or as much on a touchpad, is one option. px */
const notch = 50

/** A wheel of options, such as years, goes on by one. */
const turnOptions = (column: Element, deltaY: number) => {
  turned = turned * deltaY < 0 ? deltaY : turned + deltaY
  if (Math.abs(turned) < notch) return
  const chosen = column.querySelector('.van-picker-column__item--selected')
  const next = turned > 0 ? chosen?.nextElementSibling : chosen?.previousElementSibling
  if (next instanceof HTMLElement) next.click()
  turned = 0
}

/** The wheel moves a row, which has more beside it than below, until its end. */
const turn = (event: WheelEvent) => {
  const { deltaX, deltaY } = event
  if (event.ctrlKey || Math.abs(deltaX) > Math.abs(deltaY)) return
  const target = event.target as Element
  const options = target.closest('.van-picker-column')
  if (options) return turnOptions(options, deltaY)
  for (let box: Element | null = target; box; box = box.parentElement) {
    const { overflowX, overflowY } = getComputedStyle(box)
    const beside = /auto|scroll/.test(overflowX) ? box.scrollWidth - box.clientWidth : 0
    const below = /auto|scroll/.test(overflowY) ? box.scrollHeight - box.clientHeight : 0
    if (!beside && !below) continue
    const before = box.scrollLeft
    if (beside > below) box.scrollLeft += deltaY
    if (box.scrollLeft !== before) event.preventDefault()
    return
  }
}

/** Much of the app is moved by a finger: a mouse plays one. */
export const followMouse = () => {
  addEventListener('pointerdown', press, true)
  addEventListener('pointermove', move, true)
  addEventListener('pointerup', release, true)
  addEventListener('pointercancel', release, true)
  addEventListener('click', dropClick, true)
  addEventListener('wheel', turn, { passive: false })
  // A picture or a link would be dragged out of the page.
  addEventListener('dragstart', (event) => event.preventDefault())
}
