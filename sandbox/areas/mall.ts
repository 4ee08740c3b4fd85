/*
 * Handles orders, withdrawals, the exchange of wealth, the shop and the lists of past payments. A
 * purchase starts with `newOrder`; `verify` matches a receipt to that order and delivers it, and
 * `pay/activityresult` can then read its prizes. A withdrawal needs `identify` first and then the
 * end of the review, which the two share through `identities`. The handlers check amounts before
 * they change a player's assets.
 */
import type { Flag, PayOrderReply, PayVerifyReply, WithdrawalInfo } from '../../src/records'
import { addCharm } from '../accounts'
import { after, now } from '../clock'
import { bagFor, equip, goodsTypes, prepareOrder, shopFor } from '../goods'
import { dateText, donationsOf } from '../money/bills'
import { recharges } from '../money/items'
import { createOrder, deliverOrder, orderOf, paidOrders, sign } from '../money/orders'
import { receipts } from '../money/provider'
import { charge } from '../wallet'
import { type Call, withoutSignIn, type Player, Refusal, type Routes } from '../world'

/**
 * Lives in memory only, and the weak keys let an entry go together with its player. A status of 0
 * means that the review is still running, 1 that it is finished.
 */
const identities = new WeakMap<Player, WithdrawalInfo & { examineStatus: Flag }>()
const reviewTime = 60_000

/**
 * Keeps the first three and last two characters: `abcdefgh` becomes `abc***gh`. `Math.max` is
 * needed because `repeat` throws on a negative number, which a text shorter than five would give.
 */
const masked = (text: string) =>
  text.slice(0, 3) + '*'.repeat(Math.max(0, text.length - 5)) + text.slice(-2)

function newOrder({ params, player }: Call): PayOrderReply {
  const { id } = createOrder(player, Number(params.itemId))
  // The order exists by now, whatever the way of paying; `pType` only selects the extra data in
  // the reply. A missing or unknown value ends in the `weixin` form.
  if (params.pType === '1') return { orderId: id }
  if (params.pType === '2') return { orderId: id, ali: { order: id, sign: sign(id) } }
  return {
    orderId: id,
    weixin: {
      appId: 'wx-sandbox',
      nonceStr: id.slice(0, 8),
      packageName: 'Sign=WXPay',
      partnerId: '1900000001',
      prepayId: id,
      timeStamp: `${Math.floor(Date.now() / 1000)}`,
      sign: sign(id),
    },
  }
}

/** Delivers a purchase from Apple. A repeated request succeeds, too, but delivers nothing more. */
function verify({ params, player }: Call): PayVerifyReply {
  const bought = receipts.get(params.receipt ?? '')
  const paid = orderOf(params.orderId)
  // The receipt must name this very order and its product. An unknown receipt leaves `bought`
  // undefined, which already fails the first comparison.
  if (bought?.orderId !== paid.id || bought.productId !== paid.item.productId)
    throw new Refusal(500, '支付凭证无效')
  deliverOrder(paid)
  const { coinNum, goldCoinNum, charmNum } = paid.player.record.userAsset
  // The order may belong to another account than the one signed in. It is delivered all the same,
  // but the reply then omits the balances.
  return paid.player === player ? { userAsset: { coinNum, goldCoinNum, charmNum } } : {}
}

/** Returns the age in whole years. An identity number contains the date of birth. */
const age = (idCard: string) => {
  // Treats dates as numbers of the form yyyymmdd, so the year is the part above 10,000. One day
  // before a 34th birthday in the same month the difference is 339999, which rounds down to 33; on
  // the birthday it is 340000 and gives 34.
  const today = dateText(now()).slice(0, 10).replaceAll('-', '')
  return Math.floor((Number(today) - Number(idCard.slice(6, 14))) / 10_000)
}

function identify({ params, player }: Call): void {
  const { realName = '', idCard = '', telphone = '', alipayAcount = '' } = params
  const { startDate = '', endDate = '' } = params
  // The pattern also protects `age`, which reads eight characters from the first 17 and needs
  // digits there.
  if (!realName || !/^\d{17}[\dXx]$/.test(idCard) || !/^1\d{10}$/.test(telphone) || !alipayAcount)
    throw new Refusal(500, '提现信息不完整')
  // Compares texts, so the order is right only for dates of one fixed format with the year first.
  // Equal dates are refused, too.
  if (!(startDate < endDate)) throw new Refusal(500, '身份证有效期不正确')
  if (age(idCard) < 18 || age(idCard) > 55) throw new Refusal(500, '年龄需在18周岁-55周岁之间')
  const known = {
    realName,
    idCard,
    telphone,
    startDate,
    endDate,
    alipayAcount,
    examineStatus: 0 as Flag,
  }
  identities.set(player, known)
  // The timer changes this object, not whatever the map holds later. If the player submits again,
  // the new entry starts at 0 and waits for its own timer; the older timer can't approve it.
  after(reviewTime, () => (known.examineStatus = 1))
}

function withdraw({ params, player }: Call): void {
  const money = Number(params.money)
  const { userAsset } = player.record
  const cents = Math.round(money * 100)
  // The negated comparison also catches NaN, which `money < 50` would let through. Comparing the
  // rounded cents refuses more than two decimals: 50.123 becomes 5012 cents, and 50.12 differs
  // from it.
  if (!(money >= 50) || cents / 100 !== money) throw new Refusal(500, '最低可提现50人民币')
  // No identity and an unfinished review both give a falsy value here, hence the same refusal.
  if (!identities.get(player)?.examineStatus) throw new Refusal(500, '支付宝状态正在审核中')
  if (money * 2 > userAsset.wealthNum) throw new Refusal(500, '超出可提现金额')
  // Each unit of money costs two of wealth. Whole cents avoid the rounding errors of decimal
  // fractions: 150.3 less a withdrawal of 50.1 is 15030 - 10020 = 5010, so 50.1 remains.
  userAsset.wealthNum = (Math.round(userAsset.wealthNum * 100) - cents * 2) / 100
}

function exchange({ params, player }: Call): void {
  const wealth = Number(params.exchangeCount)
  const { userAsset } = player.record
  // Only even numbers pass, so half of the wealth is a whole number of gold coins: 10 wealth gives
  // 5 gold coins, and `addCharm` receives the full 10.
  if (!Number.isInteger(wealth) || wealth < 2 || wealth % 2) throw new Refusal(500, '请输入2的倍数')
  if (wealth > userAsset.wealthNum) throw new Refusal(500, '超出可兑换财富值')
  userAsset.wealthNum -= wealth
  userAsset.goldCoinNum += wealth / 2
  addCharm(player, wealth)
}

const page = <Row>(rows: readonly Row[], { params }: Call) => {
  // Here `pageNum` is the length of a page: 30 if missing or zero, and at most 100. With 65 rows
  // and a length of 30 there are 3 pages, and the last holds 5 rows.
  const length = Math.min(100, Number(params.pageNum) || 30)
  const from = length * (Math.max(1, Number(params.page) || 1) - 1)
  return { rows: rows.slice(from, from + length), totalPage: Math.ceil(rows.length / length) }
}

export const mall: Routes = {
  'pay/new': newOrder,
  'pay/apple/verify': verify,
  'pay/apple/abnormal': withoutSignIn(({ params }) =>
    console.log('payment problem:', params.error),
  ),
  'pay/activityresult': ({ params, player }) => {
    const paid = orderOf(params.orderId)
    // An order of another player gets the same answer as an unpaid one.
    if (paid.player !== player || !paid.paidAt) throw new Refusal(500, '订单未支付')
    return { extra: paid.prizes }
  },
  'mall/itemlist': ({ player }) => {
    // The numbers are masked in a copy made for the reply; the entry in `identities` keeps them
    // whole. Before `identify` has succeeded, `withdrawalInfo` is undefined.
    const identity = identities.get(player)
    return {
      itemList: {
        item: recharges.map(({ itemId, productId, name, price }, index) => ({
          itemId,
          productId,
          name,
          price,
          image: '/static/yellowDiamond.png',
          activityStr: index ? '' : '首充推荐',
        })),
      },
      haveWithdrawalInfo: identity ? 1 : 0,
      withdrawalInfo: identity && {
        ...identity,
        idCard: masked(identity.idCard),
        telphone: masked(identity.telphone),
      },
      user: { userAsset: player.record.userAsset },
    }
  },
  'mall/typelist': withoutSignIn(() => ({ typeList: goodsTypes })),
  'mall/shoplist': ({ player }) => ({ goodsList: shopFor(player) }),
  'mall/buy': ({ params, player }) => {
    const { goods_id, time_type, goods_count } = params
    const { price, deliver } = prepareOrder(
      player,
      Number(goods_id),
      Number(time_type),
      Number(goods_count),
    )
    // `deliver` is a separate step so that it can wait for the payment: if `charge` throws, it
    // never runs.
    charge(player, `goods ${[goods_id, time_type, goods_count].join()}`, price)
    deliver()
  },
  'u/userbag': ({ player }) => ({ bagList: bagFor(player) }),
  'u/userbagequip': ({ params, player }) =>
    equip(player, Number(params.goods_id), params.type === '1'),
  'u/withdrawalinfo': identify,
  'u/withdrawal': withdraw,
  'u/exchange': exchange,
  'fl/chargerecord': (call) => ({
    chargeList: page(paidOrders(call.player), call).rows.map(({ id, item, paidAt }) => ({
      order_id: id,
      create_date: dateText(paidAt!),
      name: item.name,
      type: item.gold ? 1 : 2,
      buff_num: item.gold ?? 0,
    })),
  }),
  'fl/donaterecord': (call) => {
    const { rows, totalPage } = page(donationsOf(call.player, Number(call.params.type)), call)
    return { charmList: rows, totalPage, user: call.player.record }
  },
}
