import { type GameOverRes, ImCode, type ImReply } from '@/records'
import { useGame } from '@/store'
import { playLines, resultVoice } from './voiceLines'

const voiceDelay = 1000

/** Stores the result of a finished game, plays its voice lines and queues the medals earned. */
export const gameOBack = ({ code, data }: ImReply<GameOverRes>) => {
  if (code !== ImCode.ok || typeof data !== 'object' || !data) return
  const game = useGame()
  game.setGameOverRes(data)
  const sound = Number(data.gameResult) === 1 ? 'good_success.mp3' : 'bad_success.mp3'
  const lines = resultVoice(Number(data.resType), data.user?.userGame?.selfRole ?? 0, sound)
  if (lines.length) setTimeout(() => playLines(...lines), voiceDelay)
  data.medalCompleteList?.forEach(game.pushWaitMedalArr)
}
