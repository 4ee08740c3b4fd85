import { onAppHide, onAppShow, openPages, storage } from '@/kit'
import { linkedRoom, restoreLink } from '@/room/session/roomLink'
import { useGame } from '@/store'
import type { LeftPage } from '@/store/stored'

const roomPage = /^\/pages\/affair\/game[A-Z]?\/game[A-Z]?\?/
/** Page for the SMS code. Addresses with a query don't match: the query contains a secret. */
const codePage = /^\/pages\/users\/login\/authCode$/
const newAccount = /^\/pages\/users\/login\/(authLogin|perfectInfo)/
const restoredPages = [roomPage, codePage, newAccount]

/** Longest absence after which the app opens the last page again, in ms. */
const maxAbsence = 10 * 60_000
/** Time in ms. If the player leaves the restored page earlier, it normally isn't restored again. */
const earlyExitTime = 20_000

/** Whether `time` is less than `ms` before or after now: the clock may have been set back. */
const isWithin = (ms: number, time: number) => Math.abs(Date.now() - time) < ms

/**
 * Returns the stored page if it should be opened again; otherwise "" (the normal first page). A
 * room isn't opened again if the player has just tapped a link. The page for the SMS code isn't
 * opened again if the player is signed in. Also restores a tapped link that the app hadn't followed
 * yet.
 */
const pageToRestore = ({ url, linked }: LeftPage) => {
  const hasLink = !!linkedRoom()
  restoreLink(linked)
  const isOver = codePage.test(url) ? !!storage.get('uid') : hasLink && roomPage.test(url)
  return isOver ? '' : url
}

/**
 * Returns the room or sign-in page that was open when the system ended the app in the background;
 * "" if the app should open its normal first page, e.g. after more than 10 minutes. From this call
 * on, such a page is stored whenever the app is hidden.
 */
export const leftPage = () => {
  const noted = storage.get('leftPage')
  // Delete the stored page at once: if it crashes the app, the next start must not open it again.
  storage.remove('leftPage')
  const start = noted && isWithin(maxAbsence, noted.time) ? pageToRestore(noted) : ''
  const startTime = Date.now()

  /**
   * Whether the player leaves the page on purpose: by leaving the room, or by leaving the app soon
   * after the page was restored. The page for the SMS code is an exception: players leave the app
   * to read the code.
   */
  const isLeavingOnPurpose = (url: string) =>
    useGame().exiting ||
    (url === start && !codePage.test(url) && isWithin(earlyExitTime, startTime))

  onAppHide(() => {
    const url = openPages
      .map((page) => page.url)
      .find((it) => restoredPages.some((kind) => kind.test(it)))
    const linked = linkedRoom()
    if (!url && !linked) return
    storage.set('leftPage', {
      url: url && !isLeavingOnPurpose(url) ? url : '',
      time: Date.now(),
      linked,
    })
  })
  onAppShow(() => storage.remove('leftPage'))
  return start
}
