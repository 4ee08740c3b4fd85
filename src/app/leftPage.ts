import { onAppHide, onAppShow, openPages, storage } from '@/kit'
import { linkedRoom, restoreLink } from '@/room/entry/roomLink'
import { useGame } from '@/store'
import type { LeftPage } from '@/store/stored'

const roomPage = /^\/pages\/affair\/game[A-Z]?\/game[A-Z]?\?/
/** Not with a query: that is the secret of another identity, to which the number will be bound. */
const codePage = /^\/pages\/users\/login\/authCode$/
const newAccount = /^\/pages\/users\/login\/(authLogin|perfectInfo)/
const restoredPages = [roomPage, codePage, newAccount]

/** Who comes back later wants something else. ms */
const maxAbsence = 10 * 60_000
/** Who leaves a page so soon after he was brought back to it may be getting out of what doesn't work. ms */
const earlyExitTime = 20_000

/** A clock may have been set back. */
const isWithin = (ms: number, time: number) => Math.abs(Date.now() - time) < ms

/** Where this start leads. Its link comes before a room, and waits for a sign-in. */
const pageToRestore = ({ url, linked }: LeftPage) => {
  const hasLink = !!linkedRoom()
  restoreLink(linked)
  const isOver = codePage.test(url) ? !!storage.get('uid') : hasLink && roomPage.test(url)
  return isOver ? '' : url
}

/**
 * A phone that is short of memory ends the app while the player looks at another one. Gives the page that
 * he had open then, if he would lose something with it, and notes it from now on.
 */
export const leftPage = () => {
  const noted = storage.get('leftPage')
  // Whatever happens on that page, the next start is free of it.
  storage.remove('leftPage')
  const start = noted && isWithin(maxAbsence, noted.time) ? pageToRestore(noted) : ''
  const startTime = Date.now()

  /** The code page has an arrow that leads out, and a code may have to be read twice. */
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
