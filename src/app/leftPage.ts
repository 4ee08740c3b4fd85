import { onAppHide, onAppShow, openPages, storage } from '@/kit'
import { linkedRoom, restoreLink } from '@/room/entry/roomLink'
import { useGame } from '@/store'
import type { LeftPage } from '@/store/stored'

const roomPage = /^\/pages\/affair\/game[A-Z]?\/game[A-Z]?\?/
/** Page for the SMS code. Not stored with a query, which contains a secret, e.g. for WeChat. */
const codePage = /^\/pages\/users\/login\/authCode$/
const newAccount = /^\/pages\/users\/login\/(authLogin|perfectInfo)/
const restoredPages = [roomPage, codePage, newAccount]

/** Longest absence after which the app opens the last page again, in ms. */
const maxAbsence = 10 * 60_000
/** A restored page that the player leaves within this time, in ms, isn't restored again. */
const earlyExitTime = 20_000

/** Compares the absolute difference, because the clock may have been set back. */
const isWithin = (ms: number, time: number) => Math.abs(Date.now() - time) < ms

/**
 * Restores a waiting link, and returns the page to open; "" for the first page. A newly tapped link
 * replaces a room. The code page isn't needed after the sign-in.
 */
const pageToRestore = ({ url, linked }: LeftPage) => {
  const hasLink = !!linkedRoom()
  restoreLink(linked)
  const isOver = codePage.test(url) ? !!storage.get('uid') : hasLink && roomPage.test(url)
  return isOver ? '' : url
}

/**
 * Returns the page that was open when the system ended the app in the background; "" if the player
 * loses nothing without it. From now on, stores the open page whenever the app is hidden.
 */
export const leftPage = () => {
  const noted = storage.get('leftPage')
  // Delete it at once: if the page doesn't work, the next start must not open it again.
  storage.remove('leftPage')
  const start = noted && isWithin(maxAbsence, noted.time) ? pageToRestore(noted) : ''
  const startTime = Date.now()

  /**
   * Whether the player wants to leave the page. Players also leave the code page to read the code,
   * perhaps twice, so that doesn't count.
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
