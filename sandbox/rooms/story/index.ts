/*
 * Sets up two kinds of Ostravel room: one led by a storyteller, and one led by the server. Each
 * kind gives its paths, events and standing rooms, and a table of moves that turns the string
 * parameters of a request into a typed move for the game that `newGame` creates. Both tables share
 * the conversions for votes and boards. Only the storyteller kind has a `step`, which sends out
 * the status when its game has news.
 */
import type { StorytellerStatus } from '../../../src/records'
import { wholeNumber } from '../calls'
import type { RoomKind } from '../kind'
import { statusFor } from '../status'
import { flag } from '../zroom'
import { AutoGame, type AutoMove } from './autoGame'
import { autoCalls, readBoard, storytellerCalls } from './calls'
import { canSpeak } from './roomNotes'
import { StorytellerGame, type StorytellerMove } from './storytellerGame'

const path = 'api/v1/ostravelgame'
const events = {
  giftEvent: 'OstravelGameMsgResponse',
  resultEvent: 'OstravelGameOverResponse',
} as const

type Params = Readonly<Record<string, string>>

/**
 * Only "1" is a yes; any other value, or none, is a no. Seat 0 passes the check because the string
 * "0" is truthy, while an absent or empty `ySeqId` leaves the seat undefined. Without `as const`,
 * `do` would widen to string and no longer fit the move types that the tables are checked against.
 */
const voteMove = ({ vote, ySeqId }: Params) => ({
  do: 'vote' as const,
  agrees: vote === '1',
  seat: ySeqId ? wholeNumber(ySeqId) : undefined,
})
const boardMove = ({ roleConfig, drunkardShowRoleId }: Params) => ({
  do: 'board' as const,
  board: readBoard(roleConfig),
  drunkShown: Number(drunkardShowRoleId),
})

const storytellerGameMoves = {
  'g/submitaction ostravelvote': voteMove,
  'z/changeostravelroomrole': boardMove,
  'g/ostraveldnswitch': () => ({ do: 'switch' }),
  'g/ostravellaunchvote': ({ ySeqId }) => ({ do: 'launch', seat: wholeNumber(ySeqId) }),
  'g/ostravelsetdie': ({ ySeqId, type }) => ({
    do: 'die',
    seat: wholeNumber(ySeqId),
    isOn: type === '1',
  }),
  'g/ostravelsetstopvote': ({ ySeqId, type }) => ({
    do: 'stopVote',
    seat: wholeNumber(ySeqId),
    isOn: type === '1',
  }),
  'g/ostravelover': ({ type }) => ({ do: 'over', result: wholeNumber(type) }),
} satisfies Record<string, (params: Params) => StorytellerMove>

/** Rooms for games led by a storyteller. If the storyteller goes offline, a robot takes over. */
export const storyteller: RoomKind = {
  zType: 2,
  gameType: 1,
  // With a `max` of 12 this gives "4-12人Ostravel房". The 4 is written out, so it must change
  // together with `minPlayers`.
  name: (max) => `4-${max}人Ostravel房`,
  seats: 12,
  hasStoryteller: true,
  minPlayers: 4,
  canMinimise: true,
  pollsOnlyVisible: true,
  statusPath: `${path}/status`,
  resultPath: `${path}/overdata`,
  ...events,
  rooms: [
    { zId: 6001, isPermanent: true, residents: 7 },
    {
      zId: 6002,
      isPermanent: true,
      residents: 7,
      hasRobotStoryteller: true,
      waitsForPeople: true,
    },
  ],
  moves: storytellerGameMoves,
  calls: storytellerCalls,
  newGame: (host, now, place) => new StorytellerGame(host, now, place),
  // Before a game, everybody is alive and can vote. Only mutes make a difference, and an empty
  // seat counts as able to speak.
  beforeGame: (place) => ({
    ofSeat: (seat) => ({ isDie: 0, canVote: 1, canSpeak: flag(canSpeak(place, seat)) }),
  }),
  /** After a real player's action, pushes the status to everybody, except if the game is over. */
  step(room, lobby) {
    const { table } = room
    const { game } = table
    if (!(game instanceof StorytellerGame) || !game.hasNews) return
    // Reset before the check for the end, so the news of a finished game is dropped. If it stayed
    // set, each later step would push the same status again.
    game.hasNews = false
    if (game.isOver) return
    for (const player of room.presence.audience(table)) {
      const content = statusFor(lobby, { room, table }, player) as StorytellerStatus
      room.services.push(player, { event: 'OstravelGameStatusResponse', content })
    }
  },
}

const autoMoves = {
  'g/submitaction ostravelvote': voteMove,
  'z/changeostravelroomrole': boardMove,
  'g/submitaction ostravelvover': () => ({ do: 'speechOver' }),
  'g/submitaction ostravelnomination': ({ ySeqId }) => ({
    do: 'nominate',
    seat: wholeNumber(ySeqId),
  }),
} satisfies Record<string, (params: Params) => AutoMove>

/** Rooms for games that are led by the server instead of a storyteller. */
export const autoStoryteller: RoomKind = {
  zType: 2,
  gameType: 2,
  name: (max) => `7-${max}人Ostravel房`,
  seats: 12,
  minPlayers: 7,
  statusPath: 'g/ostravelstatus',
  resultPath: `${path}/autooverdata`,
  ...events,
  rooms: [
    { zId: 9946, isPermanent: true, hasTestTools: true },
    { zId: 6003, isPermanent: true, residents: 9 },
  ],
  moves: autoMoves,
  calls: autoCalls,
  newGame: (host, now, place) => new AutoGame(host, now, place),
  beforeGame: () => ({ ofSeat: () => ({ isDie: 0, canVote: 1 }) }),
}
