import { readMovie } from './movie'

const draw = async ([name, file]: [string, Blob]) => [name, await createImageBitmap(file)] as const

/** Reads one file for each message and answers through the port that came with it. */
onmessage = async ({ data, ports: [answer] }: MessageEvent<ArrayBuffer>) => {
  try {
    const movie = readMovie(new Uint8Array(data))
    const images = new Map(await Promise.all([...movie.images].map(draw)))
    answer.postMessage({ movie: { ...movie, images } }, [...images.values()])
  } catch (error) {
    answer.postMessage({ error })
  }
}
