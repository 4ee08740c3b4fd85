/*
 * Checks which id a page address receives: the account key only for https with a host from the
 * mocked `keyHosts`, otherwise the public id. Hosts that merely contain a listed name must not get
 * the key.
 */
import { expect, it, vi } from 'vitest'
import { storage } from '@/kit'
import { pageForPlayer } from './webIdentity'

vi.mock('@/config', async (original) => ({
  ...(await original<object>()),
  keyHosts: ['play.example', 'shop.example:8443'],
}))

// `host` includes a port that isn't the default, so a listed name with another port gets the
// public id.
it.each([
  ['https://play.example/a?b=1', '&uId=key'],
  ['https://shop.example:8443/', '?uId=key'],
  ['http://play.example/', '?uId=public'],
  ['https://play.example:8443/', '?uId=public'],
  ['https://a.play.example/', '?uId=public'],
  ['https://play.example.evil.example/', '?uId=public'],
  ['https://play.example@evil.example/', '?uId=public'],
  ['/web/group', '?uId=public'],
])('the page %s gets %s', (address, query) => {
  storage.set('uid', 'key')
  storage.set('userInfo', { userBase: { yUId: 'public' } } as never)
  expect(pageForPlayer(address)).toBe(address + query)
})

it('returns no address if the given one is no web page', () => {
  expect(pageForPlayer('javascript:alert(1)')).toBe('')
})
