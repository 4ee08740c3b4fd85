/*
 * Creates the voice channel first because the session takes it as an argument, then ties the music
 * and the opening sound to the game store.
 */
import { watch } from 'vue'
import { CardGamePhase as Phase } from '@/records'
import { useRoomSession } from '@/room/session/useRoomSession'
import { useRoomMedia } from '@/room/voice/useRoomMedia'
import { useRoomVoice } from '@/room/voice/useRoomVoice'
import { useGame } from '@/store'
import { playTableSounds } from './sounds'
import { cardRoom } from './spec'

/** The session, voice channel and sounds of the card room. */
export const useCardRoom = () => {
  const game = useGame()
  const voice = useRoomVoice()
  const session = useRoomSession(cardRoom, voice)
  useRoomMedia({
    music: { file: '_doc/gamehMusic/pzBg.mp3', volume: 70, plays: () => game.isStart },
  })
  // Not immediate: if the phase is already start at setup, no sound plays, only a later change to
  // it counts.
  watch(
    () => game.gameStatus === Phase.start,
    (begins) => begins && playTableSounds('game_start'),
  )
  return { ...session, voice }
}
