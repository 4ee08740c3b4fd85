import type { Flag, GameOverRes } from '@/records'

export type Camp = 'good' | 'evil'

/** Fields that show which camp won, the player's camp, or whether the player won a card game. */
export type OwnSide = Pick<GameOverRes, 'gameResult' | 'bolSelfEvil' | 'bolSelfBad' | 'bolSelfRank'>

/** Rules for the result card and the result table, for one game or several similar games. */
export interface ResultKind {
  /** Returns the winning camp, or "nobody"; undefined if the result doesn't contain a winner. */
  readonly winner: (gameResult: GameOverRes['gameResult']) => Camp | 'nobody' | undefined
  readonly isSelfEvil: (result: OwnSide) => Flag | undefined
  readonly role: (id: number) => {
    readonly name?: string
    /** Picture on the player's result card. */
    readonly card?: string
    /** Picture beside a player in the result table. */
    readonly portrait?: string
    /** Colour of the role's name in the result table. */
    readonly colour?: string
  }
  /** Whether to skip the player's result card: then the result table opens after `tablePause`. */
  readonly skipsCard?: (result: GameOverRes) => boolean
  /** Whether the best player of each camp can collect a prize. */
  readonly hasPrize?: boolean

  // `cardTime`, `tableTime`: times after which the result card and the result table close, in ms.
  readonly cardTime: number
  /** Delay before players who get no result card see the table, in ms; undefined = no table. */
  readonly tablePause?: number
  readonly tableTime: number

  /** Undefined = the results can't be shared. */
  readonly share?: {
    readonly kind: string
    /** Name of the game in the invitation. */
    readonly game: string
    /** Usage events. Without `cardEvent`, the result card has no button for sharing. */
    readonly cardEvent?: string
    readonly tableEvent: string
  }
  /** Whether the buttons of the card and the table are silent. */
  readonly isSilent?: boolean
  /** Whether a click sounds when the card or the table closes by itself. */
  readonly endsWithClick?: boolean
}
