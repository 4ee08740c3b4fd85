import { files, resolvePath } from '.'

type Progress = (loaded: number, total: number) => void

/**
 * Downloads that run at the same time; the others wait for one to end. A browser opens six
 * connections to a server, and what the player asks for must find one free.
 */
const maxDownloads = 4
/** A download that brings nothing for this long has failed. */
const downloadTimeout = 100_000

const running = new Map<string, Promise<boolean>>()
const waiting: ((hasSlot: boolean) => void)[] = []
let freeSlots = maxDownloads
/** When any download brought something last. epoch ms */
let lastDataAt = 0

const waitForSlot = async () => {
  if (freeSlots === 0) return new Promise<boolean>((resolve) => waiting.push(resolve))
  freeSlots -= 1
  return true
}

const releaseSlot = () => {
  const next = waiting.shift()
  if (next) next(true)
  else freeSlots += 1
}

/** Behind a dead line nobody waits for his turn: a player may be waiting for them all. */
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
  const hasSlot = await waitForSlot()
  const arrived = hasSlot && (await download(url, path, onProgress))
  if (hasSlot) releaseSlot()
  running.delete(path)
  return arrived
}

/**
 * Fetches a file into the private document folder; true when it is there, whole. The one way for
 * all downloads: who asks for a path that is being fetched joins that download.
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
