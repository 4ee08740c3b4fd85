const joker = 'Joker'

/** Returns the picture of a card; without a code, the back of a card. */
export const cardPicture = (code?: string) =>
  `/static/static1/gameH/${code ? (code === joker ? 'joker' : code) : 'theCard'}.png`

/** Whether a card counts as the lucky card: jokers always do. */
export const isLuckyCard = (code: string, lucky: string | null) => code === lucky || code === joker

/** Returns the cards of `before` that `after` lacks, e.g. one K if `after` has one K fewer. */
export const removedCards = (before: readonly string[], after: readonly string[]) => {
  const left = [...after]
  return before.filter((code) => {
    const at = left.indexOf(code)
    if (at >= 0) left.splice(at, 1)
    return at < 0
  })
}
