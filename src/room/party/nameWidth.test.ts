/*
 * Checks `textIndent` for names on both sides of its limits, including an empty one.
 */
import { expect, it } from 'vitest'
import { textIndent } from './nameWidth'

// Five W are 5 * 25 = 125 wide; with 20 added, that is 145, which the minimum raises to 150.
it.each([
  ['', 150],
  ['小陈呀', 160],
  ['abcde', 160],
  ['打更人呀', 176],
  ['WWWWW', 150],
  ['😀😀', 160],
])('begins the text beside the name "%s"', (name, indent) => {
  expect(textIndent(name)).toBe(indent)
})
