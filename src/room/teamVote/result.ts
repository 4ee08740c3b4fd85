import type { GameOverRes } from '@/records'
import { keepResult } from '@/room/session/nextGame'
import { playLines, resultVoice } from './voiceLines'

const voiceDelay = 1000

/** Shows the result of a finished game and plays its voice lines. */
export const gameOBack = (result: GameOverRes) => {
  keepResult(result)
  const sound = Number(result.gameResult) === 1 ? 'good_success.mp3' : 'bad_success.mp3'
  const role = result.user?.userGame?.selfRole ?? 0
  const lines = resultVoice(Number(result.resType), role, sound)
  if (lines.length) setTimeout(() => playLines(...lines), voiceDelay)
}
