import { Capacitor } from '@capacitor/core'
import { browserDisk } from './browserDisk'
import { missing, type FileFailure, type Progress } from './disk'
import { phoneDisk } from './phoneDisk'
import { resolvePath } from './resolvePath'

export { resolvePath }
export type { FileFailure }

const disk = Capacitor.isNativePlatform() ? phoneDisk : browserDisk

/** A phone must wait for it before it uses anything else here; a browser needn't. */
export const loadFiles = () => disk.load()

const refused: FileFailure = { code: 'refused' }

const isDownload = (path: string | null): path is string => !!path?.startsWith('_doc')

const resolveDownload = (path: string) => {
  const resolved = resolvePath(path)
  if (!isDownload(resolved)) throw refused
  return resolved
}

/**
 * The playable or drawable address of a "_doc/" or "/static/" path, whether or not there is such a
 * file; "" for any other path.
 */
export const localPath = (path: string): string => {
  const resolved = resolvePath(path)
  return isDownload(resolved) ? disk.address(resolved) : (resolved ?? '')
}

/**
 * The files under "_doc/", which the app has downloaded. Failures reject with a `FileFailure`,
 * whose code is "missing" where there is no such file or folder.
 */
export const files = {
  /**
   * Ends with the server's status, or 0 where it is unknown. Only status 200 leaves a file, and
   * always a whole one.
   */
  async download(url: string, path: string, { onProgress }: { onProgress?: Progress } = {}) {
    try {
      return { status: await disk.download(url, resolveDownload(path), onProgress) }
    } catch {
      return { status: 0 }
    }
  },
  async exists(path: string) {
    const resolved = resolvePath(path)
    return isDownload(resolved) && disk.exists(resolved)
  },
  list: async (folder: string) => disk.list(resolveDownload(folder)),
  remove: async (path: string) => disk.remove(resolveDownload(path)),
  async readBytes(path: string) {
    if (!(await disk.exists(resolveDownload(path)))) throw missing
    const reply = await fetch(localPath(path))
    if (!reply.ok) throw missing
    return new Uint8Array(await reply.arrayBuffer())
  },
}
