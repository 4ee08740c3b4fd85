import { $API } from '@/api'
import { useGame } from '@/store'
import { withoutVoice } from '../withoutVoice'
import { flagship, type Variant } from '../variant'

/** The face-to-face room: the players sit at one table, and every phone announces the phases. */
export const faceToFace: Variant = {
  ...flagship,
  ...withoutVoice,
  session: {
    askStatus: (about) => $API.gameF.gameS(about),
    pollEvery: 1000,
    statusCursor: () => useGame().lastGameMsgId,
    join: { source: 2 },
    hasBackSwipe: true,
    hasPooling: false,
    hasWallet: false,
    hasNetworkTips: false,
  },
  events: {
    wait: 'Tolvane(见面版)-开局时间',
    newcomer: '新用户-开始-Tolvane(见面版)',
  },
  repeatsPhase: true,
  restartsSpeechCountdown: () => false,

  boardNotes: ['当前为线下面杀模式：', '本模式仅用于辅助线下桌游，不能通过语音和文字在线发言'],
  // Hide the top bar's button for the early assassination: this room has one in the bottom bar.
  topBarOffersAssassination: () => false,
  hasGifts: false,
  tablePause: undefined,
  inviteKind: 'gameD',
}
