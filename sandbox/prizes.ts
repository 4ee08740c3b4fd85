import type { BonusNoticeItem } from '../src/records'
import { gifts, putInBag } from './gifts'
import { type Player, Refusal } from './world'

interface Prize {
  readonly player: Player
  readonly giftId: number
  readonly count: number
}

const unclaimed = new Map<number, Prize>()
let lastId = 0

/** A gift that reaches the bag when the player claims it. */
export function offerPrize(
  player: Player,
  title: string,
  giftId: number,
  count: number,
): BonusNoticeItem {
  const id = ++lastId
  unclaimed.set(id, { player, giftId, count })
  const name = gifts().find(({ gift_id }) => gift_id === giftId)?.name ?? ''
  return { id, bonus_title: title, bonus_list: [`${name} ×${count}`] }
}

export function claimPrize(player: Player, id: number): void {
  const prize = unclaimed.get(id)
  if (prize?.player !== player) throw new Refusal(500, '奖品已领取')
  unclaimed.delete(id)
  putInBag(player, prize.giftId, prize.count)
}
