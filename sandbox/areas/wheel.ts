/*
 * Sells draws from a weighted list of prizes and keeps each player's progress towards a burst, the
 * time in which rare prizes are more likely. A request is paid first, then drawn ticket by ticket,
 * and only then are the summed prizes handed out. The list of winners is shared by all players
 * and, like the luck, is held in memory.
 */
import { now } from '../clock'
import { weightedRandom } from '../weightedRandom'
import { giveGifts, thumbOf } from '../gifts'
import { weakMemoize } from '../weakMemoize'
import { charge } from '../wallet'
import { type Player, Refusal, type Routes } from '../world'

interface Prize {
  readonly id: number
  readonly gift: string
  readonly count: number
  readonly weight: number
  readonly isRare?: boolean
}

/**
 * Prizes of the wheel. After every 300 draws of a player, the rare prizes have five times their
 * `weight` for that player, for 3 minutes. Draws in these minutes don't count towards the next 300.
 */
const prizes: readonly Prize[] = [
  { id: 1, gift: '玫瑰', count: 5, weight: 400 },
  { id: 2, gift: '麦酒', count: 3, weight: 300 },
  { id: 3, gift: '提灯', count: 1, weight: 200 },
  { id: 4, gift: '魔药', count: 1, weight: 70 },
  { id: 5, gift: '烟花', count: 1, weight: 25, isRare: true },
  { id: 6, gift: '王冠', count: 1, weight: 5, isRare: true },
]

const ticketPrice = 10
const luckForBurst = 300
const burstTime = 180_000

interface Winner {
  readonly up: string
  readonly down: string
}

const winnerOf = (name: string, gift: string, count: number): Winner => ({
  up: `恭喜 ${name}`,
  down: `抽中 ${gift} ×${count}`,
})

const shownWinners = 10

/** Latest winners, newest first. */
let winners: readonly Winner[] = [
  winnerOf('夜莺小姐', '王冠', 1),
  winnerOf('麦酒先生', '烟花', 2),
  winnerOf('月下独酌', '魔药', 1),
]

interface Luck {
  points: number
  burstUntil: number
}

/**
 * `burstUntil` 0 lies in the past, so a new player starts without a burst.
 */
const luckOf = weakMemoize<Player, Luck>(() => ({ points: 0, burstUntil: 0 }))

const shown = ({ points, burstUntil }: Luck) => ({
  rampageEndSec: Math.max(0, Math.ceil((burstUntil - now()) / 1000)),
  curRampagePoint: points,
})

/**
 * Called after each draw. The 300th point is turned into the burst at once, so `points` stays
 * between 0 and 299.
 */
function addLuck(luck: Luck): void {
  if (now() < luck.burstUntil) return
  luck.points += 1
  if (luck.points < luckForBurst) return
  luck.points = 0
  luck.burstUntil = now() + burstTime
}

export const wheel: Routes = {
  'g/turntable': ({ player }) => ({
    ...shown(luckOf(player)),
    winList: winners,
  }),

  'g/raffle': ({ params, player }) => {
    const tickets = Number(params.raffle_nums)
    if (![1, 10, 100].includes(tickets)) throw new Refusal(500, '抽奖失败')
    // Comes before the draws, so that a charge that throws leaves luck and prizes untouched.
    charge(player, `wheel ${tickets}`, tickets * ticketPrice)
    const luck = luckOf(player)
    const won = new Map<Prize, number>()
    for (let ticket = 0; ticket < tickets; ticket += 1) {
      // Read again for each ticket, because a burst can start within one request. With 250 points
      // and 100 tickets, the 50th starts it and the other 50 get the higher weights. These raise
      // the rare share from 30 of 1000 to 150 of 1120.
      const rareness = now() < luck.burstUntil ? 5 : 1
      const prize = weightedRandom(prizes, ({ weight, isRare }) => weight * (isRare ? rareness : 1))
      won.set(prize, (won.get(prize) ?? 0) + prize.count)
      addLuck(luck)
    }
    // Put the rarest prize first, because the wheel stops at the first prize of the reply.
    const rarestFirst = [...won].sort(([a], [b]) => b.id - a.id)
    const raffleList = rarestFirst.map(([prize, count]) => {
      giveGifts(player, { [prize.gift]: count })
      return { id: prize.id, thumb: thumbOf(prize.gift), count }
    })
    // There is at least one ticket, so the list can't be empty. "Best" means the highest id, so
    // ids in `prizes` must rise with rarity.
    const [[best, count]] = rarestFirst
    const winner = winnerOf(player.record.userBase.nickName, best.gift, count)
    winners = [winner, ...winners].slice(0, shownWinners)
    return { raffleList, ...shown(luck) }
  },
}
