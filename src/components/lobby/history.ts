import { ownProfile } from '@/account/profile'
import { storage } from '@/kit'

const historyLength = 2

const ownId = () => `${ownProfile()?.userBase.tolvaneId}`

/** The numbers that the player last searched for, the newest first. Others may have used the phone. */
export const searchHistory = (): readonly string[] => {
  const isOwn = ['', ownId()].includes(storage.get('searchListOwner'))
  const numbers: unknown = storage.get('searchList')
  return isOwn && Array.isArray(numbers) ? numbers : []
}

/** A known number keeps its place. */
export const rememberSearch = (number: string) => {
  const history = searchHistory()
  const numbers = history.includes(number) ? history : [number, ...history].slice(0, historyLength)
  storage.set('searchList', numbers)
  storage.set('searchListOwner', ownId())
}
