import { musicUrl } from '@/config'
import { TeamVotePhase as Phase } from '@/records'
import { useGame } from '@/store'
import { isEvilNow, type Variant } from './variant'

const addressOf = (file: string) => (file.startsWith('/') ? file : `${musicUrl}/audio/${file}`)

/** Plays files in a row. Without `waits`, the first file stops the sounds that are playing. */
const playClips: Variant['playClips'] = (files, waits) =>
  files.forEach((file, index) =>
    useGame().pushWaitPlayAudio({ src: addressOf(file), force: !index && !waits }),
  )

/** Settings that all rooms without a voice channel share. */
export const withoutVoice = {
  hasVoice: false,
  resultCursor: () => useGame().lastGameMsgId,
  phases: {
    [Phase.speeches]: () => ({ tip: '玩家开始发言', lines: ['team_talk.mp3'] }),
    [Phase.assassinationPick]: ({ user }) => ({
      tip: '刺杀选人阶段',
      lines: isEvilNow(user.userGame?.selfRole) ? ['/static/static1/audio/sel_kill.mp3'] : [],
    }),
  },
  playClips,
  voicesRoles: false,
  dealMusic: undefined,
  speakerTip: undefined,
  // Open the panels later, so that the player hears the announcement first.
  phaseDelay: (phase) => (phase === Phase.teamVoteResult ? 500 : 1000),
  hasGuideTips: false,
  hasBarrage: false,
  freeDiamonds: 'nobody',
} satisfies Partial<Variant>
