import { beforeEach, expect, test } from 'vitest'
import { storage } from '@/kit'
import { noteSearch, searchHistory } from './history'

const signIn = (tolvaneId: number) => storage.set('userInfo', { userBase: { tolvaneId } } as never)

beforeEach(() => {
  storage.clear()
  signIn(5)
})

test('the last two new numbers are kept, the newest first', () => {
  for (const number of ['12', '34', '12']) noteSearch(number)
  expect(searchHistory()).toEqual(['34', '12'])
  noteSearch('56')
  expect(searchHistory()).toEqual(['56', '34'])
})

test('the next player on the phone begins with none', () => {
  noteSearch('12')
  signIn(6)
  expect(searchHistory()).toEqual([])
  signIn(5)
  expect(searchHistory()).toEqual(['12'])
  signIn(6)
  noteSearch('34')
  expect(searchHistory()).toEqual(['34'])
})
