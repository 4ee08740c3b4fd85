import { hasRealName } from '@/account/accountStatus'
import { forgetLaunchArguments, launchArguments, pageStack, storage, switchTab } from '@/kit'
import { type Id, sameId } from '@/records'
import { useGame } from '@/store'
import { isEntering } from './useEntering'

/** The room of the link that waits to be followed. */
export const linkedRoom = () => useGame().appOpenZoomId

const digits = /^\d+$/

/**
 * Takes up a link on which the player has tapped. Its stamp `t` lets it open its room only once while the
 * app runs; one without a stamp opens nothing.
 */
export const readLink = () => {
  const game = useGame()
  const text = launchArguments()
  const pairs = (text.split('?')[1] ?? text).split('&').map((pair) => pair.split('='))
  const { roomId = '', t = '' } = Object.fromEntries(pairs) as Record<string, string | undefined>
  if (digits.test(roomId) && digits.test(t) && Number(t) !== Number(game.appOldOpenZoomId)) {
    game.setAppOpenZoomId(Number(roomId))
    game.setAppOldOpenZoomId(Number(t))
  } else if (!linkedRoom()) forgetLaunchArguments()
}

const clear = () => {
  // Unless one waits, the text is that of a link which nobody has read yet.
  if (!linkedRoom()) return
  useGame().setAppOpenZoomId('')
  // A reload must not bring it back.
  forgetLaunchArguments()
}

/**
 * Leads to the home tab, which opens the room of a link once the player has made his profile. Nobody is
 * taken there out of his game, or on his way into a room.
 */
export const followLink = () => {
  const open = pageStack()
  if (!storage.get('uid') || open.some((page) => page.startsWith('pages/users/'))) return
  const [bottom] = open
  if (!bottom || bottom === 'pages/affair/game/game') dropLink()
  else if (linkedRoom() && !useGame().inGame && !isEntering())
    void switchTab('/pages/tabbar/index/index')
}

/** A link to this room has been followed. */
export const endLink = (zId: Id) => {
  if (sameId(linkedRoom(), zId)) clear()
}

/** The link that was followed last counts when he taps on it again, unless a newer one waits. */
export const freeLink = () => {
  if (!linkedRoom()) useGame().setAppOldOpenZoomId('')
}

/** Nobody follows the link that waits; it counts when he taps on it again. */
export const dropLink = () => {
  if (!linkedRoom()) return
  clear()
  freeLink()
}

/**
 * The player looks at another app: a link that has not led into its room yet is dropped. But not under a
 * new player: he leaves the app to read his code, and the link waits until he may enter its room.
 */
export const dropLinkOnHide = () => {
  if (!hasRealName()) return
  dropLink()
  if (isEntering()) freeLink()
}

/** A link to this room waited when the phone ended the app. One that has started it anew comes first. */
export const restoreLink = (zId: Id) => {
  if (!linkedRoom()) useGame().setAppOpenZoomId(zId)
}
