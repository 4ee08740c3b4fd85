/** Asks again for the pictures that never came: browsers ask once. */
export const fetchMissingPictures = () => {
  for (const picture of document.querySelectorAll('img[data-missing][src]')) {
    const src = picture.getAttribute('src')!
    // Otherwise WebKit does nothing.
    picture.removeAttribute('src')
    picture.setAttribute('src', src)
  }
}
