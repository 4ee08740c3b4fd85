import {
  closeSplash,
  fetchPart,
  forgetLaunchArguments,
  idle,
  launchArguments,
  storage,
  systemInfo,
} from '@/kit'
import { useGame } from '@/store'
import { hasRealName } from '@/account/accountStatus'
import { isEntering } from '@/room/entry/useEntering'
import { roomOfLink } from './deepLink'
import { reportOverMedal } from '@/account/medalReport'

const readDeepLink = () => {
  const game = useGame()
  const link = roomOfLink(launchArguments(), game.appOldOpenZoomId)
  if (link) {
    game.setAppOpenZoomId(link.room)
    game.setAppOldOpenZoomId(link.stamp)
  } else if (!game.appOpenZoomId) forgetLaunchArguments()
}

let waiting: ReturnType<typeof setTimeout> | undefined

/** On iOS nothing is fetched before the first-launch notice was seen or somebody signed in. */
const startUpdates = () => {
  clearTimeout(waiting)
  const allowed =
    systemInfo().platform !== 'ios' || storage.get('onceIOSModal') || storage.get('uid')
  if (allowed) void fetchPart(() => import('./update')).then(({ updateFlow }) => updateFlow())
  else waiting = setTimeout(startUpdates, 1500)
}

/** Every start and every return to the foreground. */
export const show = () => {
  readDeepLink()
  if (storage.get('uid')) {
    void reportOverMedal()
    // Paid for, while the app was closed before the server knew.
    void idle()
      .then(() => fetchPart(() => import('@/payment/buyWithMoney')))
      .then(({ resumePurchases }) => resumePurchases())
  }
  setTimeout(closeSplash, 2000)
  // After the first screen.
  setTimeout(startUpdates)
}

/**
 * A link that has not led into its room yet is dropped, and counts when it is tapped on again. But not under
 * a new player: he leaves the app to read his code, and the link waits until he may enter its room.
 */
export const hide = () => {
  const game = useGame()
  const isOnItsWay = game.appOpenZoomId || isEntering()
  if (isOnItsWay && hasRealName()) game.resetFields('appOpenZoomId', 'appOldOpenZoomId')
}
