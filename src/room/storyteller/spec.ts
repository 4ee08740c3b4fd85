import { $API } from '@/api'
import { type ImReply, type Sent, type StorytellerStatus, StorytellerPhase } from '@/records'
import type { RoomSpec } from '@/room/session/roomSpec'
import { gameBSBack } from './status'

type Spec = RoomSpec<ImReply<Sent<StorytellerStatus>>>

const common = {
  applyStatus: gameBSBack,
  askMessages: (about) => $API.short.gameBM(about),
  messageOptions: { hasLabels: true, skipsOwnGifts: true },
  overPhase: StorytellerPhase.over,
  join: { actionType: 'ostraveljoin' },
  fetchesFiles: true,
} satisfies Partial<Spec>

/** Room of the game with a human storyteller. */
export const storytellerRoom: Spec = {
  ...common,
  askStatus: (about) => $API.short.gameBS(about),
  pausesWhenHidden: true,
  arrow: 'minimise',
  closeMicrophoneAfter: 15_000,
}

/** Party room. It has no back arrow: its buttons call `minimise` and `leave`. */
export const partyRoom: Spec = {
  ...common,
  askStatus: (about) => $API.gameE.gameES(about),
  keepsSeat: true,
  rejoinsVoice: true,
}
