import { frameElement } from '../frame'
import { importWithRetry } from '../lazy'
import type { StageEvents } from './stage'

export interface AnimationOptions extends StageEvents {
  /** Pixels; the whole frame when left out. */
  readonly width?: number
  readonly height?: number
  /** Where the view stands, and the picture in it. */
  readonly gravity?: 'bottom' | 'centre'
  /** Pixels from the top of the frame, in place of the place that `gravity` gives. */
  readonly marginTop?: number
  readonly loops?: number
  /** Holds the view, and says what lies over it. Without one nothing does. */
  readonly holder?: HTMLElement | null
}

export interface AnimationPlayer {
  /** Decodes the file, then plays it in place of a running one. */
  play(address: string): void
  /** Takes the view away; it cannot be used again. */
  remove(): void
}

/** A view that takes no taps. */
export const createAnimationPlayer = (options: AnimationOptions = {}): AnimationPlayer => {
  const { width, height, gravity = 'bottom', marginTop, loops = 1, holder, ...events } = options
  const canvas = document.createElement('canvas')
  const length = (pixels?: number) => (pixels === undefined ? '100%' : `${pixels}px`)
  const defaultMargin = gravity === 'centre' ? 'auto' : 'auto auto 0'
  Object.assign(canvas.style, {
    position: 'absolute',
    inset: '0',
    zIndex: 'var(--layer-top)',
    width: length(width),
    height: length(height),
    margin: marginTop === undefined ? defaultMargin : `${marginTop}px auto auto`,
    objectFit: 'contain',
    objectPosition: gravity === 'centre' ? 'center' : 'bottom',
    pointerEvents: 'none',
  })
  ;(holder ?? frameElement()).append(canvas)
  const stage = importWithRetry(() => import('./stage')).then(({ createStage }) =>
    createStage(canvas, loops, events),
  )

  return {
    play: (address) => void stage.then(({ play }) => play(address)),
    remove() {
      void stage.then(({ clear }) => clear())
      canvas.remove()
    },
  }
}
