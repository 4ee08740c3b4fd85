/*
 * Runs one download test on both kinds of storage. The replies in `server` reach the browser
 * storage through a stubbed `fetch`, and the phone storage through a fake Filesystem plugin that
 * keeps its files in `disk`. Both must end with the same files, though they report some failures
 * differently.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'

interface Place {
  path: string
  directory?: string
}

const disk = vi.hoisted(() => new Map<string, string>())
const server: Record<string, { status: number; text: string; cut?: boolean }> = {
  '/whole': { status: 200, text: 'tune' },
  '/cut': { status: 200, text: 'tu', cut: true },
  '/gone': { status: 404, text: 'not here' },
  '/login': { status: 200, text: '\n<!DOCTYPE html><title>Wi-Fi</title>' },
  '/empty': { status: 200, text: '' },
}

vi.mock('@capacitor/filesystem', () => {
  const key = ({ path, directory }: Place) => `file:///${directory}/${path}`
  const find = (place: Place) => {
    // `phoneDisk` turns this code into `missing`; other errors would pass through unchanged.
    if (!disk.has(key(place))) throw { code: 'OS-PLUG-FILE-0008' }
    return key(place)
  }
  let reportProgress: (progress: { url: string; bytes: number; contentLength: number }) => void
  return {
    Directory: { LibraryNoCloud: 'LIBRARY_NO_CLOUD', Cache: 'CACHE' },
    Filesystem: {
      addListener: async (_: string, listener: typeof reportProgress) => {
        reportProgress = listener
        return { remove: async () => {} }
      },
      // Like the plugin: returns no status, and may save an incomplete file without an error.
      async downloadFile({ url, ...place }: Place & { url: string }) {
        const { status, text, cut } = server[url]!
        // Saving before the error leaves a file behind even for a 404, so the test also covers the
        // removal of temporary files.
        disk.set(key(place), text)
        if (status >= 400) throw new Error(`Error downloading file: ${url}`)
        // For "/cut", 2 bytes arrive but 4 are announced. Only this difference tells `phoneDisk`
        // that the file is incomplete.
        reportProgress({ url, bytes: text.length, contentLength: text.length + (cut ? 2 : 0) })
      },
      readFile: async (place: Place) => ({ data: btoa(disk.get(find(place))!) }),
      getUri: async (place: Place) => ({ uri: key(place) }),
      mkdir: async () => {},
      stat: async (place: Place) => ({ type: 'file', size: disk.get(find(place))!.length }),
      deleteFile: async (place: Place) => void disk.delete(find(place)),
      rename: async (o: { from: string; to: string; directory: string; toDirectory: string }) => {
        const from = find({ path: o.from, directory: o.directory })
        disk.set(key({ path: o.to, directory: o.toDirectory }), disk.get(from)!)
        disk.delete(from)
      },
    },
  }
})

beforeEach(() => {
  vi.spyOn(console, 'warn').mockReturnValue()
  vi.stubGlobal('fetch', async (url: string) => {
    const { status, text, cut } = server[url]!
    const body = new ReadableStream({
      start(stream) {
        stream.enqueue(new TextEncoder().encode(text))
        // The error makes reading the body reject although the status is 200, so `files.download`
        // resolves with 0.
        if (cut) stream.error(new TypeError('network error'))
        else stream.close()
      },
    })
    return new Response(body, { status })
  })
})

afterEach(() => {
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
  disk.clear()
})

// The last item maps each URL that must not be saved to its expected status. "/login" and "/empty"
// are listed only for phones, because the browser storage accepts any complete reply with status
// 200.
describe.each([
  ['a browser', false, { '/gone': 404, '/cut': 0 }],
  ['a phone', true, { '/gone': 0, '/cut': 0, '/login': 0, '/empty': 0 }],
])('a download in %s', (_, onPhone, failures) => {
  it('saves a file only if it is complete', async () => {
    // The storage is chosen once, when the module is imported, so each case needs a fresh import
    // after its own mock of `isNativePlatform`.
    vi.resetModules()
    vi.doMock('@capacitor/core', () => ({
      Capacitor: { isNativePlatform: () => onPhone, convertFileSrc: (uri: string) => uri },
    }))
    const { files, loadFiles } = await import('.')
    await loadFiles()
    const path = '_doc/common/click.mp3'

    for (const [url, status] of Object.entries(failures)) {
      expect(await files.download(url, path)).toEqual({ status })
    }
    expect(await files.exists(path)).toBe(false)
    // On phones, this also shows that no temporary file is left in the cache.
    expect(disk.size).toBe(0)

    expect(await files.download('/whole', path)).toEqual({ status: 200 })
    // A failed download must leave the older file in place: it is replaced only after the new one
    // has arrived completely.
    expect(await files.download('/cut', path)).toEqual({ status: 0 })
    expect(await files.exists(path)).toBe(true)
    await files.remove(path)
    expect(await files.exists(path)).toBe(false)
    await expect(files.remove(path)).rejects.toEqual({ code: 'missing' })
  })
})
