import { http } from '../http'
import { idle } from '../idle'
import { importOrReload } from '../lazy'
import type { Movie } from './movie'

/** Longest time that a file may take to come, and then to be read. ms */
const loadTimeout = 10_000

let workerPromise: Promise<Worker> | undefined

const importWorker = () => import('./worker?worker&inline')

const getWorker = () =>
  (workerPromise ??= importOrReload(importWorker).then(
    ({ default: Reader }) => new Reader(),
    (error: unknown) => {
      workerPromise = undefined
      throw error
    },
  ))

/** Starts the reader in a quiet moment, so that it doesn't hold up the first animation. */
export const prepareAnimations = async () => {
  await idle()
  await getWorker()
}

let lastId = 0

// A port for each answer would be simpler, but pictures get lost there on older iPhones.
const read = (worker: Worker, file: ArrayBuffer) =>
  new Promise<Movie>((resolve, reject) => {
    const id = ++lastId
    const timer = setTimeout(
      () => reject(new Error('The animation was not read in time')),
      loadTimeout,
    )
    const onReply = ({ data }: MessageEvent) => {
      if (data.id !== id) return
      clearTimeout(timer)
      worker.removeEventListener('message', onReply)
      if (data.movie) resolve(data.movie)
      else reject(data.error)
    }
    worker.addEventListener('message', onReply)
    worker.postMessage([id, file], [file])
  })

/** Reads an SVGA file of format 2; rejects for any other file, a missing one and a slow one. */
export const decodeMovie = async (address: string): Promise<Movie> => {
  const [{ status, body }, worker] = await Promise.all([
    http<Blob>({ url: address, asBlob: true, timeout: loadTimeout }),
    getWorker(),
  ])
  if (status !== 200) throw new Error(`status ${status}`)
  return read(worker, await body.arrayBuffer())
}

export const releaseMovie = (movie?: Movie) => movie?.images.forEach((image) => image.close())
