import { expect, test } from 'vitest'
import { isAlwaysEvil, rolePictures } from './roles'

test('evil players are told from good ones and from mere suspicions', () => {
  expect([...Array(12).keys()].filter(isAlwaysEvil)).toEqual([2, 4, 5, 6, 7])
})

test('a servant has a portrait of his own and the common lettering', () => {
  expect(rolePictures.portrait(8)).toBe('/static/static1/game/empty_zc1.png')
  expect(rolePictures.lettering(8)).toBe('/static/static1/game/font_zc.png')
  expect(rolePictures.card(0)).toBeUndefined()
})
