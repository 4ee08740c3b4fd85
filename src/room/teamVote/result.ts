import type { GameOverRes } from '@/records'
import { handleResultOnce } from '@/room/session/nextGame'
import { currentVariant } from './variant'
import { resultVoice } from './voiceLines'

const voiceDelay = 1000

/** Shows the result of a finished game, and plays its sounds. */
export const gameOBack = (result: GameOverRes) => {
  const isNew = handleResultOnce(result)
  const { playClips, voicesRoles } = currentVariant()
  const hasWinner = result.gameResult === 0 || result.gameResult === 1
  // In rooms without role voices, play no sound if nobody has won, or if the result was handled
  // before: the server may have pushed it, and then the push handler has played the sound.
  if (!voicesRoles && !(isNew && hasWinner)) return
  const sound = result.gameResult === 1 ? 'good_success.mp3' : 'bad_success.mp3'
  const role = result.user?.userGame?.selfRole ?? 0
  const lines = voicesRoles ? resultVoice(result.resType, role, sound) : [sound]
  if (lines.length) setTimeout(() => playClips(lines, true), voiceDelay)
}
