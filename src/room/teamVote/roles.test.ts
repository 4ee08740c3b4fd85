/*
 * Checks two rules of the role table: which ids count as evil for good, and how picture paths
 * follow from a role's stem.
 */
import { expect, test } from 'vitest'
import { isAlwaysEvil, rolePictures } from './roles'

test('only the evil roles count as always evil, not the ids for what a player knows', () => {
  // Id 10 has the camp 'evil' too, but lies above the limit of 8.
  expect([...Array(12).keys()].filter(isAlwaysEvil)).toEqual([2, 4, 5, 6, 7])
})

test("the picture of the servant's name has no digit in its file name, unlike the portrait", () => {
  expect(rolePictures.portrait(8)).toBe('/static/static1/game/empty_zc1.png')
  expect(rolePictures.lettering(8)).toBe('/static/static1/game/font_zc.png')
  expect(rolePictures.card(0)).toBeUndefined()
})
