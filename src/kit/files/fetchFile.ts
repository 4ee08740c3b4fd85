import { files, resolvePath } from '.'

type Progress = (loaded: number, total: number) => void

/**
 * Number of downloads at the same time; others wait. Browsers open at most six connections to a
 * server, and some must stay free for the player's requests.
 */
const maxDownloads = 4
/** Time without data after which a download has failed, in ms. */
const downloadTimeout = 100_000

const running = new Map<string, Promise<boolean>>()
const waiting: ((hasSlot: boolean) => void)[] = []
let freeSlots = maxDownloads
/** Time at which any download last received data. */
let lastDataAt = 0

const takeSlot = async () => {
  if (freeSlots === 0) return new Promise<boolean>((resolve) => waiting.push(resolve))
  freeSlots -= 1
  return true
}

const releaseSlot = () => {
  const next = waiting.shift()
  if (next) next(true)
  else freeSlots += 1
}

/**
 * Lets all waiting downloads fail if no download has received data for `downloadTimeout`.
 * Otherwise, they would time out one after the other.
 */
const emptyQueueIfStuck = () => {
  if (Date.now() - lastDataAt >= downloadTimeout)
    waiting.splice(0).forEach((resolve) => resolve(false))
}

const download = (url: string, path: string, onProgress: Progress) =>
  new Promise<boolean>((resolve) => {
    const giveUp = () => {
      emptyQueueIfStuck()
      resolve(false)
    }
    let timer = setTimeout(giveUp, downloadTimeout)
    const onData: Progress = (loaded, total) => {
      lastDataAt = Date.now()
      clearTimeout(timer)
      timer = setTimeout(giveUp, downloadTimeout)
      onProgress(loaded, total)
    }
    void files.download(url, path, { onProgress: onData }).then(({ status }) => {
      if (status) lastDataAt = Date.now()
      clearTimeout(timer)
      resolve(status === 200)
    })
  })

const start = async (url: string, path: string, onProgress: Progress) => {
  const hasSlot = await takeSlot()
  const arrived = hasSlot && (await download(url, path, onProgress))
  if (hasSlot) releaseSlot()
  running.delete(path)
  return arrived
}

/**
 * Downloads a file to a path under "_doc/". Resolves with true if the complete file is there. Use
 * this for all downloads: a second call for the same path joins the first download, but its
 * `onProgress` isn't called.
 */
export const fetchFile = (
  url: string,
  path: string,
  onProgress: Progress = () => {},
): Promise<boolean> => {
  const target = resolvePath(path)
  if (!target) return Promise.resolve(false)
  const joined = running.get(target) ?? start(url, target, onProgress)
  running.set(target, joined)
  return joined
}
