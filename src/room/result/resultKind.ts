import type { Flag, GameOverRes } from '@/records'

export type Camp = 'good' | 'evil'

/** What a result tells of the player's own side; each family has its field. */
export type OwnSide = Pick<GameOverRes, 'gameResult' | 'bolSelfEvil' | 'bolSelfBad' | 'bolSelfRank'>

/** How one family of games tells its results. */
export interface ResultKind {
  /** Nothing while the record doesn't tell. */
  readonly winner: (gameResult: GameOverRes['gameResult']) => Camp | 'nobody' | undefined
  readonly isSelfEvil: (result: OwnSide) => Flag | undefined
  readonly role: (id: number) => {
    readonly name?: string
    /** on the own card */
    readonly card?: string
    /** beside a player in the table */
    readonly portrait?: string
    /** of the name in the table */
    readonly colour?: string
  }
  /** Nobody needs a card of his own: the table comes at once. */
  readonly skipsCard?: (result: GameOverRes) => boolean
  /** The best player of each camp may have a prize. */
  readonly hasPrize?: boolean

  // times in ms
  readonly cardTime: number
  /** Who gets no card sees the table after this time; nothing = there is no table. */
  readonly tablePause?: number
  readonly tableTime: number

  /** Nothing = the results can't be shared. */
  readonly share?: {
    readonly kind: string
    /** the game's name in the invitation */
    readonly game: string
    /** usage reports; without one the card has no button */
    readonly cardEvent?: string
    readonly tableEvent: string
  }
  /** The panels close without a sound. */
  readonly isSilent?: boolean
  /** They also click when they close by themselves. */
  readonly endsWithClick?: boolean
}
