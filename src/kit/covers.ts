/** What lies over the pages takes the back key first, the newest before the others. */
const covers: (() => void)[] = []

/** The back key calls `back` until the returned function is called. */
export const coverPages = (back: () => void) => {
  covers.push(back)
  return () => void covers.splice(covers.indexOf(back), 1)
}

export const backFromCover = () => {
  const back = covers.at(-1)
  back?.()
  return !!back
}
