import { type Id, RoomType } from '@/records'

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

export const teamVote: RoomKind = { ...RoomType.teamVote, letter: '', mode: 'Tolvane' }

const roomKinds: readonly RoomKind[] = [
  teamVote,
  { ...RoomType.faceToFace, letter: 'F', mode: 'Tolvane(见面版)' },
  { ...RoomType.typed, letter: 'D', mode: 'Tolvane(文字局)' },
  { ...RoomType.typedToo, letter: 'D', mode: 'Tolvane(文字局)' },
  { ...RoomType.lancelot, letter: 'G', mode: 'Tolvane(兰斯洛特)' },
  { ...RoomType.storyteller, letter: 'B', mode: 'Ostravel(真人说书)' },
  { ...RoomType.autoStoryteller, letter: 'C', mode: 'Ostravel(AI)' },
  { ...RoomType.party, letter: 'E', mode: '娱乐房' },
  { ...RoomType.cards, letter: 'H', mode: 'Morvanti' },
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
