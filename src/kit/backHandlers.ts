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
    const place = handlers.indexOf(handler)
    if (place >= 0) handlers.splice(place, 1)
  }
}

/** What lies over all pages goes before what has opened on one of them, perhaps later. */
export const runBackHandler = () => {
  const overAll = handlers.filter(({ page }) => !page)
  const onTop = handlers.filter(({ page }) => page === top.value)
  const handler = overAll.at(-1) ?? onTop.at(-1)
  handler?.back()
  return !!handler
}
