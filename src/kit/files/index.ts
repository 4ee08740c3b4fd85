import { Capacitor } from '@capacitor/core'
import { browserDisk } from './browserDisk'
import { missing, type FileFailure, type Progress } from './disk'
import { phoneDisk } from './phoneDisk'
import { resolvePath } from './resolvePath'

export { resolvePath }
export type { FileFailure }

const disk = Capacitor.isNativePlatform() ? phoneDisk : browserDisk

/** On phones, await this before using other functions of this file. Browsers needn't wait. */
export const loadFiles = () => disk.load()

const refused: FileFailure = { code: 'refused' }

const isDownload = (path: string | null): path is string => !!path?.startsWith('_doc')

const resolveDownload = (path: string) => {
  const resolved = resolvePath(path)
  if (!isDownload(resolved)) throw refused
  return resolved
}

/**
 * Returns the address by which a page can show or play a "_doc/" or "/static/" file, even if the
 * file doesn't exist; "" for other paths.
 */
export const localPath = (path: string): string => {
  const resolved = resolvePath(path)
  return isDownload(resolved) ? disk.address(resolved) : (resolved ?? '')
}

/**
 * Downloaded files, with paths under "_doc/". `list`, `remove` and `readBytes` reject with a
 * `FileFailure` whose code is "missing" if there is no such file or folder.
 */
export const files = {
  /**
   * Resolves with the reply's HTTP status, or 0 if there is no complete reply; on phones, with 0
   * after any failure. The file is saved only if the status is 200 and the download is complete.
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
