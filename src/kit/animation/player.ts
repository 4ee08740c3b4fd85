import { frameElement } from '../frame'
import { importWithRetry } from '../lazy'
import type { StageEvents } from './stage'

export interface AnimationOptions extends StageEvents {
  /** Size of the canvas in pixels; by default that of `holder`. */
  readonly width?: number
  readonly height?: number
  /** Position of the canvas in `holder`, and of the animation in the canvas. */
  readonly gravity?: 'bottom' | 'centre'
  /** Distance of the canvas from the top of `holder`, in pixels, whatever `gravity` is. */
  readonly marginTop?: number
  readonly loops?: number
  /**
   * Parent of the canvas. By default the app's frame, where the canvas covers pages and pop-ups.
   */
  readonly holder?: HTMLElement | null
}

export interface AnimationPlayer {
  /** Loads the file, then plays it in place of the current animation. */
  play(address: string): void
  /** Stops the animation and removes the canvas. Create another `AnimationPlayer` to play more. */
  remove(): void
}

/** Creates a canvas for animations. Taps go through it. */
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
