/*
 * Repeated `followHistory` calls share one `history`, so each start continues from the `below`
 * that the previous one left.
 */
import { expect, it } from 'vitest'
import { followHistory } from './history'

it('after each start of the app, the first tap adds history entries, up to a limit', () => {
  const places = Array.from({ length: 20 }, () => {
    followHistory(() => {})
    document.body.click()
    return history.state.below
  })
  expect(places.slice(0, 3)).toEqual([3, 6, 9])
  // The count settles at 40 + 3 = 43.
  expect(places.at(-1)).toBeLessThan(45)
})
