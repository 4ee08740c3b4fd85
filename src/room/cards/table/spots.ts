export interface Point {
  readonly x: number
  readonly y: number
}

/** Returns the centre of `element` relative to the upper left corner of `frame`, in px. */
export const middleIn = (frame: Element, element: Element | null): Point => {
  const { left, top } = frame.getBoundingClientRect()
  const box = (element ?? frame).getBoundingClientRect()
  return { x: box.left + box.width / 2 - left, y: box.top + box.height / 2 - top }
}

/** Returns the face on a seat in the room that contains `inside`; null if there is none. */
export const seatFace = (inside: Element, seat: number) =>
  inside.closest('.card-room')?.querySelector(`[data-seat="${seat}"] .face`) ?? null
