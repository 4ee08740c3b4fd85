/** Elements in which the player may write. An `iframe` may show a page with text fields. */
const fields = 'input, textarea, iframe'

/**
 * Keeps the app's size while the player writes. The keyboard reduces the window's height, and on
 * wide screens the app's width depends on that height.
 */
export const followFullHeight = () => {
  const { style } = document.documentElement
  let width = 0
  let height = 0
  const measure = () => {
    const isWriting = document.activeElement?.matches(fields)
    if (!isWriting || innerWidth !== width) height = 0
    width = innerWidth
    height = Math.max(height, innerHeight)
    if (height > innerHeight) style.setProperty('--full-height', `${height}px`)
    else style.removeProperty('--full-height')
  }
  measure()
  addEventListener('resize', measure)
  // Measure again when the keyboard has closed: the player may have resized the window while
  // writing.
  addEventListener('focusout', () => setTimeout(measure, 1000))
}
