/*
 * Lists the gifts and a player's bag, and sends gifts in batches. A batch is parsed by
 * `readBatch`, each entry becomes a checked `Send`, and receivers and bag contents are tested
 * before `charge` runs. Only then do the bag, charm, records and messages change, so a refused
 * batch leaves nothing half sent. The sender is identified by the first entry, and `readEntry`
 * holds the other entries to the same key.
 */
import type { GiftCatalogItem } from '../../src/records'
import { accountOf, addCharm } from '../accounts'
import { expectGiftMessage, bagOf, charmsGiver, gifts, putInBag } from '../gifts'
import { awardMedal } from '../medals'
import { recordGift } from '../money/bills'
import { otherPlayer } from '../people'
import { countAction } from '../progress'
import { charge } from '../wallet'
import { withoutSignIn, type Player, Refusal, rooms, type Routes, signedIn } from '../world'

/** Gifts of the same sort for one player. Numbers may arrive as texts. */
interface Entry {
  /**
   * Must equal the sender's own key in every entry, or `readEntry` refuses the batch.
   */
  readonly uId: string
  readonly yUId: number | string
  readonly gId: number | string
  readonly giftId: number | string
  readonly giftCount: number | string
  /**
   * 2 takes the gift from the sender's bag; with another value the gift is bought.
   */
  readonly giftType: number | string
}

interface Send {
  readonly gift: GiftCatalogItem
  readonly count: number
  /**
   * The room, or 0 outside a room. It decides how the receiver is checked and whether
   * `rooms.showGift` or `expectGiftMessage` is called.
   */
  readonly gId: number
  readonly fromBag: boolean
  readonly to: Player
}

/**
 * Guarantees a non-empty array of objects, no more: the cast proves nothing about the fields,
 * which `readEntry` checks. A wrong shape and broken JSON end in the same refusal.
 */
function readBatch(text = ''): Entry[] {
  try {
    const batch: unknown = JSON.parse(text)
    if (
      Array.isArray(batch) &&
      batch.length &&
      batch.every((entry) => entry && typeof entry === 'object')
    )
      return batch as Entry[]
  } catch {
    // The text isn't JSON: refuse it below.
  }
  throw new Refusal(500, '送礼失败')
}

function readEntry(entry: Entry, sender: Player): Send {
  const gift = gifts().find(({ gift_id }) => gift_id === Number(entry.giftId))
  const count = Number(entry.giftCount)
  // A count must be a whole number from 1 to 99,999. NaN and fractions fail `isInteger`. A
  // negative count would lower the price and, for a gift from the bag, add to the bag.
  if (entry.uId !== sender.uId || !gift || !Number.isInteger(count) || count < 1 || count > 99_999)
    throw new Refusal(500, '送礼失败')
  return {
    gift,
    count,
    gId: Number(entry.gId) || 0,
    fromBag: Number(entry.giftType) === 2,
    to: otherPlayer(String(entry.yUId)),
  }
}

function checkBag(player: Player, sends: readonly Send[]): void {
  // Subtracts from a copy, so the real bag stays unchanged if a gift runs short. The running
  // remainder also covers repeated gifts: with 5 in the bag, two entries of 3 leave 2 and then -1,
  // and are refused, though each would pass alone.
  const left = new Map(bagOf(player))
  for (const { gift, count } of sends) {
    left.set(gift.gift_id, (left.get(gift.gift_id) ?? 0) - count)
    if ((left.get(gift.gift_id) ?? 0) < 0) throw new Refusal(500, '背包中的礼物不足')
  }
}

/**
 * Adds price times count in one currency. An empty list gives 0, so a batch taken wholly from the
 * bag costs nothing.
 */
const total = (sends: readonly Send[], price: 'coin_num' | 'gold_coin_num'): number =>
  sends.reduce((sum, { gift, count }) => sum + gift[price] * count, 0)

/** Call before the sender pays. Refuses a gift that can't reach its receiver. */
function checkReceiver(sender: Player, { to, gId }: Send): void {
  // Outside a room, the receiver's block list decides. Inside one, both players must be present,
  // and the block list isn't consulted.
  if (!gId) {
    if (accountOf(to).blocked.has(sender)) throw new Refusal(500, '对方暂时无法收到你的礼物')
    return
  }
  if (!rooms.isThere(sender, gId)) throw new Refusal(500, '你已离开房间')
  if (!rooms.isThere(to, gId)) throw new Refusal(500, '对方已离开房间')
}

const balance = ({ record }: Player) => ({
  coinNum: record.userAsset.coinNum,
  goldCoinNum: record.userAsset.goldCoinNum,
})

/** Sends all gifts of a batch, or refuses all of them. */
function sendBatch(sender: Player, batch: readonly Entry[]): void {
  if (accountOf(sender).youngPass) throw new Refusal(500, '青少年模式下无法使用充值送礼功能')
  const sends = batch.map((entry) => readEntry(entry, sender))
  for (const send of sends) checkReceiver(sender, send)
  const bought = sends.filter(({ fromBag }) => !fromBag)
  const owned = sends.filter(({ fromBag }) => fromBag)
  checkBag(sender, owned)
  // Describes the purchase by the complete batch, so batches with different gifts, counts or
  // receivers give different texts.
  const what = `gifts ${JSON.stringify(batch)}`
  charge(sender, what, total(bought, 'coin_num'), total(bought, 'gold_coin_num'))
  for (const { gift, count, gId, fromBag, to } of sends) {
    // A negative number takes gifts out. `checkBag` has already made sure that the bag holds
    // enough for the whole batch.
    if (fromBag) putInBag(sender, gift.gift_id, -count)
    // `charmsGiver` picks out the gifts whose charm goes to the sender instead of the receiver.
    addCharm(charmsGiver(gift) ? sender : to, gift.charm_num * count)
    recordGift(sender, to, gift, count, !fromBag)
    if (gId) rooms.showGift(gId, { from: sender, to, gift, count })
    else expectGiftMessage(sender, to, gift.gift_id, count)
  }
  // The medal counts pieces, while the action below counts entries: two entries with 3 and 5 gifts
  // add 8 here and 2 there.
  awardMedal(
    sender,
    2,
    sends.reduce((sum, { count }) => sum + count, 0),
  )
  countAction(sender, 'gift', sends.length)
}

export const giftCalls: Routes = {
  'sys/giftlist': ({ player }) => ({
    giftList: gifts(),
    user: { userAsset: player.record.userAsset },
  }),

  'u/usergiftbag': ({ player }) => ({
    giftList: gifts()
      .map((gift) => ({
        ...gift,
        surplus_num: bagOf(player).get(gift.gift_id) ?? 0,
        time_show: '永久',
      }))
      .filter(({ surplus_num }) => surplus_num > 0),
  }),

  // Check the sender here: `router.ts` doesn't find the account key inside the list of gifts.
  'g/sgift': withoutSignIn(({ params }) => {
    const batch = readBatch(params.giftArr)
    const sender = signedIn(batch[0]?.uId)
    sendBatch(sender, batch)
    return balance(sender)
  }),
}
