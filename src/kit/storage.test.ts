/*
 * Checks that stored values survive a restart in a browser and on a phone, and that reads are
 * reactive. A Map takes the place of the phone's `Preferences`, and `start` imports the module
 * again, which loses what it held in memory. The Map and `localStorage` outlive such a restart,
 * until `afterEach` empties them.
 */
import { afterEach, describe, expect, it, onTestFinished, vi } from 'vitest'
import { computed } from 'vue'

const preferences = vi.hoisted(() => new Map<string, string>())

vi.mock('@capacitor/preferences', () => ({
  Preferences: {
    keys: async () => ({ keys: [...preferences.keys()] }),
    get: async ({ key }: { key: string }) => ({ value: preferences.get(key) ?? null }),
    set: async ({ key, value }: { key: string; value: string }) => void preferences.set(key, value),
    remove: async ({ key }: { key: string }) => void preferences.delete(key),
    clear: async () => preferences.clear(),
  },
}))

/** Accepts any key. */
interface UntypedStorage {
  get(key: string): unknown
  set(key: string, value: unknown): void
  remove(key: string): void
  clear(): void
}

/** Starts the app again, with a new copy of the module. */
const start = async (onPhone: boolean) => {
  // The module reads the platform once, when it is evaluated. Without the reset, the import would
  // return the earlier copy, with its platform and its values in memory.
  vi.resetModules()
  // Unlike `vi.mock`, `doMock` isn't moved to the top of the file, so it can use `onPhone`.
  vi.doMock('@capacitor/core', () => ({ Capacitor: { isNativePlatform: () => onPhone } }))
  const { loadStorage, storage } = await import('./storage')
  await loadStorage()
  return storage as UntypedStorage
}

afterEach(() => {
  preferences.clear()
  localStorage.clear()
})

describe.each([
  ['in a browser', false],
  ['on a phone', true],
])('storage %s', (_, onPhone) => {
  it('values keep their type after a restart, and are returned as copies', async () => {
    const values = {
      text: '7',
      number: 7,
      off: false,
      none: null,
      record: { list: [1, { a: '' }] },
    }
    const before = await start(onPhone)
    for (const [key, value] of Object.entries(values)) before.set(key, value)

    const storage = await start(onPhone)
    for (const [key, value] of Object.entries(values)) expect(storage.get(key)).toEqual(value)
    const copy = storage.get('record') as typeof values.record
    // This empties only the copy: the next `get` parses the stored text again.
    copy.list.length = 0
    expect(storage.get('record')).toEqual(values.record)
  })

  it('returns "" for values that are missing, removed or cleared', async () => {
    const storage = await start(onPhone)
    storage.set('a', 1)
    storage.set('b', 2)
    storage.set('c', 3)
    storage.remove('a')
    // `JSON.stringify(undefined)` returns undefined instead of a text, so `set` removes the key.
    storage.set('b', undefined)
    expect([storage.get('a'), storage.get('b'), storage.get('c')]).toEqual(['', '', 3])
    storage.clear()
    expect((await start(onPhone)).get('c')).toBe('')
  })
})

it('computed values follow the storage', async () => {
  const storage = await start(false)
  const name = computed(() => storage.get('name'))
  // This first read creates the key's change counter, though nothing is stored yet. So the `set`
  // below makes `name` outdated.
  expect(name.value).toBe('')
  storage.set('name', 'a')
  expect(name.value).toBe('a')
  storage.remove('name')
  expect(name.value).toBe('')
  storage.set('name', 'b')
  storage.clear()
  expect(name.value).toBe('')
})

it('if the browser blocks storage, values last until the page closes', async () => {
  const blocked = () => {
    throw new DOMException('denied', 'SecurityError')
  }
  const real = Object.getOwnPropertyDescriptor(window, 'localStorage')!
  // The property stays configurable, so that the module can put its store in memory there and the
  // test can restore the real one.
  Object.defineProperty(window, 'localStorage', { get: blocked, configurable: true })
  onTestFinished(() => void Object.defineProperty(window, 'localStorage', real))
  const storage = await start(false)
  storage.set('a', 1)
  expect(storage.get('a')).toBe(1)
})
