import { keyHosts } from '@/config'
import { storage } from '@/kit'
import { ownProfile } from './profile'

/**
 * By what a web page knows the player: his public id. Only the hosts that the build names get the
 * account key, with which they can act for him.
 */
export const identityFor = (address: string): string => {
  const { protocol, host } = new URL(address, location.href)
  const isTrusted = protocol === 'https:' && keyHosts.includes(host)
  return isTrusted ? `${storage.get('uid')}` : (ownProfile()?.userBase.yUId ?? '')
}
