import { expect, test } from 'vitest'
import { roleSet } from '@/store/modules/game/tables'
import { isEvil, lineUp, rolePictures } from './roles'

test('evil players are told from good ones and from mere suspicions', () => {
  expect([...Array(12).keys()].filter(isEvil)).toEqual([2, 4, 5, 6, 7])
})

test('every line-up fills its seats', () => {
  for (const players of [5, 6, 7, 8, 9, 10]) {
    const { extra, servants } = lineUp(players, roleSet)
    expect(4 + extra.length + servants).toBe(players)
  }
  expect(lineUp(10, roleSet).extra).toEqual([2, 6])
  expect(lineUp(5, {})).toEqual({ extra: [], servants: 1 })
})

test('a servant has a portrait of his own and the common lettering', () => {
  expect(rolePictures.portrait(8)).toBe('/static/static1/game/empty_zc1.png')
  expect(rolePictures.lettering(8)).toBe('/static/static1/game/font_zc.png')
  expect(rolePictures.card(0)).toBeUndefined()
})
