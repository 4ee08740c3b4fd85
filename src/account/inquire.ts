import { emit } from '@/kit'
import { loadProfile, noteBalanceChange } from './profile'

/** Asks for the own balance; screens hear of it by the event "inquireMoney". Rejects without it. */
export const loadMoney = async () => {
  const profile = await loadProfile()
  if (!profile) throw new Error('the balance was refused')
  const { coinNum, goldCoinNum } = profile.userAsset
  emit('inquireMoney', { coinNum, goldCoinNum })
}

/** The same after a purchase, when nothing depends on it. */
export const inquireMoney = () =>
  loadMoney().catch(() => console.warn('the balance was not refreshed'))

/**
 * For what gives or takes diamonds without naming the new balance: it is asked for afterwards, and
 * until it has come the old one proves nothing.
 */
export const movesMoney = async <T>(request: Promise<T>): Promise<T> => {
  noteBalanceChange()
  try {
    return await request
  } finally {
    noteBalanceChange()
    void inquireMoney()
  }
}
