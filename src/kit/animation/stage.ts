import { playSound, type Sound, wakeSound } from '../sound'
import { decodeMovie, releaseMovie } from './decode'
import type { Movie, MovieSound } from './movie'
import { createPainter } from './painter'

export interface StageEvents {
  /** Called when all loops have been played. */
  onFinished?: () => void
  /** Called when the file can't be loaded or played. The previous animation continues. */
  onError?: (error: unknown) => void
}

/** Gives the canvas as many pixels as the animation has, but no more than the screen can show. */
const fitCanvas = (canvas: HTMLCanvasElement, { width, height }: Movie) => {
  const fitScale = Math.min(canvas.clientWidth / width, canvas.clientHeight / height)
  const scale = Math.min(1, fitScale * devicePixelRatio || 1)
  canvas.width = Math.ceil(width * scale)
  canvas.height = Math.ceil(height * scale)
}

/** Plays each sound of the animation from its `startFrame` to its `endFrame`. */
const createSoundtrack = ({ sounds }: Movie) => {
  const playing = new Map<MovieSound, Sound>()
  return {
    update(frame: number) {
      for (const sound of sounds) {
        const isDue = frame >= sound.startFrame && frame < sound.endFrame
        if (isDue === playing.has(sound)) continue
        playing.get(sound)?.stop()
        playing.delete(sound)
        if (isDue) playing.set(sound, playSound(sound.file, { from: sound.from }))
      }
    },
    close() {
      playing.forEach((sound) => sound.stop())
    },
  }
}

/** Time between two frames of a screen with 60 Hz, in ms, rounded up. */
const screenFrameTime = 17

/**
 * Plays an animation until it has ended or the returned function is called. `loops` 0 = for ever,
 * as a part of the page: without sound, and paused while out of view. To save power, endless
 * animations use a timer between frames, and those with the same frame rate draw at the same time.
 */
const show = (canvas: HTMLCanvasElement, movie: Movie, loops: number, onEnd: () => void) => {
  canvas.style.visibility = ''
  fitCanvas(canvas, movie)
  const draw = createPainter(canvas, movie)
  const soundtrack = loops ? createSoundtrack(movie) : undefined
  const frameTime = 1000 / movie.fps
  const now = performance.now()
  const start = loops ? now : now - (now % frameTime)
  let timer: ReturnType<typeof setTimeout> | undefined
  let request = 0
  let shownFrame = -1

  const stop = () => {
    clearTimeout(timer)
    cancelAnimationFrame(request)
  }
  const step = () => {
    const played = (performance.now() - start) / frameTime
    if (loops && played >= loops * movie.frames) return onEnd()
    const next = () => (request = requestAnimationFrame(step))
    const wait = (1 - (played % 1)) * frameTime
    if (loops || wait < screenFrameTime) next()
    else timer = setTimeout(next, wait)
    const frame = Math.floor(played) % movie.frames
    if (frame === shownFrame) return
    shownFrame = frame
    draw(frame)
    soundtrack?.update(frame)
  }
  const visibility = new IntersectionObserver((entries) => {
    stop()
    // A slow device reports several changes at once, the newest last.
    if (entries.at(-1)?.isIntersecting) step()
  })
  if (loops) step()
  else visibility.observe(canvas)

  return () => {
    stop()
    visibility.disconnect()
    soundtrack?.close()
    canvas.width = 0
    // Hide the canvas: WebKit still shows the last frame after the canvas was emptied.
    canvas.style.visibility = 'hidden'
    releaseMovie(movie)
  }
}

/** Plays SVGA files on a canvas. A new file replaces the current one. `loops` 0 = for ever. */
export const createStage = (
  canvas: HTMLCanvasElement,
  loops: number,
  { onFinished, onError }: StageEvents = {},
) => {
  let latest = 0
  let end: (() => void) | undefined

  const clear = () => {
    end?.()
    end = undefined
  }

  return {
    async play(address: string) {
      const attempt = ++latest
      try {
        const movie = await decodeMovie(address)
        if (loops && movie.sounds.length) await wakeSound()
        // Wait for the next frame: receiving the animation has used up most of the current one.
        await new Promise(requestAnimationFrame)
        if (attempt !== latest) return releaseMovie(movie)
        clear()
        end = show(canvas, movie, loops, () => {
          clear()
          onFinished?.()
        })
      } catch (error) {
        if (attempt !== latest) return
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
