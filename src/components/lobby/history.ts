import { ownProfile } from '@/account/profile'
import { storage } from '@/kit'

const length = 2

const player = () => `${ownProfile()?.userBase.tolvaneId}`

/** The numbers that the player last searched for, the newest first. Others may have used the phone. */
export const searchHistory = (): readonly string[] => {
  const isOwn = ['', player()].includes(storage.get('searchListOwner'))
  const numbers: unknown = storage.get('searchList')
  return isOwn && Array.isArray(numbers) ? numbers : []
}

/** A known number keeps its place. */
export const noteSearch = (number: string) => {
  const history = searchHistory()
  const numbers = history.includes(number) ? history : [number, ...history].slice(0, length)
  storage.set('searchList', numbers)
  storage.set('searchListOwner', player())
}
