import { now } from '../clock'
import { offerPrize } from '../prizes'
import { countAction, doneToday } from '../progress'
import { push } from '../sockets'
import type { Player } from '../world'

const gamesToPlay = 3

/** Whether the tournament is open: Saturdays and Sundays from 19:00 to 22:00. */
const isOpen = () => {
  const time = new Date(now())
  const [day, hour] = [time.getDay(), time.getHours()]
  return (day === 6 || day === 0) && hour >= 19 && hour < 22
}

/** Call after each finished game. A player's third game in a tournament evening wins a prize. */
export function countForTournament(player: Player): void {
  if (!isOpen()) return
  countAction(player, 'tournament')
  if (doneToday(player, 'tournament') !== gamesToPlay) return
  const prize = offerPrize(player, '周末奖金赛', 5)
  push(player, { event: 'BonusNotice', content: [prize] })
}
