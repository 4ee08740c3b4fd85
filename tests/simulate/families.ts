import type { RoomOptions } from '../../sandbox/rooms/room'

export interface Family {
  readonly zType: number
  readonly gameType: number
  /** completes the path of the room's page */
  readonly letter: string
  /** fewest and most robots at the table */
  readonly robots: readonly [number, number]
  /** Lines fly across the room; elsewhere they stand in its log. */
  readonly hasBarrage?: boolean
  readonly options?: Partial<RoomOptions>
}

export const families = {
  team: { zType: 0, gameType: 1, letter: '', robots: [4, 9], hasBarrage: true },
  typed: { zType: 0, gameType: 3, letter: 'D', robots: [4, 9] },
  face: { zType: 0, gameType: 2, letter: 'F', robots: [4, 9] },
  lancelot: { zType: 1, gameType: 1, letter: 'G', robots: [7, 9], hasBarrage: true },
  story: {
    zType: 2,
    gameType: 1,
    letter: 'B',
    robots: [5, 10],
    options: { hasRobotStoryteller: true },
  },
  auto: { zType: 2, gameType: 2, letter: 'C', robots: [6, 11] },
  cards: { zType: 3, gameType: 1, letter: 'H', robots: [1, 3], hasBarrage: true },
} satisfies Record<string, Family>

export type FamilyName = keyof typeof families

/** Where several people meet: also in a game whose story one of them tells, and at his party. */
export const gatherings = {
  ...families,
  told: { zType: 2, gameType: 1, letter: 'B', robots: [0, 0] },
  party: { zType: 2, gameType: 4, letter: 'E', robots: [0, 0], options: { residents: 2 } },
} satisfies Record<string, Family>

export type GatheringName = keyof typeof gatherings

/** What a room plays now: its host may turn it into another kind. */
export const familyOf = ({ kind }: { readonly kind: Pick<Family, 'zType' | 'gameType'> }) =>
  (Object.keys(gatherings) as GatheringName[]).find(
    (name) => gatherings[name].zType === kind.zType && gatherings[name].gameType === kind.gameType,
  )!
