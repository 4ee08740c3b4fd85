import { $API } from '@/api'
import { CardGamePhase, type CardGameStatus, type ImReply, type Sent } from '@/records'
import type { RoomSpec } from '@/room/session/roomSpec'
import { gameCSBack } from './status'

/** Settings of card rooms. New messages arrive in the status of the room. */
export const cardRoom: RoomSpec<ImReply<Sent<CardGameStatus>>> = {
  askStatus: (about) => $API.gameH.gameS(about),
  applyStatus: gameCSBack,
  pollEvery: 1000,
  overPhase: CardGamePhase.over,
  typePages: { 0: '/pages/affair/game/game', 2: '/pages/affair/gameC/gameC' },
  closeMicrophoneAfter: 15_000,
  startsNextGameMuted: true,
  fetchesFiles: true,
  hasPooling: false,
}
