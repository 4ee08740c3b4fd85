import { expect, test } from 'vitest'
import { addToHistory } from './history'

test('the last two new numbers are kept, the newest first', () => {
  const after = (...numbers: string[]) => numbers.reduce<string[]>(addToHistory, [])
  expect(after('12', '34', '12')).toEqual(['34', '12'])
  expect(after('12', '34', '12', '56')).toEqual(['56', '34'])
})
