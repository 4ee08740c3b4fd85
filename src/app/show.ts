import { closeSplash, launchArguments, storage, systemInfo } from '@/kit'
import { useGame } from '@/store'
import { roomOfLink } from './deepLink'
import { reportOverMedal } from './medalReport'
import { updateFlow } from './update'

const readDeepLink = () => {
  const launch = launchArguments()
  if (!launch.includes('roomId=')) return
  const game = useGame()
  const link = roomOfLink(launch, game.appOldOpenZoomId)
  game.setAppOpenZoomId(link?.room ?? '')
  if (link) game.setAppOldOpenZoomId(link.stamp)
}

let waiting: ReturnType<typeof setTimeout> | undefined

/** On iOS nothing is fetched before the first-launch notice was seen or somebody signed in. */
const startUpdates = () => {
  clearTimeout(waiting)
  const allowed =
    systemInfo().platform !== 'ios' || storage.get('onceIOSModal') || storage.get('uid')
  if (allowed) void updateFlow()
  else waiting = setTimeout(startUpdates, 1500)
}

/** Every start and every return to the foreground. */
export const show = () => {
  readDeepLink()
  if (storage.get('uid')) void reportOverMedal()
  setTimeout(closeSplash, 2000)
  // After the first screen.
  setTimeout(startUpdates)
}

/** A link that was not acted upon is dropped. */
export const hide = () => useGame().setAppOpenZoomId('')
