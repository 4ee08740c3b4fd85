import { AutoStorytellerPhase as Phase } from '@/records'
import { useGame } from '@/store'

/** Time for announcing the first speaker, in ms, for each phase in which players speak in turn. */
export const announcementTimeOfPhase: Readonly<Record<number, number>> = {
  [Phase.speeches]: 10_000,
  [Phase.nominatorSpeaks]: 8000,
  [Phase.nomineeSpeaks]: 6000,
}

/** Whether the player on this seat is speaking or being announced. */
export const isSpeaker = (seat: number | undefined) => {
  const { phase, talkPlayer } = useGame()
  return !!announcementTimeOfPhase[phase] && talkPlayer === seat
}
