import type { Id } from '@/records'

/** What finds a room and its page; without a `gId` the room is known by its number alone. */
export interface RoomAddress {
  readonly gId?: Id
  readonly zId: Id
  readonly zType?: Id
  readonly gameType?: Id
}

export interface RoomKind {
  readonly zType: number
  readonly gameType: number
  readonly letter: string
  /** the name of the game in usage events */
  readonly mode: string
}

const kind = (zType: number, gameType: number, letter: string, mode: string): RoomKind => ({
  zType,
  gameType,
  letter,
  mode,
})

export const teamVote = kind(0, 1, '', 'Tolvane')

const roomKinds = [
  teamVote,
  kind(0, 2, 'F', 'Tolvane(见面版)'),
  kind(0, 3, 'D', 'Tolvane(文字局)'),
  kind(0, 4, 'D', 'Tolvane(文字局)'),
  kind(1, 1, 'G', 'Tolvane(兰斯洛特)'),
  kind(2, 1, 'B', 'Ostravel(真人说书)'),
  kind(2, 2, 'C', 'Ostravel(AI)'),
  kind(2, 4, 'E', '娱乐房'),
  kind(3, 1, 'H', 'Morvanti'),
]

export const kindOf = ({ zType, gameType }: Partial<RoomAddress>) =>
  roomKinds.find((kind) => `${kind.zType}` === `${zType}` && `${kind.gameType}` === `${gameType}`)

/** What a room plays, for people who look for one: the game and its variant. */
export const gameName = (room: Partial<RoomAddress>) =>
  (kindOf(room) ?? teamVote).mode.replace(/\((.+)\)/, ' $1')

/** The name of the game whose rooms have this letter, in usage events. */
export const nameOf = (letter: string) =>
  (roomKinds.find((kind) => kind.letter === letter) ?? teamVote).mode

/** The letter that completes a room page's path. */
export const roomPageLetter = (gameType: Id, zType: Id) =>
  (kindOf({ zType, gameType }) ?? teamVote).letter

export const pageOf = (letter: string) => `/pages/affair/game${letter}/game${letter}`

/** The page on which a room shows. */
export const roomPage = ({ gameType = 1, zType = 0 }: Partial<RoomAddress>) =>
  pageOf(roomPageLetter(gameType, zType))
