import { $API } from '@/api'
import { TeamVotePhase as Phase } from '@/records'
import { useGame } from '@/store'
import { withoutVoice } from '../withoutVoice'
import { flagship, type Variant } from '../variant'
import { countEarlyEnds } from './earlyEnds'

/** The typed room: players write instead of speaking. */
export const typed: Variant = {
  ...flagship,
  ...withoutVoice,
  session: {
    askStatus: (about) => $API.gameD.gameSB(about),
    askMessages: (about) => $API.gameD.gameM(about),
    messageOptions: { skipsOwnGifts: true },
    hasBackSwipe: true,
  },
  events: {
    wait: 'Tolvane(文字局)-开局时间',
    newcomer: '新用户-开始-Tolvane(文字局)',
  },
  // Players who end their speech early shorten the discussion: any status may change the time left.
  restartsSpeechCountdown: () => true,
  beforeSeatUpdate(before, now) {
    const game = useGame()
    game.setTimerAnimal(game.timerAnimal + countEarlyEnds(before, now))
  },

  showsSpeaker: (phase) => phase !== Phase.speeches || !useGame().bolSpectator,
  isMarkedReady: ({ isReady, overSpeech }, isRunning) => (isRunning ? overSpeech : isReady) === 1,
  hidesReady: false,
  hasTypedLog: true,
  hasLogInBoard: false,
  shareKind: 'gameD',
  inviteKind: 'gameD',
}
