/*
 * Tries webAddress with usable and unusable addresses, and passes the usable ones on to
 * frameRights.
 */
import { expect, it } from 'vitest'
import { frameRights, webAddress } from './webAddress'

it("accepts only web addresses, and denies pages of the app's own origin access to the account", () => {
  for (const address of [
    'javascript:alert(1)',
    ' JavaScript:alert(1)',
    'data:text/html,x',
    'http://',
    '',
  ])
    expect(webAddress(address)).toBeUndefined()
  // A relative address is resolved against the current page, so it gets the app's origin.
  const own = webAddress('/web/agreement')!
  expect(own.origin).toBe(location.origin)
  expect(frameRights(own)).not.toContain('allow-same-origin')
  expect(frameRights(webAddress('https://example.com/a?b=1')!)).toContain('allow-same-origin')
})
