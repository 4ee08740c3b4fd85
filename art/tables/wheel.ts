/*
 * Draws a prize wheel and the table of its odds, both from `prizes`, so names and icons agree in
 * the two pictures. The percentages are only printed: nothing here computes with them, so a
 * changed chance must be entered by hand, and each column should still add up to 100.
 */
import { amber, gold, leaf, lilac, line, night, paper, rose, sky, steel, white } from '../palette'
import { prizeWheel, wheelSector } from '../shapes'
import { box, edge, icon, paint, path, sheet, text, type Picture } from '../svg'

/** Prizes of the wheel, anticlockwise. `chance`: of winning normally; `burst`: in a lucky burst. */
const prizes = [
  { name: '玫瑰 ×5', icon: 'rose', hue: rose, chance: '40%', burst: '35.7%' },
  { name: '麦酒 ×3', icon: 'beer-stein', hue: amber, chance: '30%', burst: '26.8%' },
  { name: '提灯', icon: 'lantern-flame', hue: gold, chance: '20%', burst: '17.9%' },
  { name: '王冠', icon: 'queen-crown', hue: gold, chance: '0.5%', burst: '2.2%' },
  { name: '魔药', icon: 'round-potion', hue: leaf, chance: '7%', burst: '6.2%' },
  { name: '烟花', icon: 'firework-rocket', hue: sky, chance: '2.5%', burst: '11.2%' },
]
/**
 * The two grounds alternate. This needs an even number of prizes, or the last sector would have
 * the same ground as the first one beside it.
 */
const grounds = [paper, { ...lilac, light: lilac.main, main: lilac.deep }]

/**
 * The 6 is the number of sectors and must match the length of `prizes`. The label drops the amount
 * after the space: '玫瑰 ×5' becomes '玫瑰'.
 */
const wheel = prizes.map(
  (prize, index) =>
    wheelSector(6, paint('v', grounds[index % 2].light, grounds[index % 2].main), gold.dark) +
    icon(prize.icon, 300, 150, 100, line, edge(line, 34)) +
    icon(prize.icon, 300, 150, 100, paint('v', prize.hue.light, prize.hue.main)) +
    text(prize.name.split(' ')[0], 300, 72, 30, {
      fill: index % 2 ? white : paper.ink,
      edge: line,
    }),
)

const columns = [150, 330, 500]
/**
 * Row 0 holds the headings at y = 45, and the prize with index 0 is in row 1 at 115, the same
 * height as its icon. More cells than `columns` has entries would get no x.
 */
const row = (index: number, cells: readonly string[], fill: string) =>
  cells
    .map((cell, column) => text(cell, columns[column], 45 + 70 * index, 28, { fill, edge: line }))
    .join('')

/**
 * `prizes` runs anticlockwise, so the sectors are passed on in reverse, except the first, which
 * keeps its place. `slice` makes a copy, so `reverse` leaves `wheel` as it is.
 */
export const luckyWheel: Picture[] = [
  {
    path: 'static1/game/lottery_wheel.png',
    width: 600,
    height: 600,
    svg: sheet(600, 600, prizeWheel([wheel[0], ...wheel.slice(1).reverse()], gold, '#ff8a5c')),
  },
  {
    path: 'static1/game/lottery_odds.png',
    width: 600,
    height: 510,
    svg: sheet(
      600,
      510,
      box(2, 2, 596, 506, 28, night.plum, edge(gold.deep, 4)) +
        path('M2 80V30A28 28 0 0 1 30 2H570A28 28 0 0 1 598 30V80Z', night.indigo) +
        row(0, ['奖品', '平时', '幸运值爆发'], gold.main) +
        prizes
          .map(
            (prize, index) =>
              icon(prize.icon, 50, 115 + 70 * index, 44, prize.hue.main) +
              row(index + 1, [prize.name, prize.chance, prize.burst], steel.light),
          )
          .join(''),
    ),
  },
]
