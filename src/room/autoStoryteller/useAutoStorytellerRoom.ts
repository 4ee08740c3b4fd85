/*
 * Joins the phase-dependent voice control to the room session: the voice is created first because
 * the session takes it as an argument, and the caller gets the session's members together with
 * `voice` in one object.
 */
import { AutoStorytellerPhase as Phase } from '@/records'
import { useRoomSession } from '@/room/session/useRoomSession'
import { useWaitReport } from '@/room/session/useWaitReport'
import { nightMusic } from '@/room/storyteller/nightMusic'
import { useRoomMedia } from '@/room/voice/useRoomMedia'
import { autoStorytellerRoom } from './spec'
import { usePhaseSound } from './usePhaseSound'

/** Runs the polls, voice and music of a room without a human storyteller. */
export const useAutoStorytellerRoom = () => {
  const voice = usePhaseSound()
  const session = useRoomSession(autoStorytellerRoom, voice)
  useRoomMedia({ music: nightMusic })
  useWaitReport('Ostravel(AI)-开局时间', Phase.roleBoard)
  return { ...session, voice }
}
