import type { RoomOptions } from '../../sandbox/rooms/room'

export interface RoomType {
  readonly zType: number
  readonly gameType: number
  /** Last letter of the room page's path, e.g. "B" for `gameB`; "" for `game`. */
  readonly pageSuffix: string
  /** Lowest and highest number of robots in a game with one real player. */
  readonly robots: readonly [number, number]
  /** Whether players see messages as bullet comments; otherwise they are in the room's log. */
  readonly showsBulletComments?: boolean
  readonly options?: Partial<RoomOptions>
}

export const roomTypes = {
  team: { zType: 0, gameType: 1, pageSuffix: '', robots: [4, 9], showsBulletComments: true },
  typed: { zType: 0, gameType: 3, pageSuffix: 'D', robots: [4, 9] },
  face: { zType: 0, gameType: 2, pageSuffix: 'F', robots: [4, 9] },
  lancelot: { zType: 1, gameType: 1, pageSuffix: 'G', robots: [7, 9], showsBulletComments: true },
  story: {
    zType: 2,
    gameType: 1,
    pageSuffix: 'B',
    robots: [5, 10],
    options: { hasRobotStoryteller: true },
  },
  auto: { zType: 2, gameType: 2, pageSuffix: 'C', robots: [6, 11] },
  cards: { zType: 3, gameType: 1, pageSuffix: 'H', robots: [1, 3], showsBulletComments: true },
} satisfies Record<string, RoomType>

export type RoomTypeName = keyof typeof roomTypes

/** Room types for several real players. In the last two, one is storyteller or party host. */
export const groupRoomTypes = {
  ...roomTypes,
  realStoryteller: { zType: 2, gameType: 1, pageSuffix: 'B', robots: [0, 0] },
  party: { zType: 2, gameType: 4, pageSuffix: 'E', robots: [0, 0], options: { residents: 2 } },
} satisfies Record<string, RoomType>

export type GroupRoomTypeName = keyof typeof groupRoomTypes

/** Returns the current type of a room. Its host may have changed it. */
export const roomTypeOf = ({ kind }: { readonly kind: Pick<RoomType, 'zType' | 'gameType'> }) =>
  (Object.keys(groupRoomTypes) as GroupRoomTypeName[]).find(
    (name) =>
      groupRoomTypes[name].zType === kind.zType && groupRoomTypes[name].gameType === kind.gameType,
  )!
