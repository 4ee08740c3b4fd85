import { type LoginNoticeItem, LoginNoticeType as Type } from '../../src/records'
import { accountOf } from '../accounts'
import { checkInCard } from '../areas/rewards'
import { firstTopUpFor } from './firstTopUp'
import { recordVisit } from './pass'
import { offerPrize } from '../prizes'
import { markRewardTaken, today } from '../progress'
import { onConnect, push } from '../sockets'
import { switches } from '../switches'
import type { Player } from '../world'

const lastNoticeDay = new WeakMap<Player, string>()

const passPage = '/pages/commonly/honorCheckIn/honorCheckIn'

/** Returns the notices for the first connection of the day. Offers depend on earlier purchases. */
function noticesFor(player: Player): LoginNoticeItem[] {
  const reward = { notice_type: Type.signInReward, notice_data: checkInCard(player) }
  // Show new players no offers: they should start with a game.
  if (accountOf(player).needsTutorial) return [reward]
  const topUp = firstTopUpFor(player)
  const offer = topUp && { notice_type: Type.firstTopUp, notice_data: topUp }
  if (accountOf(player).hasRecharged && !topUp?.buy_status)
    return [
      reward,
      { notice_type: Type.eventPass, notice_data: { link_url: passPage } },
      { notice_type: Type.joinGroup, notice_data: {} },
    ]
  return [reward, ...(offer ? [offer] : []), { notice_type: Type.newcomerGroup, notice_data: {} }]
}

/**
 * Send notices only at the first connection of a day, so that a reconnect doesn't open them again.
 * New players get the notices once their profile is complete.
 */
onConnect((player) => {
  recordVisit(player)
  if (!switches.loginNotices || !accountOf(player).profileComplete) return
  if (lastNoticeDay.get(player) === today()) return
  lastNoticeDay.set(player, today())
  if (accountOf(player).needsTutorial && markRewardTaken(player, 'registration'))
    push(player, { event: 'RegBonusNotice', content: [offerPrize(player, '新人注册', 2)] })
  for (const notice of noticesFor(player)) push(player, { event: 'LoginNotice', content: [notice] })
})
