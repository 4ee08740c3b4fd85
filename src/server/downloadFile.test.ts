/*
 * Checks how listed files get onto the phone, with the set `disk` standing for its storage: a path
 * in the set is a file that has arrived. Except for the last test, which only calls
 * `plusLocalURL`, each one stores a table with `changeRemoteAddressArray`, runs `downloadAllFiles`
 * and looks at the result, the overlay or the paths. A fresh store and an empty `disk` before each
 * test keep them independent.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { watch } from 'vue'
import { useDialogue } from '@/store'
import {
  changeRemoteAddressArray,
  downloadAllFiles,
  plusLocalURL,
  playablePath,
} from './downloadFile'

/**
 * Hoisted because `vi.mock` is moved above the imports: its factory would otherwise run before
 * this set exists.
 */
const disk = vi.hoisted(() => new Set<string>())
vi.mock('@/kit/files', async (original) => ({
  ...(await original<object>()),
  localPath: (path: string) => `file:/${path}`,
  files: {
    exists: async (path: string) => disk.has(path),
    async download(url: string, path: string) {
      // The address decides the outcome: "gone" gives a 404, "silent" never settles, and the rest
      // land on `disk`.
      if (url.includes('gone')) return { status: 404 }
      if (url.includes('silent')) return new Promise(() => {})
      disk.add(path)
      return { status: 200 }
    },
  },
}))

const addresses = (count: number, name = 'clip') =>
  Array.from({ length: count }, (_, i) => `https://content/${name}${i}.mp3`)

/** Records everything that the overlay shows, in order. */
const watchOverlay = () => {
  const dialogue = useDialogue()
  const shown: boolean[] = []
  const percents: number[] = []
  // Without `flush: 'sync'`, Vue would merge changes made in the same tick, and some steps would
  // be missing from the record.
  watch(
    () => dialogue.showFileProgress,
    (on) => shown.push(on),
    { flush: 'sync' },
  )
  watch(
    () => dialogue.updateFileCurrent,
    (percent) => percents.push(percent),
    { flush: 'sync' },
  )
  return { shown, percents }
}

beforeEach(() => {
  setActivePinia(createPinia())
  disk.clear()
})

test('an overlay is shown for ten or more missing files, and hidden even if some fail', async () => {
  changeRemoteAddressArray({ common: addresses(10), gift: addresses(3, 'gone') })
  // One of 13 files is present, so 12 are missing, enough for the overlay. The first success makes
  // 2 of 13, or 15 %, and the ninth 10 of 13, or 77 %: failures don't count as progress.
  disk.add('_doc/common/clip0.mp3')
  const { shown, percents } = watchOverlay()

  expect(await downloadAllFiles()).toEqual({
    success: false,
    newDownloadCount: 9,
    failCount: 3,
    totalFiles: 13,
  })
  expect(shown).toEqual([true, false])
  expect(percents.at(0)).toBe(15)
  expect(percents.at(-1)).toBe(77)

  // Only the three failed files are left: too few for the overlay.
  expect(await downloadAllFiles()).toMatchObject({ newDownloadCount: 0, failCount: 3 })
  expect(shown).toHaveLength(2)
})

test('pictures are downloaded before sounds', async () => {
  changeRemoteAddressArray({ common: addresses(2), gift: ['https://content/rose.png'] })
  await downloadAllFiles()
  // A set keeps its insertion order, so this is the download that finished first, although the
  // table lists the sounds first.
  expect([...disk][0]).toBe('_doc/gift/rose.png')
})

test('a sound is played from the web until it is downloaded', async () => {
  changeRemoteAddressArray({ common: ['https://content/a/bell.mp3'] })
  expect(playablePath('_doc/common/bell.mp3')).toBe('https://content/a/bell.mp3')
  expect(playablePath('_doc/common/unknown.mp3')).toBe('file:/_doc/common/unknown.mp3')
  await downloadAllFiles()
  expect(playablePath('_doc/common/bell.mp3')).toBe('file:/_doc/common/bell.mp3')
})

test('the overlay is hidden after two seconds if files do not arrive', async () => {
  vi.useFakeTimers()
  // Ten missing files are just enough for the overlay. The two silent ones keep `downloadAllFiles`
  // pending, so it must not be awaited, and only its timer at 2000 ms can hide the overlay here.
  changeRemoteAddressArray({ common: [...addresses(8), ...addresses(2, 'silent')] })
  const { shown } = watchOverlay()
  void downloadAllFiles()
  await vi.advanceTimersByTimeAsync(1900)
  expect(shown).toEqual([true])
  await vi.advanceTimersByTimeAsync(200)
  expect(shown).toEqual([true, false])
  vi.useRealTimers()
})

// `[]` needs its own check in `isFileTable`: as an object without values it would pass `every`.
test.each([null, 'no', [], { gift: 'https://a/b.png' }, { gift: [1] }])(
  'an invalid file list does not replace the last one: %j',
  async (table) => {
    changeRemoteAddressArray({ common: addresses(1) })
    changeRemoteAddressArray(table)
    expect(await downloadAllFiles()).toMatchObject({ success: true, totalFiles: 1 })
  },
)

test.each([
  ['gift', 'https://content/a/rose.png', 'file:/_doc/gift/rose.png'],
  ['avatarFrame', 'http://content/frame.svga?v=2', 'file:/_doc/goods/frame.svga?v=2'],
  ['gift', '/static/logo.png', '/static/logo.png'],
  ['gift', undefined, ''],
])('the local copy in %s of %s is %s', (category, address, local) => {
  expect(plusLocalURL(category, address)).toBe(local)
})
