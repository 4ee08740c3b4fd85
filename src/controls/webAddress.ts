/**
 * Returns the URL of a web page; undefined for other addresses, e.g. `javascript:`, which could run
 * with the app's rights.
 */
export const webAddress = (text: string): URL | undefined => {
  try {
    const url = new URL(text, location.href)
    return text && /^https?:$/.test(url.protocol) ? url : undefined
  } catch {
    return undefined
  }
}

const rights = 'allow-scripts allow-forms allow-popups allow-popups-to-escape-sandbox'

/**
 * Returns the rights of a web page in its frame. Pages from the app's own origin can't use the
 * browser's storage: it contains the player's account.
 */
export const frameRights = ({ origin }: URL) =>
  origin === location.origin ? rights : `${rights} allow-same-origin`
