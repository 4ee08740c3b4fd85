import { Capacitor } from '@capacitor/core'
import { Preferences } from '@capacitor/preferences'
import { type Ref, ref } from 'vue'
import type { AppleTransaction } from './providers/plugins'

/** Types of the simulated providers' stored values. `store/stored.ts` adds those of the app. */
export interface Stored {
  'wx-identity': string
  'qq-identity': string
  'apple-identity': string
  'apple-transactions': readonly AppleTransaction[]
}

type KeyValueStore = Pick<Storage, 'getItem' | 'setItem' | 'removeItem' | 'clear'>

/** Returns a store that keeps values until the page closes. */
const createMemoryStore = (): KeyValueStore => {
  const values = new Map<string, string>()
  return {
    getItem: (key) => values.get(key) ?? null,
    setItem: (key, value) => void values.set(key, value),
    removeItem: (key) => void values.delete(key),
    clear: () => values.clear(),
  }
}

// If a browser blocks storage, even reading `window.localStorage` throws an error. Plugins and the
// voice SDK read it, so replace it.
for (const name of ['localStorage', 'sessionStorage'] as const) {
  try {
    window[name].getItem('')
  } catch {
    Object.defineProperty(window, name, { value: createMemoryStore() })
  }
}

const warnNotStored = (error: unknown) => console.warn('A value could not be stored:', error)

// Copy of the stored values in memory, because the app can't wait for the replies of `Preferences`.
const copy = createMemoryStore()
const phoneStore: KeyValueStore = {
  getItem: copy.getItem,
  setItem(key, value) {
    copy.setItem(key, value)
    Preferences.set({ key, value }).catch(warnNotStored)
  },
  removeItem(key) {
    copy.removeItem(key)
    Preferences.remove({ key }).catch(warnNotStored)
  },
  clear() {
    copy.clear()
    Preferences.clear().catch(warnNotStored)
  },
}

const onPhone = Capacitor.isNativePlatform()
const store = onPhone ? phoneStore : localStorage

/** Await this before reading `storage`. */
export const loadStorage = async () => {
  if (!onPhone) return
  const { keys } = await Preferences.keys()
  await Promise.all(
    keys.map(async (key) => {
      const { value } = await Preferences.get({ key })
      if (value !== null) copy.setItem(key, value)
    }),
  )
}

/** Number of changes for each key. It is reactive, so that computed values follow the storage. */
const changes = new Map<string, Ref<number>>()
const changesOf = (key: string) => {
  const known = changes.get(key) ?? ref(0)
  changes.set(key, known)
  return known
}

/**
 * Small values that are kept when the app restarts. Each read returns a new copy with the stored
 * type, and is reactive.
 */
export const storage = {
  /** Returns the stored value, or "" if there is none or it isn't valid JSON. */
  get<Name extends keyof Stored>(key: Name): Stored[Name] | '' {
    void changesOf(key).value
    const text = store.getItem(key)
    if (text === null) return ''
    try {
      return JSON.parse(text)
    } catch {
      return ''
    }
  },
  set<Name extends keyof Stored>(key: Name, value: Stored[Name] | undefined) {
    const text = JSON.stringify(value)
    if (text === undefined) return storage.remove(key)
    if (text === store.getItem(key)) return
    try {
      store.setItem(key, text)
      changesOf(key).value += 1
    } catch (error) {
      warnNotStored(error)
    }
  },
  remove(key: keyof Stored) {
    store.removeItem(key)
    changesOf(key).value += 1
  },
  clear() {
    store.clear()
    changes.forEach((count) => (count.value += 1))
  },
}
