import { emit } from '@/kit'
import { loadProfile, noteBalanceChange } from './profile'

/** Loads the balance and emits it as the event "inquireMoney". Rejects if it doesn't arrive. */
export const loadMoney = async () => {
  const profile = await loadProfile()
  if (!profile) throw new Error('the server has refused the balance')
  const { coinNum, goldCoinNum } = profile.userAsset
  emit('inquireMoney', { coinNum, goldCoinNum })
}

/** Reloads the balance. If that fails, only writes a warning to the console. */
export const inquireMoney = () =>
  loadMoney().catch(() => console.warn('the balance was not refreshed'))

/**
 * Waits for a request that may change the balance, but doesn't return the new balance. Then reloads
 * the balance. Until then, the known balance counts as out of date.
 */
export const reloadBalanceAfter = async <T>(request: Promise<T>): Promise<T> => {
  noteBalanceChange()
  try {
    return await request
  } finally {
    noteBalanceChange()
    void inquireMoney()
  }
}
