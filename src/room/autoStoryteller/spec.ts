import { $API } from '@/api'
import { type ApiReply, type Replies, StorytellerPhase } from '@/records'
import type { RoomSpec } from '@/room/session/roomSpec'
import { gameCSBack } from './status'

/** Room without a human storyteller. The log is part of the status; gifts are pushed. */
export const autoStorytellerRoom: RoomSpec<ApiReply<Replies['g/ostravelstatus']>> = {
  askStatus: ({ gameId, lastMId }) => $API.gameC.getOstravelStatus({ gId: gameId, lastMId }),
  applyStatus: gameCSBack,
  overPhase: StorytellerPhase.over,
  typePages: { 0: '/pages/affair/game/game', 3: '/pages/affair/gameH/gameH' },
  closeMicrophoneAfter: 15_000,
  startsNextGameMuted: true,
  fetchesFiles: true,
  emptyRepliesMeanOut: true,
  hasPooling: false,
}
