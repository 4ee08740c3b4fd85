/*
 * Checks by examples which formats isIdNumber accepts. Month 00 and day 00 pass, because the
 * pattern limits only the upper ends, to 12 and 39.
 */
import { expect, test } from 'vitest'
import { isIdNumber } from './useRealName'

test.each([
  ['110101199003070013', true],
  ['11010119900307001X', true],
  ['11010119900307001x', false],
  ['110101199000000013', true],
  ['110101199013070013', false],
  ['110101199012320013', false],
  ['11010119900307001', false],
  ['1101011990030700133', false],
  [' 110101199003070013', false],
  ['110101199003070013\n', false],
])('whether %j is an identity number: %s', (text, accepted) => {
  expect(isIdNumber(text)).toBe(accepted)
})
