import { files, resolvePath } from '@/kit'

type Progress = (loaded: number, total: number) => void

/** Downloads that run at the same time; the others wait for one to end. */
const lanes = 6
/** A download that brings nothing for this long has failed. */
const patience = 100_000

const running = new Map<string, Promise<boolean>>()
const waiting: (() => void)[] = []
let free = lanes

const takeLane = async () => {
  if (free > 0) free -= 1
  else await new Promise<void>((resolve) => waiting.push(resolve))
}

const leaveLane = () => {
  const next = waiting.shift()
  if (next) next()
  else free += 1
}

const download = (url: string, path: string, onProgress: Progress) =>
  new Promise<boolean>((resolve) => {
    const giveUp = () => resolve(false)
    let silence = setTimeout(giveUp, patience)
    const heard: Progress = (loaded, total) => {
      clearTimeout(silence)
      silence = setTimeout(giveUp, patience)
      onProgress(loaded, total)
    }
    files
      .download(url, path, { onProgress: heard })
      .then(({ status }) => resolve(status === 200), giveUp)
      .finally(() => clearTimeout(silence))
  })

const start = async (url: string, path: string, onProgress: Progress) => {
  await takeLane()
  try {
    return await download(url, path, onProgress)
  } finally {
    leaveLane()
    running.delete(path)
  }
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
