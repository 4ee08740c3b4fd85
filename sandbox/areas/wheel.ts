import { randomInt } from 'node:crypto'
import { now } from '../clock'
import { gifts, putInBag } from '../gifts'
import { keptFor } from '../kept'
import { charge } from '../wallet'
import { type Player, Refusal, type Routes } from '../world'

/** Prizes by wheel segment; the weight is the chance, times five for the rare ones in a burst. */
const prizes = [
  { id: 1, gift: '玫瑰', count: 5, weight: 400 },
  { id: 2, gift: '麦酒', count: 3, weight: 300 },
  { id: 3, gift: '提灯', count: 1, weight: 200 },
  { id: 4, gift: '魔药', count: 1, weight: 70 },
  { id: 5, gift: '烟花', count: 1, weight: 25, isRare: true },
  { id: 6, gift: '王冠', count: 1, weight: 5, isRare: true },
] as const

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

/** The latest first. */
let winners: readonly Winner[] = [
  winnerOf('夜莺小姐', '王冠', 1),
  winnerOf('麦酒先生', '烟花', 2),
  winnerOf('月下独酌', '魔药', 1),
]

interface Luck {
  points: number
  burstUntil: number
}

const luckOf = keptFor<Player, Luck>(() => ({ points: 0, burstUntil: 0 }))

const shown = ({ points, burstUntil }: Luck) => ({
  rampageEndSec: Math.max(0, Math.ceil((burstUntil - now()) / 1000)),
  curRampagePoint: points,
})

function draw(isBurst: boolean): (typeof prizes)[number] {
  const weights = prizes.map((prize) => prize.weight * (isBurst && 'isRare' in prize ? 5 : 1))
  let rest = randomInt(weights.reduce((sum, weight) => sum + weight, 0))
  return prizes[weights.findIndex((weight) => (rest -= weight) < 0)] ?? prizes[0]
}

function addLuck(luck: Luck, points: number): void {
  if (now() < luck.burstUntil) return
  luck.points += points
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
    charge(player, tickets * ticketPrice)
    const luck = luckOf(player)
    const won = new Map<(typeof prizes)[number], number>()
    for (let ticket = 0; ticket < tickets; ticket += 1) {
      const prize = draw(now() < luck.burstUntil)
      won.set(prize, (won.get(prize) ?? 0) + prize.count)
      addLuck(luck, 1)
    }
    const catalogue = gifts()
    // The rarest prize leads: the wheel stops there.
    const rarestFirst = [...won].sort(([a], [b]) => b.id - a.id)
    const raffleList = rarestFirst.map(([prize, count]) => {
      const gift = catalogue.find(({ name }) => name === prize.gift)
      if (gift) putInBag(player, gift.gift_id, count)
      return { id: prize.id, thumb: gift?.pic_thumb ?? '', count }
    })
    const [[best, count]] = rarestFirst
    const winner = winnerOf(player.record.userBase.nickName, best.gift, count)
    winners = [winner, ...winners].slice(0, shownWinners)
    return { raffleList, ...shown(luck) }
  },
}
