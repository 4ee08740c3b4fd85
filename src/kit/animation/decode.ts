import { http } from '../http'
import { idle } from '../idle'
import { importOrReload } from '../lazy'
import type { Movie } from './movie'

/** Timeout for downloading an animation, and also for reading the file afterwards, in ms. */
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

/** Starts the worker while the browser is idle, so that the first animation needn't wait for it. */
export const prepareAnimations = async () => {
  await idle()
  await getWorker()
}

let lastId = 0

// Receive replies on the worker's own port: older iPhones lose pictures that arrive through a
// separate `MessageChannel`.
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

/** Loads an SVGA file of format 2. Rejects if it is missing, too slow or in another format. */
export const decodeMovie = async (address: string): Promise<Movie> => {
  const [{ status, body }, worker] = await Promise.all([
    http<Blob>({ url: address, asBlob: true, timeout: loadTimeout }),
    getWorker(),
  ])
  if (status !== 200) throw new Error(`status ${status}`)
  return read(worker, await body.arrayBuffer())
}

export const releaseMovie = (movie?: Movie) => movie?.images.forEach((image) => image.close())
