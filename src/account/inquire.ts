import { emit } from '@/kit'
import { loadProfile } from './profile'

/** Refreshes the own balance after a purchase; screens hear of it by the event "inquireMoney". */
export const inquireMoney = async () => {
  try {
    const profile = await loadProfile()
    if (!profile) return
    const { coinNum, goldCoinNum } = profile.userAsset
    emit('inquireMoney', { coinNum, goldCoinNum })
  } catch {
    console.warn('the balance was not refreshed')
  }
}
