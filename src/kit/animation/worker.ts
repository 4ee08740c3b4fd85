import { readMovie } from './movie'

const draw = async ([name, file]: [string, Blob]) => [name, await createImageBitmap(file)] as const

/** Reads one animation file per message. The reply has the same id as the message. */
onmessage = async ({ data: [id, file] }: MessageEvent<[number, ArrayBuffer]>) => {
  try {
    const movie = readMovie(new Uint8Array(file))
    const images = new Map(await Promise.all([...movie.images].map(draw)))
    postMessage({ id, movie: { ...movie, images } }, { transfer: [...images.values()] })
  } catch (error) {
    postMessage({ id, error })
  }
}
