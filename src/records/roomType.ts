/** Room types, with the `zType` and `gameType` that stand for them. */
export const RoomType = {
  teamVote: { zType: 0, gameType: 1 },
  faceToFace: { zType: 0, gameType: 2 },
  typed: { zType: 0, gameType: 3 },
  /** Also rooms in which players type instead of speaking: the same game as `typed`. */
  typedAlias: { zType: 0, gameType: 4 },
  lancelot: { zType: 1, gameType: 1 },
  storyteller: { zType: 2, gameType: 1 },
  autoStoryteller: { zType: 2, gameType: 2 },
  party: { zType: 2, gameType: 4 },
  cards: { zType: 3, gameType: 1 },
} as const
