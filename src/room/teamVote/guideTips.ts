import type { GuideTip } from '@/records'
import { useGame } from '@/store'

/** Shortest delay between receiving a tip and showing its card, in ms. */
const tipCardDelay = 1000

const sameTip = (a: Partial<GuideTip>) => (b: GuideTip) => `${a.gmsg_id}` === `${b.gmsg_id}`

const newTips = (known: readonly GuideTip[], guide: readonly GuideTip[]) => {
  const seen = known[0]?.gmsg_id === undefined ? -1 : guide.findIndex(sameTip(known[0]))
  return seen < 0 ? guide : guide.slice(0, seen)
}

const showNext = () => {
  const game = useGame()
  const tip = game.playerList[0]
  if (!tip || game.tipIsShow) return
  game.setTipObj(tip)
  game.setReadList(tip)
  game.setTipIsShow(true)
}

/** Stores the server's tips (newest first), and shows the next one that the player hasn't seen. */
export const takeGuideTips = (guide: readonly GuideTip[]) => {
  const game = useGame()
  if (game.gId !== '' || game.phase < 0) {
    // The player has just opened the room or come back to it: earlier tips count as seen.
    game.setTipList(guide)
    game.setgId('')
  }
  if (guide.length > game.tipList.length) {
    const unread = newTips(game.tipList, guide).filter((tip) => !game.readList.some(sameTip(tip)))
    game.setPlayerList(unread)
    game.setTipList(guide)
  }
  if (game.isFree('tipLock') && game.playerList.length) setTimeout(showNext, tipCardDelay)
}
