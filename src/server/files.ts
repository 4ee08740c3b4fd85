import { files, resolvePath } from '@/kit'

type Progress = (loaded: number, total: number) => void

/**
 * Downloads that run at the same time; the others wait for one to end. A browser opens six
 * connections to a server, and what the player asks for must find one free.
 */
const lanes = 4
/** A download that brings nothing for this long has failed. */
const downloadTimeout = 100_000

const running = new Map<string, Promise<boolean>>()
const waiting: ((hasLane: boolean) => void)[] = []
let free = lanes
/** When any download brought something last. epoch ms */
let heardAt = 0

const takeLane = async () => {
  if (free === 0) return new Promise<boolean>((resolve) => waiting.push(resolve))
  free -= 1
  return true
}

const leaveLane = () => {
  const next = waiting.shift()
  if (next) next(true)
  else free += 1
}

/** Behind a dead line nobody waits for his turn: a player may be waiting for them all. */
const leaveDeadLine = () => {
  if (Date.now() - heardAt >= downloadTimeout) waiting.splice(0).forEach((leave) => leave(false))
}

const download = (url: string, path: string, onProgress: Progress) =>
  new Promise<boolean>((resolve) => {
    const giveUp = () => {
      leaveDeadLine()
      resolve(false)
    }
    let silence = setTimeout(giveUp, downloadTimeout)
    const heard: Progress = (loaded, total) => {
      heardAt = Date.now()
      clearTimeout(silence)
      silence = setTimeout(giveUp, downloadTimeout)
      onProgress(loaded, total)
    }
    void files.download(url, path, { onProgress: heard }).then(({ status }) => {
      if (status) heardAt = Date.now()
      clearTimeout(silence)
      resolve(status === 200)
    })
  })

const start = async (url: string, path: string, onProgress: Progress) => {
  const hasLane = await takeLane()
  const arrived = hasLane && (await download(url, path, onProgress))
  if (hasLane) leaveLane()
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
