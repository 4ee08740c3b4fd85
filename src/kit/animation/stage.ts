import type { Player } from 'svga'
import { decodeMovie, type Movie, releaseMovie } from './decode'

export interface StageEvents {
  /** All loops have played. */
  onFinished?: () => void
  /** The file is missing or broken; what played before plays on. */
  onError?: (error: unknown) => void
}

/** How much later than its length a movie may end. ms */
const patience = 10_000

const lengthOf = ({ frames, fps }: Movie) => (1000 * frames) / fps

const wipe = (canvas: HTMLCanvasElement) => {
  const context = canvas.getContext('2d')!
  context.setTransform(1, 0, 0, 1, 0, 0)
  context.clearRect(0, 0, canvas.width, canvas.height)
  return context
}

/** Gives the canvas no more pixels than its place on the screen has; returns how much it shrank. */
const fit = (canvas: HTMLCanvasElement, { width, height }: Movie['size']) => {
  const room = Math.min(canvas.clientWidth / width, canvas.clientHeight / height)
  const scale = Math.min(1, room * devicePixelRatio || 1)
  canvas.width = Math.ceil(width * scale)
  canvas.height = Math.ceil(height * scale)
  return scale
}

/**
 * The library draws each frame aside, as large as the movie, and copies it into its container,
 * which costs many times the drawing. So it gets the canvas to draw on, and a container that takes
 * no copies. Only in Firefox it can't do without the copy.
 */
const drawInPlace = (player: Player, canvas: HTMLCanvasElement, { size }: Movie) => {
  if (navigator.userAgent.includes('Firefox')) return
  const scale = fit(canvas, size)
  const nextFrame = () => {
    const context = wipe(canvas)
    context.scale(scale, scale)
    return context
  }
  const container = { width: 0, height: 0, getContext: () => ({ drawImage() {} }) }
  Object.assign(player, { ofsCanvas: { getContext: nextFrame } })
  Object.assign(player.config, { container })
}

/** Plays SVGA files on a canvas, one after another; `loops` 0 repeats for ever. */
export const createStage = (
  canvas: HTMLCanvasElement,
  loops: number,
  { onFinished, onError }: StageEvents = {},
) => {
  let player: Player | undefined
  let movie: Movie | undefined
  let latest = 0
  let overdue: ReturnType<typeof setTimeout>

  const clear = () => {
    clearTimeout(overdue)
    player?.destroy()
    player = undefined
    wipe(canvas)
    releaseMovie(movie)
    movie = undefined
  }

  return {
    async play(address: string) {
      const turn = ++latest
      try {
        const [next, { Player }] = await Promise.all([decodeMovie(address), import('svga')])
        // Taking the movie over from the worker has filled this frame.
        await new Promise(requestAnimationFrame)
        if (turn !== latest) return releaseMovie(next)
        clear()
        movie = next
        player = new Player({ container: canvas, loop: loops, isUseIntersectionObserver: !loops })
        drawInPlace(player, canvas, next)
        const end = () => {
          clear()
          onFinished?.()
        }
        player.onEnd = end
        // The library waits for ever for a broken picture.
        if (loops) overdue = setTimeout(end, loops * lengthOf(next) + patience)
        await player.mount(next)
        if (turn === latest) player?.start()
      } catch (error) {
        if (turn !== latest) return
        console.warn('An animation cannot be played:', address, error)
        onError?.(error)
      }
    },
    clear() {
      latest++
      clear()
    },
  }
}
