import { webAddress } from '@/controls/webAddress'
import { keyHosts } from '@/config'
import { storage, withQuery } from '@/kit'
import { ownProfile } from './profile'

/**
 * Returns the id by which a web page knows the player: the public id, or the account key for https
 * pages of the trusted hosts in `keyHosts`. With the account key, a page can act for the player.
 */
const identityFor = ({ protocol, host }: URL): string => {
  const isTrusted = protocol === 'https:' && keyHosts.includes(host)
  return isTrusted ? `${storage.get('uid')}` : (ownProfile()?.userBase.yUId ?? '')
}

/**
 * Returns the address of a web page with the player's id; "" if `address` is no web page. The
 * result may contain the secret account key: use it only for the frame that shows the page, never
 * in an address of the app.
 */
export const pageForPlayer = (
  address: string,
  fields: Readonly<Record<string, unknown>> = {},
): string => {
  const url = webAddress(address)
  return url ? withQuery(address, { uId: identityFor(url), ...fields }) : ''
}
