import type { Random } from '../chance'
import { isLuckyCard } from './deck'

export type CardMove =
  { readonly do: 'produce'; readonly cards: readonly string[] } | { readonly do: 'question' }

/** The game as seen by the player whose turn it is. Robots decide only by these data. */
export interface TableView {
  readonly hand: readonly string[]
  readonly lucky: string
  /** Number of cards in the last play of this round; 0 = nobody has played yet. */
  readonly claimed: number
  readonly hasAccusedCards: boolean
  /** Whether the player must challenge the last play, because nobody else has cards left. */
  readonly mustChallenge: boolean
}

const sorted = ({ hand, lucky }: TableView) => ({
  good: hand.filter((card) => isLuckyCard(card, lucky)),
  bad: hand.filter((card) => !isLuckyCard(card, lucky)),
})

const doubt = (view: TableView) =>
  0.1 * view.claimed + 0.08 * sorted(view).good.length + (view.hasAccusedCards ? 0 : 0.25)

export const decide = (view: TableView, random: Random): CardMove => {
  if (view.mustChallenge || (view.claimed && random() < doubt(view))) return { do: 'question' }
  const { good, bad } = sorted(view)
  const bluffs = !good.length || (bad.length > 0 && random() < 0.5)
  const two = random() < (bluffs ? 0.2 : 0.5)
  return { do: 'produce', cards: (bluffs ? bad : good).slice(0, two ? 2 : 1) }
}

/** Returns the move that is made for a player whose time has run out. */
export const timeoutMove = (view: TableView): CardMove => {
  if (view.mustChallenge) return { do: 'question' }
  const { good, bad } = sorted(view)
  return { do: 'produce', cards: [...good, ...bad].slice(0, 1) }
}
