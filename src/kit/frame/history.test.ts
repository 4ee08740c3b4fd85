import { expect, it } from 'vitest'
import { followHistory } from './history'

it('a tap adds entries after each start, though the tab has earlier ones, and fewer than browsers keep', () => {
  const places = Array.from({ length: 20 }, () => {
    followHistory(() => {})
    document.body.click()
    return history.state.below
  })
  expect(places.slice(0, 3)).toEqual([3, 6, 9])
  expect(places.at(-1)).toBeLessThan(45)
})
