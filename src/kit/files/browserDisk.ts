import { createStore, delMany, entries, setMany } from 'idb-keyval'
import { shallowReactive } from 'vue'
import { missing, type Disk, type Progress } from './disk'

const blobs = shallowReactive(new Map<string, Blob>())
// Object URLs of the files. Each is created on first use: creating all of them would take longer
// than reading the files.
const addresses = new Map<Blob, string>()
const store = createStore('files', 'files')

/** Reads or changes the stored files. If that fails, new files last only until the page closes. */
const tryStorage = async (change: () => Promise<void>) => {
  try {
    await change()
  } catch (error) {
    console.warn('The stored files could not be read or changed:', error)
  }
}

const addressOf = (blob: Blob) => {
  const address = addresses.get(blob) ?? URL.createObjectURL(blob)
  addresses.set(blob, address)
  return address
}

const removeFromMemory = (path: string) => {
  const blob = blobs.get(path)!
  URL.revokeObjectURL(addresses.get(blob) ?? '')
  addresses.delete(blob)
  blobs.delete(path)
}

const filesAt = (path: string) =>
  [...blobs.keys()].filter((key) => key === path || key.startsWith(`${path}/`))

const bodyWithProgress = (response: Response, onProgress: Progress) => {
  const length = Number(response.headers.get('Content-Length'))
  let loaded = 0
  return response.body!.pipeThrough(
    new TransformStream({
      transform(chunk: Uint8Array, stream) {
        loaded += chunk.length
        onProgress(loaded, Math.max(loaded, length))
        stream.enqueue(chunk)
      },
    }),
  )
}

let loaded = Promise.resolve()

/**
 * Browsers store files in IndexedDB and show them as object URLs. Nothing has to wait for `load`:
 * addresses are reactive, so pictures appear as soon as their files are loaded.
 */
export const browserDisk: Disk = {
  load() {
    loaded = tryStorage(async () => {
      for (const [path, blob] of await entries<string, Blob>(store)) blobs.set(path, blob)
    })
    return loaded
  },
  address(path) {
    const blob = blobs.get(path)
    // With this empty address, a picture or sound fails without a request to the server.
    return blob ? addressOf(blob) : 'data:,'
  },
  async download(url, path, onProgress = () => {}) {
    const response = await fetch(url)
    if (response.status === 200) {
      const headers = { 'Content-Type': response.headers.get('Content-Type') ?? '' }
      const blob = await new Response(bodyWithProgress(response, onProgress), { headers }).blob()
      await loaded
      blobs.set(path, blob)
      await tryStorage(() => setMany([[path, blob]], store))
    }
    return response.status
  },
  async exists(path) {
    await loaded
    // Look up the exact path first, because `filesAt` is slow: the app checks many files at once.
    return blobs.has(path) || filesAt(path).length > 0
  },
  async list(folder) {
    await loaded
    const files = filesAt(folder).map((path) => path.slice(folder.length + 1))
    if (!files.length) throw missing
    return [...new Set(files.map((file) => file.split('/')[0]))]
  },
  async remove(path) {
    await loaded
    const files = filesAt(path)
    if (!files.length) throw missing
    files.forEach(removeFromMemory)
    await tryStorage(() => delMany(files, store))
  },
}
