import { type OpenPage, top } from './stack'

/** What takes the back key before the pages, the newest last. */
const covers: { readonly back: () => void; readonly page?: OpenPage }[] = []

/**
 * The back key calls `back` until the returned function is called; over a page only while that is on
 * top.
 */
export const coverPages = (back: () => void, page?: OpenPage) => {
  const cover = { back, page }
  covers.push(cover)
  return () => {
    const place = covers.indexOf(cover)
    if (place >= 0) covers.splice(place, 1)
  }
}

/** What lies over all pages goes before what has opened on one of them, perhaps later. */
export const backFromCover = () => {
  const overAll = covers.filter(({ page }) => !page)
  const onTop = covers.filter(({ page }) => page === top.value)
  const cover = overAll.at(-1) ?? onTop.at(-1)
  cover?.back()
  return !!cover
}
