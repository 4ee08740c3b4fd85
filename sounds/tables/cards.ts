/*
 * Turns the card game's nine claims and three fixed announcements into sounds spoken by the
 * narrator.
 */
import { lines } from '../speech'

const claims = Object.fromEntries(
  ['一', '两', '三'].flatMap((count, index) =>
    [...'QKA'].map((card) => [`${index + 1}${card}`, `${count}张${card}！`]),
  ),
)

export const cardLines = lines('gamehMusic', {
  ...claims,
  game_start: '游戏开始。',
  zy: '我质疑！',
  pdsb: '轮到你了，请出牌。',
})
