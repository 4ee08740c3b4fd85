import type { Player } from 'svga'
import { decodeMovie, type Movie, releaseMovie } from './decode'

export interface StageEvents {
  /** All loops have played. */
  onFinished?: () => void
  /** The file is missing or broken; what played before plays on. */
  onError?: (error: unknown) => void
}

/**
 * The library draws each frame aside and copies it into its container, which costs many times the
 * drawing. So it gets the canvas to draw on, and a container that takes no copies. Only in Firefox
 * it can't do without the copy.
 */
const drawInPlace = (player: Player, canvas: HTMLCanvasElement) => {
  if (navigator.userAgent.includes('Firefox')) return
  const container = { width: 0, height: 0, getContext: () => ({ drawImage() {} }) }
  Object.assign(player, { ofsCanvas: canvas })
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

  const clear = () => {
    player?.destroy()
    player = undefined
    canvas.getContext('2d')?.clearRect(0, 0, canvas.width, canvas.height)
    releaseMovie(movie)
    movie = undefined
  }

  return {
    async play(address: string) {
      const turn = ++latest
      try {
        const [next, { Player }] = await Promise.all([decodeMovie(address), import('svga')])
        if (turn !== latest) return releaseMovie(next)
        clear()
        movie = next
        player = new Player({ container: canvas, loop: loops, isUseIntersectionObserver: !loops })
        drawInPlace(player, canvas)
        player.onEnd = () => {
          clear()
          onFinished?.()
        }
        await player.mount(next)
        if (turn === latest) player.start()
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
