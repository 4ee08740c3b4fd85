import { ownProfile } from '@/account/profile'
import { storage } from '@/kit'

const historyLength = 2

const ownId = () => `${ownProfile()?.userBase.tolvaneId}`

/**
 * Returns the last room numbers that the player searched for, newest first; [] if the stored
 * numbers belong to another player.
 */
export const searchHistory = (): readonly string[] => {
  const isOwn = ['', ownId()].includes(storage.get('searchListOwner'))
  const numbers: unknown = storage.get('searchList')
  return isOwn && Array.isArray(numbers) ? numbers : []
}

/** Adds a room number to the history. A number that is already there keeps its place. */
export const rememberSearch = (number: string) => {
  const history = searchHistory()
  const numbers = history.includes(number) ? history : [number, ...history].slice(0, historyLength)
  storage.set('searchList', numbers)
  storage.set('searchListOwner', ownId())
}
