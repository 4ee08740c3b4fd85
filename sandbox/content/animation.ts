/*
 * Describes twelve sparks and the gift as images with a `pose` for each moment `t`, and leaves the
 * encoding to `svga`.
 */
import { svga } from '../../art/svga'

const side = 750
const frames = 60
const middle = side / 2

/** Returns a gift's animation: the gift pops up in the middle while sparks fly off. */
export function animation(
  gift: Buffer,
  giftSize: number,
  spark: Buffer,
  sparkSize: number,
): Buffer {
  // Full from t = 0.125 to t = 0.8, and 0 at both ends.
  const fade = (t: number): number => Math.min(1, t * 8, (1 - t) * 5)
  const sparks = Array.from({ length: 12 }, (_, i) => ({
    image: spark,
    size: sparkSize,
    pose(t: number) {
      const angle = (i / 12) * 2 * Math.PI + t
      // The root makes sparks start fast and slow down; they reach 330 at t = 0.625, within the
      // half side of 375.
      const way = 330 * Math.min(1, 1.6 * t) ** 0.5
      return {
        x: middle + way * Math.cos(angle),
        y: middle + way * Math.sin(angle),
        scale: 0.6 + 0.4 * Math.sin(9 * t + i),
        alpha: fade(t) * (1 - 0.6 * t),
      }
    },
  }))
  const hero = {
    image: gift,
    size: giftSize,
    pose: (t: number) => ({
      x: middle,
      y: middle - 20 * Math.sin(6 * t),
      scale: 1.25 * (1 - Math.exp(-9 * t) * Math.cos(18 * t)),
      alpha: fade(t),
    }),
  }
  return svga(side, frames, [...sparks, hero])
}
