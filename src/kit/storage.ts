import { Capacitor } from '@capacitor/core'
import { Preferences } from '@capacitor/preferences'
import { type Ref, ref } from 'vue'
import type { AppleTransaction } from './providers/plugins'

/** What each name holds: here the part that a browser plays of the providers. The app adds its own. */
export interface Stored {
  'wx-identity': string
  'qq-identity': string
  'apple-identity': string
  'apple-transactions': readonly AppleTransaction[]
}

type KeyValueStore = Pick<Storage, 'getItem' | 'setItem' | 'removeItem' | 'clear'>

/** Lasts until the page closes. */
const createMemoryStore = (): KeyValueStore => {
  const values = new Map<string, string>()
  return {
    getItem: (key) => values.get(key) ?? null,
    setItem: (key, value) => void values.set(key, value),
    removeItem: (key) => void values.delete(key),
    clear: () => values.clear(),
  }
}

// Where a browser blocks storage, naming it is an error already, and plugins and the voice SDK do so.
for (const name of ['localStorage', 'sessionStorage'] as const) {
  try {
    window[name].getItem('')
  } catch {
    Object.defineProperty(window, name, { value: createMemoryStore() })
  }
}

const warnNotStored = (error: unknown) => console.warn('storage was not written:', error)

// Preferences answer later, but the app reads at once: it reads a copy that `loadStorage` filled.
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

/** Must have ended before anything reads `storage`. */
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

/** Counts the changes of each key: a computed value that reads one follows it. */
const changes = new Map<string, Ref<number>>()
const changesOf = (key: string) => {
  const known = changes.get(key) ?? ref(0)
  changes.set(key, known)
  return known
}

/**
 * Small values that outlive a restart. Each read gives a fresh copy of the type that was stored, and
 * is reactive.
 */
export const storage = {
  /** The stored value, or "" when there is none. */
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
