import { AutoStorytellerPhase as Phase, type StorytellerStatus } from '@/records'

type State = StorytellerStatus['game']

/** What the board tells of a phase; nothing where it goes on saying what it said. */
export interface Signs {
  readonly tip?: string
  /** Of the countdown; −1 = there is none. */
  readonly seconds?: number
  /** The seat that has the word. */
  readonly speaker?: number
}

type Seat = number | string | undefined | null

/** Seats come as texts; an empty one is nobody. */
export const seatIn = (seat: Seat) => (seat === '' || seat == null ? undefined : Number(seat))
const seatName = (seat: Seat) => `${Number(seat) + 1}号`

/** Of the free talk, before nominations open. */
const closedShare = 0.2

/** Who nominated whom last. */
export const nominationIn = ({
  roundLastNominationData: last,
}: NonNullable<State['statusData']>) =>
  last && 'launchSeqId' in last
    ? { by: Number(last.launchSeqId), seat: Number(last.passiveSeqId) }
    : undefined

const left = ({ overTime, serverTime }: State): Signs => ({ seconds: overTime - serverTime })

const speech = ({ statusData, serverTime }: State): Signs => {
  const { currentSpeakerStartTime: from, currentSpeakerEndTime: until } = statusData ?? {}
  return serverTime >= Number(from) ? { seconds: Number(until) - serverTime } : {}
}

const freeTalk = (state: State): Signs => {
  const { overTime, serverTime, statusStartTime = serverTime } = state
  const toOpen = overTime - serverTime - (1 - closedShare) * (overTime - statusStartTime)
  if (toOpen > 0) return { tip: tips.beforeNominations, seconds: toOpen }
  return { tip: tips.nominations, seconds: overTime - serverTime }
}

export const tips = {
  beforeNominations: '自由发言，距离提名',
  nominations: '自由发言，距离结束',
  lastNominations: '自由发言,距离处决',
} as const

const waiting = (): Signs => ({ tip: '即将开始，请准备', seconds: -1 })

const signs: Readonly<Record<number, (state: State) => Signs>> = {
  [Phase.waiting]: waiting,
  [Phase.roleBoard]: () => ({ tip: '发牌' }),
  [Phase.roleDeal]: (state) => ({ ...left(state), tip: '游戏开始，请查看身份' }),
  [Phase.dawn]: (state) => ({ ...left(state), tip: '天亮了' }),
  [Phase.speeches](state) {
    const { currentSpeakerSeqId: seat, currentSpeakerEndTime: until } = state.statusData ?? {}
    return {
      tip: `顺序发言：${seatName(seat)}玩家发言`,
      seconds: Number(until) - state.serverTime,
      speaker: seatIn(seat),
    }
  },
  [Phase.freeTalk]: freeTalk,
  [Phase.lastTalk]: (state) => ({ ...left(state), tip: tips.lastNominations }),
  [Phase.nominatorSpeaks](state) {
    const { by, seat } = nominationIn(state.statusData ?? {}) ?? {}
    const tip = `${seatName(by)}提名${seatName(seat)}，请${seatName(by)}发言`
    return { ...speech(state), tip, speaker: by }
  },
  [Phase.nomineeSpeaks](state) {
    const { seat } = nominationIn(state.statusData ?? {}) ?? {}
    return { ...speech(state), tip: `请${seatName(seat)}自辩`, speaker: seat }
  },
  [Phase.vote]: (state) => ({ ...left(state), tip: '投票:票数大于0票会进入PK台' }),
  [Phase.onTheBlock]: (state) => ({ ...left(state), tip: 'PK状态' }),
  [Phase.execution]: (state) => ({ ...left(state), tip: state.statusData?.roundExecutionStr }),
  // On a slow line the next game is a while away: nobody is executed or heard meanwhile.
  [Phase.over]: waiting,
}

export const signsOf = (state: State): Signs => (signs[state.status] ?? left)(state)
