import { closeSplash, idle, importWithRetry, storage, systemInfo } from '@/kit'
import { reportOverMedal } from '@/account/shownMedals'
import { readLink } from '@/room/entry/roomLink'

let retryTimer: ReturnType<typeof setTimeout> | undefined

/** On iOS nothing is fetched before the first-launch notice was seen or somebody signed in. */
const startUpdates = () => {
  clearTimeout(retryTimer)
  const allowed =
    systemInfo().platform !== 'ios' || storage.get('onceIOSModal') || storage.get('uid')
  if (allowed) void importWithRetry(() => import('./update')).then(({ updateFlow }) => updateFlow())
  else retryTimer = setTimeout(startUpdates, 1500)
}

/** Every start and every return to the foreground. */
export const show = () => {
  readLink()
  if (storage.get('uid')) {
    void reportOverMedal()
    // Paid for, while the app was closed before the server knew.
    void idle()
      .then(() => importWithRetry(() => import('@/payment/buyWithMoney')))
      .then(({ resumePurchases }) => resumePurchases())
  }
  setTimeout(closeSplash, 2000)
  // After the first screen.
  setTimeout(startUpdates)
}
