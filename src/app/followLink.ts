import { hasRealName } from '@/account/accountStatus'
import { pageStack, storage, switchTab } from '@/kit'
import { isEntering } from '@/room/entry/useEntryLock'
import { allowSameLink, dropLink, linkedRoom } from '@/room/session/roomLink'
import { useGame } from '@/store'

/**
 * Opens the home tab, which enters the linked room. Does nothing if the player is signed out,
 * signing in, cropping a picture, in a room or entering one. Drops the link if no page is open yet,
 * or if the first page is `pages/affair/game/game`, a team-vote room.
 */
export const followLink = () => {
  const open = pageStack()
  if (!storage.get('uid') || open.some((page) => page.startsWith('pages/users/'))) return
  const [bottom] = open
  if (!bottom || bottom === 'pages/affair/game/game') dropLink()
  else if (linkedRoom() && !useGame().inGame && !isEntering())
    void switchTab('/pages/tabbar/index/index')
}

/**
 * Call when the app is hidden: drops a link that hasn't opened its room yet. A player without a
 * verified real name keeps the link: new players leave the app to read their SMS code.
 */
export const dropLinkOnHide = () => {
  if (!hasRealName()) return
  dropLink()
  if (isEntering()) allowSameLink()
}
