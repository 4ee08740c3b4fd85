/*
 * Holds offered prizes in memory under rising ids until their owner claims them as time cards.
 */
import type { BonusNoticeItem } from '../src/records'
import { giveTimeCards } from './goods'
import { type Player, Refusal } from './world'

interface Prize {
  readonly player: Player
  readonly cards: number
}

const unclaimed = new Map<number, Prize>()
let lastId = 0

/** Offers the player cards for extra speaking time. The player gets them by `claimPrize`. */
export function offerPrize(player: Player, title: string, cards: number): BonusNoticeItem {
  const id = ++lastId
  unclaimed.set(id, { player, cards })
  return { id, bonus_title: title, bonus_list: [`加时卡 ×${cards}`] }
}

export function claimPrize(player: Player, id: number): void {
  const prize = unclaimed.get(id)
  // An id that is unknown, already claimed or offered to another player gets the same refusal.
  if (prize?.player !== player) throw new Refusal(500, '奖品已领取')
  // Once deleted, the id can't be claimed again.
  unclaimed.delete(id)
  giveTimeCards(player, prize.cards)
}
