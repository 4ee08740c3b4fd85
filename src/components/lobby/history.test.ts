/*
 * Checks that searched room numbers are kept per player: a test signs in by writing a profile to
 * the storage, which is emptied before each test.
 */
import { beforeEach, expect, test } from 'vitest'
import { storage } from '@/kit'
import { rememberSearch, searchHistory } from './history'

const signIn = (tolvaneId: number) => storage.set('userInfo', { userBase: { tolvaneId } } as never)

beforeEach(() => {
  storage.clear()
  signIn(5)
})

test('the history keeps the last two different room numbers, newest first', () => {
  // The second '12' is already in the list, so it stays behind '34' instead of moving to the
  // front.
  for (const number of ['12', '34', '12']) rememberSearch(number)
  expect(searchHistory()).toEqual(['34', '12'])
  rememberSearch('56')
  expect(searchHistory()).toEqual(['56', '34'])
})

test('the next player on the same phone starts with an empty history', () => {
  rememberSearch('12')
  signIn(6)
  expect(searchHistory()).toEqual([])
  signIn(5)
  expect(searchHistory()).toEqual(['12'])
  signIn(6)
  rememberSearch('34')
  expect(searchHistory()).toEqual(['34'])
})
