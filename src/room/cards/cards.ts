const joker = 'Joker'

/** The picture of a card; without a code, its back. */
export const cardPicture = (code?: string) =>
  `/static/static1/gameH/${code ? (code === joker ? 'joker' : code) : 'theCard'}.png`

/** A joker counts as the lucky card. */
export const isLuckyCard = (code: string, lucky: string | null) => code === lucky || code === joker

/** What `before` holds more than `after`, card by card. */
export const removedCards = (before: readonly string[], after: readonly string[]) => {
  const left = [...after]
  return before.filter((code) => {
    const at = left.indexOf(code)
    if (at >= 0) left.splice(at, 1)
    return at < 0
  })
}
