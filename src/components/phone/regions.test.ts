/*
 * Guards the table of regions, which is divided into 27 groups, against lost, repeated or
 * malformed entries.
 */
import { expect, test } from 'vitest'
import { countryPhoneCodes } from './regions'

test('every region has its own name and a valid dialling code', () => {
  const regions = countryPhoneCodes.flatMap(({ value }) => value)
  expect(countryPhoneCodes).toHaveLength(27)
  expect(regions).toHaveLength(196)
  // A set drops repeated names, so its size is 196 only if all differ.
  expect(new Set(regions.map(({ country }) => country)).size).toBe(196)
  for (const { code } of regions) expect(code).toMatch(/^\+(?:1 - \d{3}|[1-9]\d{0,2})$/)
  expect(regions).toContainEqual({ country: '安提瓜和巴布达', code: '+1 - 268' })
})
