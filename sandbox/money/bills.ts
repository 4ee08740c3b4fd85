import type { DonateRecord, GiftCatalogItem } from '../../src/records'
import { now } from '../clock'
import { charmsGiver } from '../gifts'
import type { Player } from '../world'

interface Donation {
  readonly id: number
  readonly date: string
  readonly from: Player
  readonly to: Player
  readonly gift: GiftCatalogItem
  readonly count: number
  readonly isBought: boolean
}

const donations: Donation[] = []

export const dateText = (time: number): string => new Date(time).toLocaleString('sv-SE')

/** Records a gift. If a bought gift costs gold diamonds, its price raises the receiver's wealth. */
export function recordGift(
  from: Player,
  to: Player,
  gift: GiftCatalogItem,
  count: number,
  isBought: boolean,
  at = now(),
): void {
  donations.unshift({
    id: donations.length + 1,
    date: dateText(at),
    from,
    to,
    gift,
    count,
    isBought,
  })
  if (isBought) to.record.userAsset.wealthNum += (gift.gold_coin_num ?? 0) * count
}

/**
 * Returns the player whose list shows the gift. `type` 1 = received gifts, 2 = given gifts, other
 * values = gifts that earned the player charm points.
 */
const ownerOf = ({ from, to, gift }: Donation, type: number) =>
  type === 2 || (type !== 1 && charmsGiver(gift)) ? from : to

export const donationsOf = (player: Player, type: number): DonateRecord[] =>
  donations
    .filter((donation) => ownerOf(donation, type) === player)
    .map(({ id, date, from, to, gift, count, isBought }) => ({
      donate_id: id,
      donate_date: date,
      show_user_name: (from === player ? to : from).record.userBase.nickName,
      gift_thumb: gift.pic_thumb,
      gift_name: gift.name,
      gift_num: count,
      charm_num: gift.charm_num * count,
      wealth_status: isBought && gift.gold_coin_num ? 1 : 0,
      gold_coin_num: (gift.gold_coin_num ?? 0) * count,
    }))
