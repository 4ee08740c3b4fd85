import { watch } from 'vue'
import { pagesView, pressBack, withoutSecretQuery } from '../pages'

interface EntryState {
  /** Number of the app's history entries below this one. */
  readonly below: number
  /** URL to open after a reload, if the browser's address doesn't show all of it. */
  readonly url?: string
}

const entryState = () => history.state as EntryState | null

/** Returns the URL of the current history entry, including what the browser's address hides. */
export const currentUrl = () => entryState()?.url ?? withoutSecretQuery(location.hash.slice(1))

/** Returns a history entry for the top page, as arguments of `pushState` or `replaceState`. */
const entryArguments = (below: number): [EntryState, string, string] => {
  const { url = '' } = pagesView.top.value ?? {}
  const shown = withoutSecretQuery(url)
  return [{ below, ...(shown !== url && { url }) }, '', `#${shown.replace(/^\/?/, '/')}`]
}

/**
 * Number of history entries to add. Each press of "back" uses one, and a slow device may handle
 * several presses before the app returns to the highest entry.
 */
const spareEntries = 3

/**
 * Limit for the app's history entries, not counting the last `spareEntries`. Browsers keep only the
 * newest 50, and the app's lowest entry must be among them: the app goes back to it when the player
 * leaves.
 */
const maxEntriesBelow = 40

/** Time without another press of "back" after which a series of presses is over, in ms. */
const backSeriesTimeout = 500

/**
 * Shows the top page in the browser's address. The browser's back button works like a phone's back
 * key: going to a lower history entry closes a panel or page. Calls `open` if the player typed an
 * address or followed a link.
 */
export const followHistory = (open: (url: string) => void) => {
  let below = entryState()?.below ?? 0
  /** Value of `below` in the highest history entry that certainly exists. */
  let highest = below
  /**
   * `addEntries` adds entries until `below` reaches this value. Entries from before the app's last
   * start can't be used instead: going back to one of them reloads the app.
   */
  const enoughBelow = Math.min(below, maxEntriesBelow) + spareEntries
  let returnTimer: ReturnType<typeof setTimeout>
  const updateEntry = () => history.replaceState(...entryArguments(below))
  watch(() => pagesView.top.value?.url, updateEntry, { immediate: true })
  // Call when the player taps: browsers' back buttons skip entries that a page adds without a tap.
  const addEntries = () => {
    while (below < enoughBelow) history.pushState(...entryArguments((highest = ++below)))
  }
  addEventListener('click', addEntries, true)
  // Returns to the highest entry, so that "back" works again. `go(0)` would reload the page.
  const returnToHighest = () => below < highest && history.go(highest - below)
  addEventListener('popstate', () => {
    clearTimeout(returnTimer)
    const previous = below
    // Undefined unless the player typed an address or followed a link.
    const newUrl = entryState() ? undefined : currentUrl()
    below = entryState()?.below ?? previous + 1
    updateEntry()
    // If the player opened a new address, the browser has removed all higher entries.
    highest = newUrl === undefined ? Math.max(highest, below) : below
    if (newUrl !== undefined) return open(newUrl)
    if (below >= previous) return
    // If nothing was closed, go to the app's lowest entry, and from there to the previous site.
    if (!pressBack('backbutton')) history.go(-below || -1)
    // Wait: the player may press "back" again, and going to the highest entry would cancel that.
    else if (below) returnTimer = setTimeout(returnToHighest, backSeriesTimeout)
    else returnToHighest()
  })
}
