import { AutoStorytellerPhase as Phase } from '@/records'
import { useGame } from '@/store'

/** Phases in which one speaks after another, and how long the first one is announced. ms */
export const announcementTimes: Readonly<Record<number, number>> = {
  [Phase.speeches]: 10_000,
  [Phase.nominatorSpeaks]: 8000,
  [Phase.nomineeSpeaks]: 6000,
}

/** The player on this seat speaks, or is being announced. */
export const isSpeaker = (seat: number | undefined) => {
  const { phase, talkPlayer } = useGame()
  return !!announcementTimes[phase] && talkPlayer === seat
}
