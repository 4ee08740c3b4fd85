import { Capacitor } from '@capacitor/core'
import { Directory, Filesystem, type ProgressStatus } from '@capacitor/filesystem'
import { shallowReactive } from 'vue'
import { missing, type Disk, type FileFailure, type Progress } from './disk'

/** Folder for the files. iPhones don't copy it to the player's cloud storage. */
const directory = Directory.LibraryNoCloud
/** Time without data after which a download has failed, in ms. */
const timeout = 60_000
const parent = (path: string) => path.slice(0, path.lastIndexOf('/'))

let root = ''
let downloads = 0
/** Numbers that give newly downloaded files a new address, so that pages show the new version. */
const versions = shallowReactive(new Map<string, number>())

const rethrow = (error: FileFailure) => {
  throw error.code === 'OS-PLUG-FILE-0008' ? missing : error
}

/** Returns the `file://` address by which native code in this app finds a file. */
export const fileUri = async (path: string) => (await Filesystem.getUri({ path, directory })).uri

const address = (path: string) => {
  const plain = Capacitor.convertFileSrc(root + path.split('/').map(encodeURIComponent).join('/'))
  const version = versions.get(path)
  return version ? `${plain}?${version}` : plain
}

interface Place {
  readonly path: string
  readonly directory: Directory
}

/**
 * Downloads a file. Returns the length that the server announced, or 0 if it announced none. Other
 * plugins for downloads may need access to the player's own files on older Android versions.
 */
const fetchTo = async (place: Place, url: string, onProgress?: Progress) => {
  let length = 0
  const onProgressEvent = (progress: ProgressStatus) => {
    if (progress.url !== url) return
    length = progress.contentLength
    onProgress?.(progress.bytes, length)
  }
  const listener = await Filesystem.addListener('progress', onProgressEvent)
  const timeouts = { connectTimeout: timeout, readTimeout: timeout }
  try {
    await Filesystem.downloadFile({ ...place, ...timeouts, url, progress: true })
    return length
  } finally {
    void listener.remove()
  }
}

const webPageStart = /^\s*<(!doctype )?html/i

/** Whether a download is a complete file. Android saves even redirects and login pages. */
const isCompleteFile = async (place: Place, length: number) => {
  const { size } = await Filesystem.stat(place)
  // For a compressed reply, `length` is the compressed length, so the file may be larger.
  if (size === 0 || size < length) return false
  const { data } = await Filesystem.readFile({ ...place, length: 60 })
  return !webPageStart.test(atob(data as string))
}

/** Replaces the old file with a completely downloaded one. */
const replaceFile = async ({ path: from, directory: fromDirectory }: Place, to: string) => {
  await Filesystem.mkdir({ path: parent(to), directory, recursive: true }).catch(() => {})
  await Filesystem.deleteFile({ path: to, directory }).catch(() => {})
  await Filesystem.rename({ from, to, directory: fromDirectory, toDirectory: directory })
}

/** Phones store the files in the app's private folder. */
export const phoneDisk: Disk = {
  async load() {
    const { uri } = await Filesystem.getUri({ path: '_doc', directory })
    root = uri.slice(0, uri.lastIndexOf('_doc'))
  },
  address,
  async download(url, path, onProgress) {
    const download = ++downloads
    const temporary = { path: `download-${Date.now()}-${download}`, directory: Directory.Cache }
    try {
      const length = await fetchTo(temporary, url, onProgress)
      if (!(await isCompleteFile(temporary, length))) throw missing
      await replaceFile(temporary, path)
      versions.set(path, download)
      return 200
    } catch {
      await Filesystem.deleteFile(temporary).catch(() => {})
      return 0
    }
  },
  exists: (path) =>
    Filesystem.stat({ path, directory }).then(
      () => true,
      () => false,
    ),
  async list(path) {
    const { files } = await Filesystem.readdir({ path, directory }).catch(rethrow)
    return files.map(({ name }) => name)
  },
  async remove(path) {
    const { type } = await Filesystem.stat({ path, directory }).catch(rethrow)
    if (type === 'directory') await Filesystem.rmdir({ path, directory, recursive: true })
    else await Filesystem.deleteFile({ path, directory })
  },
}
