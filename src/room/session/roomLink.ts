import { forgetLaunchArguments, launchArguments } from '@/kit'
import { type Id, sameId } from '@/records'
import { useGame } from '@/store'

/** Returns the number of the room that a tapped link still has to open; "" if there is none. */
export const linkedRoom = () => useGame().appOpenZoomId

const digits = /^\d+$/

/**
 * Stores the room of the tapped link. Ignores links without a time stamp `t`, and a link with the
 * same `t` as the last one: the app reads the last link again each time it is shown.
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
  // Keep the launch arguments if no link is waiting: they may contain a new, unread link.
  if (!linkedRoom()) return
  useGame().setAppOpenZoomId('')
  // Forget the launch arguments, too: otherwise, reloading the app would open the link again.
  forgetLaunchArguments()
}

/** Call when the player has entered or looked up this room: drops a tapped link to it. */
export const endLink = (zId: Id) => {
  if (sameId(linkedRoom(), zId)) clear()
}

/** Lets the player use the last link again by tapping it, unless a newer link waits. */
export const allowSameLink = () => {
  if (!linkedRoom()) useGame().setAppOldOpenZoomId('')
}

/** Drops the waiting link. It works again if the player taps it again. */
export const dropLink = () => {
  if (!linkedRoom()) return
  clear()
  allowSameLink()
}

/** Restores a link that was waiting when the phone ended the app, unless a newer link waits. */
export const restoreLink = (zId: Id) => {
  if (!linkedRoom()) useGame().setAppOpenZoomId(zId)
}
