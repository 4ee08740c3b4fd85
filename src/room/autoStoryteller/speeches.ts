import { AutoStorytellerPhase as Phase } from '@/records'
import { useGame } from '@/store'

/** Phases in which players speak in turn, with the time for announcing the first speaker, in ms. */
export const speakerAnnouncementTimes: Readonly<Record<number, number>> = {
  [Phase.speeches]: 10_000,
  [Phase.nominatorSpeaks]: 8000,
  [Phase.nomineeSpeaks]: 6000,
}

/** Whether the player on this seat is speaking or being announced. */
export const isSpeaker = (seat: number | undefined) => {
  const { phase, talkPlayer } = useGame()
  return !!speakerAnnouncementTimes[phase] && talkPlayer === seat
}
