/** Limit for the retries of a missing picture: the file may not exist. */
const limit = 3

/** Number of retries for each picture. Starts at 0 again if the picture gets another address. */
let retries = new WeakMap<Element, { readonly src: string; readonly count: number }>()

/** Requests missing pictures again, each up to `limit` times: browsers request them only once. */
export const retryMissingPictures = () => {
  for (const picture of document.querySelectorAll<HTMLImageElement>('img[data-missing][src]')) {
    const src = picture.getAttribute('src')!
    const last = retries.get(picture)
    const count = last?.src === src ? last.count : 0
    // An incomplete picture is still loading.
    if (!picture.complete || count === limit) continue
    retries.set(picture, { src, count: count + 1 })
    // WebKit loads a picture again only if its address was removed first.
    picture.removeAttribute('src')
    picture.setAttribute('src', src)
  }
}

/**
 * Requests all missing pictures again, and starts counting their retries at 0. Call when the
 * connection may be better than before.
 */
export const fetchMissingPictures = () => {
  retries = new WeakMap()
  retryMissingPictures()
}
