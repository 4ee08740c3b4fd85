import { watch } from 'vue'
import { pagesView, pressBack } from '../pages'

interface Mark {
  readonly morvanti: 'below' | 'top'
  /** The shown page, where the address doesn't tell all of it. */
  readonly url?: string
}

const mark = () => history.state as Mark | null

/** Where the browser's address, or what it hides, leads. */
export const address = () => mark()?.url ?? location.hash.slice(1)

/** A history entry with the address of the shown page. */
const entry = (morvanti: Mark['morvanti']): [Mark, string, string] => {
  const { url = '', spec } = pagesView.top.value ?? {}
  const [path] = url.split('?')
  const hidden = spec?.secretQuery && path !== url
  const shown = hidden ? path : url
  return [{ morvanti, ...(hidden && { url }) }, '', `#${shown.replace(/^\/?/, '/')}`]
}

/**
 * The browser's address follows the top page, and its back button is the phone's back key: the
 * history holds one entry below the shown one, and arriving there means "back".
 */
export const followHistory = (follow: (url: string) => void) => {
  if (mark()?.morvanti !== 'top') {
    history.replaceState(...entry('below'))
    history.pushState(...entry('top'))
  }
  watch(
    () => pagesView.top.value?.url,
    (url) => url && history.replaceState(...entry('top')),
    { immediate: true },
  )
  let asked: string | undefined
  addEventListener('popstate', () => {
    if (mark()?.morvanti === 'below') {
      // It still has the address of an earlier page, which a reload or a step forward would open.
      history.replaceState(...entry('below'))
      if (pressBack('backbutton')) return history.pushState(...entry('top'))
      history.back()
      // Still here: there is nothing before the app.
      setTimeout(() => mark()?.morvanti === 'below' && history.pushState(...entry('top')), 500)
    } else if (!mark()) {
      // The player typed or followed another address. It opens from the entry of the shown page.
      asked = address()
      history.back()
    } else if (asked !== undefined) {
      follow(asked)
      asked = undefined
    } else {
      history.replaceState(...entry('top'))
    }
  })
}
