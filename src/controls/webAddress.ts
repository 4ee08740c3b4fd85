/** The address of a web page; nothing for any other one, which could run in the app's own name. */
export const webAddress = (text: string): URL | undefined => {
  try {
    const url = new URL(text, location.href)
    return text && /^https?:$/.test(url.protocol) ? url : undefined
  } catch {
    return undefined
  }
}

const rights = 'allow-scripts allow-forms allow-popups allow-popups-to-escape-sandbox'

/** A page of the app's own origin could reach the stored account, so it counts as a stranger. */
export const frameRights = ({ origin }: URL) =>
  origin === location.origin ? rights : `${rights} allow-same-origin`
