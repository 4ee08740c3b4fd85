export interface Point {
  readonly x: number
  readonly y: number
}

/** Middle of an element, seen from the upper left corner of another one. px */
export const middleIn = (frame: Element, element: Element | null): Point => {
  const { left, top } = frame.getBoundingClientRect()
  const box = (element ?? frame).getBoundingClientRect()
  return { x: box.left + box.width / 2 - left, y: box.top + box.height / 2 - top }
}

/** The face on a seat of the same room. */
export const seatFace = (inside: Element, seat: number) =>
  inside.closest('.card-room')?.querySelector(`[data-seat="${seat}"] .face`) ?? null
