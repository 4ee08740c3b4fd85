import { playSound, type Sound, wakeSound } from '../sound'
import { decodeMovie, releaseMovie } from './decode'
import type { Movie, MovieSound } from './movie'
import { createPainter } from './painter'

export interface StageEvents {
  /** All loops have played. */
  onFinished?: () => void
  /** The file is missing or broken; what played before plays on. */
  onError?: (error: unknown) => void
}

/** Gives the canvas no more pixels than its place on the screen has. */
const fitCanvas = (canvas: HTMLCanvasElement, { width, height }: Movie) => {
  const room = Math.min(canvas.clientWidth / width, canvas.clientHeight / height)
  const scale = Math.min(1, room * devicePixelRatio || 1)
  canvas.width = Math.ceil(width * scale)
  canvas.height = Math.ceil(height * scale)
}

/** The movie's sounds, each from its first frame to its last. */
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

/** Longest time between two pictures of the screen. ms */
const screenFrameTime = 17

/**
 * Shows a movie until it has ended or the returned function is called. One that repeats for ever is
 * part of a page: it makes no sound, and rests while nobody sees it. It also sleeps until its next
 * picture, and those of one rate change together, so that the screen is drawn less often.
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
    // The last entry is the newest: a busy phone is told of several at once.
    if (entries.at(-1)?.isIntersecting) step()
  })
  if (loops) step()
  else visibility.observe(canvas)

  return () => {
    stop()
    visibility.disconnect()
    soundtrack?.close()
    canvas.width = 0
    // WebKit goes on showing the last picture of an empty canvas.
    canvas.style.visibility = 'hidden'
    releaseMovie(movie)
  }
}

/** Plays SVGA files on a canvas, one after another; `loops` 0 repeats for ever. */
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
        // Taking the movie over from the worker has filled this frame.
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
