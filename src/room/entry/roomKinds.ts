import { type Id, RoomType } from '@/records'

/** Data that identifies a room and its page. Without `gId`, players join by the number `zId`. */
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
  /** Name of the game in usage events. */
  readonly mode: string
}

export const teamVote: RoomKind = { ...RoomType.teamVote, letter: '', mode: 'Tolvane' }

const roomKinds: readonly RoomKind[] = [
  teamVote,
  { ...RoomType.faceToFace, letter: 'F', mode: 'Tolvane(见面版)' },
  { ...RoomType.typed, letter: 'D', mode: 'Tolvane(文字局)' },
  { ...RoomType.typedAlias, letter: 'D', mode: 'Tolvane(文字局)' },
  { ...RoomType.lancelot, letter: 'G', mode: 'Tolvane(兰斯洛特)' },
  { ...RoomType.storyteller, letter: 'B', mode: 'Ostravel(真人说书)' },
  { ...RoomType.autoStoryteller, letter: 'C', mode: 'Ostravel(AI)' },
  { ...RoomType.party, letter: 'E', mode: '娱乐房' },
  { ...RoomType.cards, letter: 'H', mode: 'Morvanti' },
]

export const kindOf = ({ zType, gameType }: Partial<RoomAddress>) =>
  roomKinds.find((kind) => `${kind.zType}` === `${zType}` && `${kind.gameType}` === `${gameType}`)

/** Returns the game and variant of a room as a text for players, e.g. "Tolvane 见面版". */
export const gameName = (room: Partial<RoomAddress>) =>
  (kindOf(room) ?? teamVote).mode.replace(/\((.+)\)/, ' $1')

/** Returns a game's name in usage events. `letter` is the one in the path of its room pages. */
export const nameOf = (letter: string) =>
  (roomKinds.find((kind) => kind.letter === letter) ?? teamVote).mode

/** Returns the letter in a room page's path, e.g. "H"; "" for the team vote and unknown types. */
export const roomPageLetter = (gameType: Id, zType: Id) =>
  (kindOf({ zType, gameType }) ?? teamVote).letter

export const pageOf = (letter: string) => `/pages/affair/game${letter}/game${letter}`

/** Returns the path of the page that shows the room. */
export const roomPage = ({ gameType = 1, zType = 0 }: Partial<RoomAddress>) =>
  pageOf(roomPageLetter(gameType, zType))
