import { closeSplash, idle, importWithRetry, storage, systemInfo } from '@/kit'
import { reportOverMedal } from '@/account/shownMedals'
import { readLink } from '@/room/session/roomLink'

let retryTimer: ReturnType<typeof setTimeout> | undefined

/** Checks for updates; on iOS only after the player has seen the first notice or signed in. */
const startUpdates = () => {
  clearTimeout(retryTimer)
  const allowed =
    systemInfo().platform !== 'ios' || storage.get('onceIOSModal') || storage.get('uid')
  if (allowed) void importWithRetry(() => import('./update')).then(({ updateFlow }) => updateFlow())
  else retryTimer = setTimeout(startUpdates, 1500)
}

/** Call at every start of the app, and whenever it returns to the foreground. */
export const show = () => {
  readLink()
  if (storage.get('uid')) {
    void reportOverMedal()
    // Purchases may have been paid, but not credited before the app was closed.
    void idle()
      .then(() => importWithRetry(() => import('@/payment/buyWithMoney')))
      .then(({ resumePurchases }) => resumePurchases())
  }
  setTimeout(closeSplash, 2000)
  // Let the first screen appear first.
  setTimeout(startUpdates)
}
