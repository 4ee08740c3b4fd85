import { type OpenPage, top } from './stack'

/** Handlers that run instead of leaving a page when the player goes back, the newest last. */
const handlers: { readonly back: () => void; readonly page?: OpenPage }[] = []

/**
 * Calls `back` when the player goes back, until the returned function is called. With a `page`,
 * only while that page is on top. If there are several handlers, `runBackHandler` calls only one.
 */
export const addBackHandler = (back: () => void, page?: OpenPage) => {
  const handler = { back, page }
  handlers.push(handler)
  return () => {
    const index = handlers.indexOf(handler)
    if (index >= 0) handlers.splice(index, 1)
  }
}

/**
 * Runs the newest handler that has no page: it closes something that covers all pages. If there is
 * none, runs the newest handler of the top page. Returns whether there was a handler to run.
 */
export const runBackHandler = () => {
  const aboveAllPages = handlers.filter(({ page }) => !page)
  const ofTopPage = handlers.filter(({ page }) => page === top.value)
  const handler = aboveAllPages.at(-1) ?? ofTopPage.at(-1)
  handler?.back()
  return !!handler
}
