/*
 * Checks which listed files the download store requests, and when it asks the server for the list
 * again. The folders, the downloads and the server's reply are mocked; the store's own logic runs
 * for real.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { $API } from '@/api'
import { useDownload } from './download'

const download = vi.hoisted(() => vi.fn())
/**
 * An array is the content of a readable folder, a string the error code that `list` throws.
 * Folders not named here throw 'missing'.
 */
const folders: Record<string, string[] | string> = vi.hoisted(() => ({
  '_doc/gift': ['rose.svga'],
  '_doc/medal': 'denied',
}))
vi.mock('@/kit/files', async (original) => ({
  ...(await original<object>()),
  files: {
    download,
    async list(folder: string) {
      const names = folders[folder] ?? 'missing'
      if (typeof names === 'string') throw { code: names }
      return names
    },
  },
}))

const entry = (resources_index: string) => ({
  resources_addr: `https://content${resources_index}`,
  resources_index,
})
const lists = (...indexes: string[]) =>
  vi.spyOn($API.game, 'getDownloadData').mockResolvedValue({
    error: { errno: 200, errmsg: '', usermsg: '' },
    staticVersion: '7',
    resourcesList: indexes.map(entry),
  })

beforeEach(() => {
  vi.restoreAllMocks()
  localStorage.clear()
  setActivePinia(createPinia())
  download.mockReset().mockImplementation(async (url: string) => ({
    status: url.includes('gone') ? 404 : 200,
  }))
})

test('the store downloads each missing file of the list once', async () => {
  // Only two files are needed: the rose is present, the medal folder can't be read, and 'odd' has
  // no folder.
  const asked = lists('/gift/rose.svga', '/gift/gone.svga', '/medal/a.png', '/new/b.png', 'odd')
  const store = useDownload()

  const needed = await store.getNeedDownFileArr()
  expect(needed.map((file) => file.fileName)).toEqual(['gone.svga', 'b.png'])
  await store.downFiles(needed)
  // After the first pass each file counts as failed or present, so this pass requests nothing.
  await store.downFiles(needed)
  expect(download.mock.calls.map(([, path]) => path)).toEqual([
    '_doc/gift/gone.svga',
    '_doc/new/b.png',
  ])

  // The list and its version are still in the store, so they are reused.
  await store.getNeedDownFileArr()
  expect(asked).toHaveBeenCalledOnce()
})

test('the store requests the list of files again after an empty one', async () => {
  const asked = lists()
  const store = useDownload()
  // The empty reply must clear this version.
  store.setStaticVersion('7')
  expect(await store.getNeedDownFileArr()).toEqual([])
  expect(store.staticVersion).toBe('')
  await store.getNeedDownFileArr()
  expect(asked).toHaveBeenCalledTimes(2)
})
