import { type OpenPage, top } from './stack'

/** What lies over the pages takes the back key first, the newest before the others. */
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

export const backFromCover = () => {
  const cover = covers.filter(({ page }) => !page || page === top.value).at(-1)
  cover?.back()
  return !!cover
}
