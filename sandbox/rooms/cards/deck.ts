import { type Random, shuffled } from '../chance'

export const faces = ['Q', 'K', 'A'] as const
const joker = 'Joker'
const ofEachFace = 6
const jokers = 2

const handSize = 5
export const maxCardsPerPlay = 3

const deck = [
  ...faces.flatMap((face) => Array<string>(ofEachFace).fill(face)),
  ...Array<string>(jokers).fill(joker),
]

/** Whether a card is the lucky card of the round; a joker always counts as one. */
export const isLuckyCard = (card: string, lucky: string) => card === lucky || card === joker

/** Deals a hand to each seat. */
export const deal = (seats: readonly number[], random: Random) => {
  const cards = shuffled(deck, random)
  return new Map(seats.map((seat, i) => [seat, cards.slice(i * handSize, (i + 1) * handSize)]))
}

/** Returns the hand without the played cards; undefined if a played card isn't in the hand. */
export const without = (hand: readonly string[], played: readonly string[]) => {
  const left = [...hand]
  for (const card of played) {
    const at = left.indexOf(card)
    if (at < 0) return
    left.splice(at, 1)
  }
  return left
}
