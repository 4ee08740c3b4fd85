import { watch } from 'vue'
import { pagesView, pressBack, publicUrl } from '../pages'

interface EntryState {
  /** How many entries of the app lie below this one. */
  readonly below: number
  /** The shown page, where the address doesn't tell all of it. */
  readonly url?: string
}

const entryState = () => history.state as EntryState | null

/** Where the browser's address, or what it hides, leads. */
export const currentUrl = () => entryState()?.url ?? publicUrl(location.hash.slice(1))

/** A history entry with the address of the shown page. */
const entryArguments = (below: number): [EntryState, string, string] => {
  const { url = '' } = pagesView.top.value ?? {}
  const shown = publicUrl(url)
  return [{ below, ...(shown !== url && { url }) }, '', `#${shown.replace(/^\/?/, '/')}`]
}

/** So many presses of "back" may come before a busy phone has answered the first. */
const spareEntries = 3

/** Browsers keep 50 entries. If some of the app's own were gone, its way out would lead too far back. */
const maxBelow = 40

/** After this the presses of a row are over. ms */
const seriesPause = 500

/**
 * The browser's address follows the top page, and its back button is the phone's back key: arriving
 * at a lower entry means "back".
 */
export const followHistory = (open: (url: string) => void) => {
  let below = entryState()?.below ?? 0
  /** The highest entry that is there for certain. */
  let highest = below
  /** In a tab that was restored each earlier entry loads the app anew: those of now come on top. */
  const enoughBelow = Math.min(below, maxBelow) + spareEntries
  let returnTimer: ReturnType<typeof setTimeout>
  const updateEntry = () => history.replaceState(...entryArguments(below))
  watch(() => pagesView.top.value?.url, updateEntry, { immediate: true })
  // Back buttons pass over entries that a page made without a tap.
  const addEntries = () => {
    while (below < enoughBelow) history.pushState(...entryArguments((highest = ++below)))
  }
  addEventListener('click', addEntries, true)
  // Without a tap there are no new entries, but the old ones are still there. 0 would reload.
  const returnToHighest = () => below < highest && history.go(highest - below)
  addEventListener('popstate', () => {
    clearTimeout(returnTimer)
    const previous = below
    // The player typed or followed another address.
    const newUrl = entryState() ? undefined : currentUrl()
    below = entryState()?.below ?? previous + 1
    updateEntry()
    // Going elsewhere cuts off what lay above.
    highest = newUrl === undefined ? Math.max(highest, below) : below
    if (newUrl !== undefined) return open(newUrl)
    if (below >= previous) return
    // It leaves the app by way of the lowest entry, where nothing may lie before it.
    if (!pressBack('backbutton')) history.go(-below || -1)
    // In the midst of a row it would swallow the next press.
    else if (below) returnTimer = setTimeout(returnToHighest, seriesPause)
    else returnToHighest()
  })
}
