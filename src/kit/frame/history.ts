import { watch } from 'vue'
import { pagesView, pressBack, publicUrl } from '../pages'

interface Mark {
  /** How many entries of the app lie below this one. */
  readonly below: number
  /** The shown page, where the address doesn't tell all of it. */
  readonly url?: string
}

const mark = () => history.state as Mark | null

/** Where the browser's address, or what it hides, leads. */
export const address = () => mark()?.url ?? publicUrl(location.hash.slice(1))

/** A history entry with the address of the shown page. */
const entry = (below: number): [Mark, string, string] => {
  const { url = '' } = pagesView.top.value ?? {}
  const shown = publicUrl(url)
  return [{ below, ...(shown !== url && { url }) }, '', `#${shown.replace(/^\/?/, '/')}`]
}

/** So many presses of "back" may come before a busy phone has answered the first. */
const reserve = 3

/** Browsers keep 50 entries. If some of the app's own were gone, its way out would lead too far back. */
const mostBelow = 40

/** After this the presses of a row are over. ms */
const pause = 500

/**
 * The browser's address follows the top page, and its back button is the phone's back key: arriving
 * at a lower entry means "back".
 */
export const followHistory = (follow: (url: string) => void) => {
  let below = mark()?.below ?? 0
  /** The highest entry that is there for certain. */
  let highest = below
  /** In a tab that was restored each earlier entry loads the app anew: those of now come on top. */
  const enough = Math.min(below, mostBelow) + reserve
  let rising: ReturnType<typeof setTimeout>
  const renew = () => history.replaceState(...entry(below))
  watch(() => pagesView.top.value?.url, renew, { immediate: true })
  // Back buttons pass over entries that a page made without a tap.
  const addEntries = () => {
    while (below < enough) history.pushState(...entry((highest = ++below)))
  }
  addEventListener('click', addEntries, true)
  // Without a tap there are no new entries, but the old ones are still there. 0 would reload.
  const rise = () => below < highest && history.go(highest - below)
  addEventListener('popstate', () => {
    clearTimeout(rising)
    const left = below
    // The player typed or followed another address.
    const asked = mark() ? undefined : address()
    below = mark()?.below ?? left + 1
    renew()
    // Going elsewhere cuts off what lay above.
    highest = asked === undefined ? Math.max(highest, below) : below
    if (asked !== undefined) return follow(asked)
    if (below >= left) return
    // It leaves the app by way of the lowest entry, where nothing may lie before it.
    if (!pressBack('backbutton')) history.go(-below || -1)
    // In the midst of a row it would swallow the next press.
    else if (below) rising = setTimeout(rise, pause)
    else rise()
  })
}
