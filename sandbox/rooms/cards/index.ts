/*
 * Describes the card rooms to the lobby: sizes, permanent rooms, paths, and the moves that turn
 * request parameters into what `CardGame.play` accepts.
 */
import type { RoomKind } from '../kind'
import { CardGame } from './game'
import type { CardMove } from './robots'

const most = 4
const minPlayers = 2

/**
 * Gives undefined for anything but a whole `max` from 2 to 4. `{"max":3}` gives 3, `{"max":5}`
 * fails the range, `null` yields NaN through `?.`, and broken JSON ends in the catch.
 */
const readConfig = (text: string) => {
  try {
    const max = Number((JSON.parse(text) as { max?: unknown } | null)?.max)
    return Number.isInteger(max) && max >= minPlayers && max <= most ? { max } : undefined
  } catch {
    return undefined
  }
}

export const cards: RoomKind = {
  zType: 3,
  gameType: 1,
  name: (max) => `2-${max}人Morvanti房`,
  seats: most,
  minPlayers,
  statusPath: 'api/v1/morvantigame/status',
  resultPath: 'api/v1/morvantigame/overdata',
  hasOneMessageList: true,
  kicksSpectators: true,
  robotsEvery: 4000,
  rooms: [
    { zId: 3001, isPermanent: true, residents: 3, waitsForPeople: true },
    { zId: 3002, isPermanent: true, residents: most },
    { zId: 3003, isPermanent: true, weakSeat: 3 },
  ],
  readConfig,
  moves: {
    'g/produce': ({ cards = '' }): CardMove => ({ do: 'produce', cards: cards.split(',') }),
    'g/question': (): CardMove => ({ do: 'question' }),
  },
  newGame: (host, now) => new CardGame(host, now),
  beforeGame: () => ({
    game: { curRoundLuckCard: '', statusData: { videoSeqId: -1, lastProduceCount: 0 } },
  }),
}
