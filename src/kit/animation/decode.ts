import type { Parser } from 'svga'
import { idle } from '../idle'

export type Movie = Awaited<ReturnType<Parser['load']>>

const patience = 10_000

let parser: Parser | undefined
let work: Promise<unknown> = Promise.resolve()

/** Loads the decoder in quiet moments, so that it doesn't hold up the first animation. */
export const prepareAnimations = async () => {
  await idle()
  const { Parser } = await import('svga')
  await idle()
  parser ??= new Parser()
}

/** The parser's worker answers one file at a time. */
const parse = async (address: string) => {
  const { Parser } = await import('svga')
  const worker = (parser ??= new Parser())
  let late: ReturnType<typeof setTimeout>
  const tooLate = new Promise<never>((_, reject) => {
    late = setTimeout(() => {
      worker.destroy()
      parser = undefined
      reject(new Error('The animation could not be decoded in time'))
    }, patience)
  })
  return Promise.race([worker.load(address), tooLate]).finally(() => clearTimeout(late))
}

/** A movie that lacks any of this breaks in the middle of drawing and would never end. */
const playable = ({ size, fps, frames, sprites }: Movie) =>
  size.width > 0 &&
  size.height > 0 &&
  fps > 0 &&
  frames > 0 &&
  sprites.every((sprite) => sprite.frames.length >= frames)

/** Reads an SVGA file of format 2; rejects for any other file, a missing one and a slow one. */
export const decodeMovie = async (address: string): Promise<Movie> => {
  const reply = await fetch(address, { signal: AbortSignal.timeout(patience) })
  if (!reply.ok) throw new Error(`status ${reply.status}`)
  const file = URL.createObjectURL(await reply.blob())
  const movie = work.then(() => parse(file))
  work = movie.catch(() => {})
  try {
    if (playable(await movie)) return await movie
    releaseMovie(await movie)
    throw new Error('The animation is incomplete')
  } finally {
    URL.revokeObjectURL(file)
  }
}

export const releaseMovie = (movie?: Movie) => {
  for (const image of Object.values(movie?.images ?? {})) {
    if (image instanceof ImageBitmap) image.close()
  }
}
