import type { GiftCatalogItem, InviteReward, RewardItem } from '../../src/records'
import { accountOf } from '../accounts'
import { now } from '../clock'
import { gifts, putInBag } from '../gifts'
import { bindInviter, inviteCode, invitesOf } from '../invites'
import { medalWall } from '../medals'
import { otherPlayer } from '../people'
import { claimPrize, offerPrize } from '../prizes'
import { countAction, today } from '../progress'
import { site } from '../site'
import { type Call, withoutSignIn, type Player, Refusal, type Routes } from '../world'

const week = 7 * 24 * 3600_000

/** Day of each player's last check-in, and number of days checked in, from 1 to 7. */
const checkIns = new WeakMap<Player, { readonly day: string; readonly count: number }>()

/** Players who have completed all seven check-ins, the latest at the end. At first, only robots. */
const winners = new Set<Player>()
const shownWinners = 5

/** Call when a player gets the gifts of the seventh day. */
export function addCheckInWinner(player: Player): void {
  winners.delete(player)
  winners.add(player)
}

/** Returns the gifts for the seven days of check-ins: one a day, two on the last day. */
const giftsOfDays = () => {
  const presents = gifts().slice(0, 8)
  return presents.slice(0, 7).map((gift, day) => (day === 6 ? [gift, presents[7]] : [gift]))
}

const rewardItem = ({ pic_thumb, name }: GiftCatalogItem): RewardItem => ({
  relation_source: pic_thumb,
  relation_name: name,
})

export function checkInCard(player: Player): InviteReward {
  const days = giftsOfDays()
  const last = checkIns.get(player)
  // After seven days, the count starts again on the next day.
  const isOver = last?.count === 7 && last.day !== today()
  const signedDays = isOver ? 0 : (last?.count ?? 0)
  const pack = days.slice(0, 3).flat().map(rewardItem)
  return {
    signinList: Object.fromEntries(
      days.map((presents, day) => [day + 1, { bonus: presents.map(rewardItem) }]),
    ),
    getBonusCount: signedDays,
    surplusBonusCount: 7 - signedDays,
    getBonusPortrait: [...winners]
      .slice(-shownWinners)
      .map(({ record }) => record.userBase.cdnPortraitUrl),
    bonusList: pack,
    bonusData: [offerPrize(player, '新人注册', 2)],
  }
}

function bindInviteCode({ params, player }: Call): InviteReward {
  const account = accountOf(player)
  if (account.usedInviteCode || now() > account.registeredAt + week)
    throw new Refusal(500, '邀请码已失效')
  bindInviter(player, params.inviteCode)
  account.usedInviteCode = true
  return checkInCard(player)
}

/** Checks the player in and gives the gifts of the day, once a day. */
function checkInToday({ player }: Call): void {
  const day = today()
  const last = checkIns.get(player)
  if (last?.day === day) throw new Refusal(500, '今天已经签到过了')
  const count = (last?.count ?? 0) % 7
  checkIns.set(player, { day, count: count + 1 })
  if (count === 6) addCheckInWinner(player)
  for (const { gift_id } of giftsOfDays()[count]) putInBag(player, gift_id, 1)
}

const claim = ({ params, player }: Call): void => claimPrize(player, Number(params.id))

export const rewards: Routes = {
  'u/medallist': ({ params, player }) => ({
    medalList: medalWall(params.yUId ? otherPlayer(params.yUId) : player),
  }),
  'u/clearmedalnotice': () => undefined,
  'sys/fetchinvatecode': ({ player }) => ({
    invateCode: inviteCode(player),
    invateQRCode: player.record.userBase.inviteQrcode,
  }),
  'sys/fetchinvatelist': ({ player }) => invitesOf(player),
  'sys/qrcode': withoutSignIn(() => ({
    qrcodeList: [{ img: `${site.origin}/content/qr/group.png` }],
  })),
  'u/bindinvitecode': bindInviteCode,
  'u/signin': checkInToday,
  'u/receivebonus': claim,
  'u/receiveregbonus': claim,
  'sync/share': ({ player }) => countAction(player, 'share'),
}
