import { webAddress } from '@/controls/webAddress'
import { keyHosts } from '@/config'
import { storage, withQuery } from '@/kit'
import { ownProfile } from './profile'

/**
 * By what a web page knows the player: his public id. Only the hosts that the build names get the
 * account key, with which they can act for him.
 */
const identityFor = ({ protocol, host }: URL): string => {
  const isTrusted = protocol === 'https:' && keyHosts.includes(host)
  return isTrusted ? `${storage.get('uid')}` : (ownProfile()?.userBase.yUId ?? '')
}

/**
 * The address of a web page, with the player in it; none for what is no web page. It may hold his
 * account key: it belongs into the frame that shows the page, never into an address of the app.
 */
export const pageForPlayer = (
  address: string,
  fields: Readonly<Record<string, unknown>> = {},
): string => {
  const url = webAddress(address)
  return url ? withQuery(address, { uId: identityFor(url), ...fields }) : ''
}
