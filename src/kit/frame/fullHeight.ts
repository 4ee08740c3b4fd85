/** A page of the operator may have fields, too. */
const fields = 'input, textarea, iframe'

/**
 * A phone makes the window lower while somebody writes. On a wide screen the app is as wide as the window's
 * height allows, and would shrink: it goes by the height from before.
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
  // Where no keyboard had opened, the window stays as low as the player has made it.
  addEventListener('focusout', () => setTimeout(measure, 1000))
}
