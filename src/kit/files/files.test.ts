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
}

vi.mock('@capacitor/filesystem', () => {
  const key = ({ path, directory }: Place) => `file:///${directory}/${path}`
  const find = (place: Place) => {
    if (!disk.has(key(place))) throw { code: 'OS-PLUG-FILE-0008' }
    return key(place)
  }
  return {
    Directory: { Data: 'DATA', Cache: 'CACHE' },
    Filesystem: {
      getUri: async (place: Place) => ({ uri: key(place) }),
      mkdir: async () => {},
      stat: async (place: Place) => ({ type: find(place) && 'file' }),
      deleteFile: async (place: Place) => void disk.delete(find(place)),
      rename: async (o: { from: string; to: string; directory: string; toDirectory: string }) => {
        const from = find({ path: o.from, directory: o.directory })
        disk.set(key({ path: o.to, directory: o.toDirectory }), disk.get(from)!)
        disk.delete(from)
      },
    },
  }
})

vi.mock('@capacitor/file-transfer', () => ({
  FileTransfer: {
    async downloadFile({ url, path }: { url: string; path: string }) {
      const { status, text, cut } = server[url]!
      disk.set(path, text)
      if (status !== 200) throw { data: { httpStatus: status } }
      if (cut) throw { code: 'OS-PLUG-FLTR-0008' }
    },
  },
}))

beforeEach(() => {
  vi.spyOn(console, 'warn').mockReturnValue()
  vi.stubGlobal('fetch', async (url: string) => {
    const { status, text, cut } = server[url]!
    const body = new ReadableStream({
      start(stream) {
        stream.enqueue(new TextEncoder().encode(text))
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

describe.each([
  ['a browser', false],
  ['a phone', true],
])('a download in %s', (_, onPhone) => {
  it('leaves a file only when all of it arrived', async () => {
    vi.resetModules()
    vi.doMock('@capacitor/core', () => ({
      Capacitor: { isNativePlatform: () => onPhone, convertFileSrc: (uri: string) => uri },
    }))
    const { files, loadFiles } = await import('.')
    await loadFiles()
    const path = '_doc/common/click.mp3'

    expect(await files.download('/gone', path)).toEqual({ status: 404 })
    expect(await files.download('/cut', path)).toEqual({ status: 0 })
    expect(await files.exists(path)).toBe(false)
    expect(disk.size).toBe(0)

    expect(await files.download('/whole', path)).toEqual({ status: 200 })
    expect(await files.download('/cut', path)).toEqual({ status: 0 })
    expect(await files.exists(path)).toBe(true)
    await files.rename(path, '_doc/common/tap.mp3')
    expect(await files.exists(path)).toBe(false)
    await expect(files.remove(path)).rejects.toEqual({ code: 'missing' })
  })
})
