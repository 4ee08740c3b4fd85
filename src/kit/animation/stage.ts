import type { Player } from 'svga'
import { decodeMovie, type Movie, releaseMovie } from './decode'

export interface StageEvents {
  /** All loops have played. */
  onFinished?: () => void
  /** The file is missing or broken; what played before plays on. */
  onError?: (error: unknown) => void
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
