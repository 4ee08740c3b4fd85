import { Capacitor } from '@capacitor/core'
import { FileTransfer, type FileTransferError } from '@capacitor/file-transfer'
import { Directory, Filesystem } from '@capacitor/filesystem'
import { shallowReactive } from 'vue'
import { missing, type Disk, type FileFailure, type Progress } from './disk'

const directory = Directory.Data
const parent = (path: string) => path.slice(0, path.lastIndexOf('/'))

let root = ''
let downloads = 0
/** Files that this run downloaded, each with a number that tells its address from the old one's. */
const arrivals = shallowReactive(new Map<string, number>())

const failure = (error: FileFailure) => {
  throw error.code === 'OS-PLUG-FILE-0008' ? missing : error
}

/** The address by which other apps and native code find a file. */
export const fileUri = async (path: string) => (await Filesystem.getUri({ path, directory })).uri

const address = (path: string) => {
  const plain = Capacitor.convertFileSrc(root + path.split('/').map(encodeURIComponent).join('/'))
  const arrival = arrivals.get(path)
  return arrival ? `${plain}?${arrival}` : plain
}

const listen = (url: string, onProgress: Progress) =>
  FileTransfer.addListener('progress', (progress) => {
    if (progress.url === url) onProgress(progress.bytes, progress.contentLength)
  })

const rename = async (from: string, to: string, fromDirectory = directory) => {
  await Filesystem.mkdir({ path: parent(to), directory, recursive: true }).catch(() => {})
  await Filesystem.deleteFile({ path: to, directory }).catch(() => {})
  await Filesystem.rename({ from, to, directory: fromDirectory, toDirectory: directory })
}

/** Phones keep the files in the app's private data folder. */
export const phoneDisk: Disk = {
  async load() {
    const { uri } = await Filesystem.getUri({ path: '_doc', directory })
    root = uri.slice(0, uri.lastIndexOf('_doc'))
  },
  address,
  async download(url, path, onProgress) {
    const download = ++downloads
    const part = `download-${Date.now()}-${download}`
    const { uri } = await Filesystem.getUri({ path: part, directory: Directory.Cache })
    const progress = onProgress && (await listen(url, onProgress))
    try {
      await FileTransfer.downloadFile({ url, path: uri, progress: !!onProgress })
      await rename(part, path, Directory.Cache)
      arrivals.set(path, download)
      return 200
    } catch (error) {
      await Filesystem.deleteFile({ path: part, directory: Directory.Cache }).catch(() => {})
      return (error as { data?: FileTransferError }).data?.httpStatus ?? 0
    } finally {
      void progress?.remove()
    }
  },
  exists: (path) =>
    Filesystem.stat({ path, directory }).then(
      () => true,
      () => false,
    ),
  async list(path) {
    const { files } = await Filesystem.readdir({ path, directory }).catch(failure)
    return files.map(({ name }) => name)
  },
  async remove(path) {
    const { type } = await Filesystem.stat({ path, directory }).catch(failure)
    if (type === 'directory') await Filesystem.rmdir({ path, directory, recursive: true })
    else await Filesystem.deleteFile({ path, directory })
  },
  rename: (from, to) => rename(from, to).catch(failure),
}
