import { type OpenPage, top } from './stack'

/** What takes the back key before the pages, the newest last. */
const handlers: { readonly back: () => void; readonly page?: OpenPage }[] = []

/**
 * The back key calls `back` until the returned function is called; over a page only while that is on
 * top.
 */
export const addBackHandler = (back: () => void, page?: OpenPage) => {
  const handler = { back, page }
  handlers.push(handler)
  return () => {
    const index = handlers.indexOf(handler)
    if (index >= 0) handlers.splice(index, 1)
  }
}

/** What lies over all pages goes before what has opened on one of them, perhaps later. */
export const runBackHandler = () => {
  const aboveAllPages = handlers.filter(({ page }) => !page)
  const ofTopPage = handlers.filter(({ page }) => page === top.value)
  const handler = aboveAllPages.at(-1) ?? ofTopPage.at(-1)
  handler?.back()
  return !!handler
}
