import { AutoStorytellerPhase as Phase, type StorytellerStatus } from '@/records'

type State = StorytellerStatus['game']

/** Display of a phase. If `tip`, `seconds` or `speaker` is undefined, the previous value stays. */
export interface PhaseDisplay {
  readonly tip?: string
  /** Seconds of the countdown; -1 = no countdown. */
  readonly seconds?: number
  /** Seat of the player whose turn it is to speak. */
  readonly speaker?: number
  /** Whether players can nominate: "open" = now, "soon" = later in this phase, undefined = no. */
  readonly nominations?: 'soon' | 'open'
}

/** Returns the seat; undefined for "", which servers send for no seat, e.g. if nobody died. */
export const seatOrUndefined = (seat: number | '' | undefined) => (seat === '' ? undefined : seat)
const seatName = (seat: number) => `${seat + 1}号`

/** Share of the free discussion that must pass before players can nominate. */
const shareBeforeNominations = 0.2

/** Returns the last nominator (`by`) and nominee (`seat`); undefined if nobody was nominated. */
export const lastNomination = ({
  roundLastNominationData: last,
}: NonNullable<State['statusData']>) =>
  last && 'launchSeqId' in last ? { by: last.launchSeqId, seat: last.passiveSeqId } : undefined

const timeLeft = ({ overTime, serverTime }: State): PhaseDisplay => ({
  seconds: overTime - serverTime,
})

const speech = ({ statusData, serverTime }: State): PhaseDisplay => {
  const { currentSpeakerStartTime: from, currentSpeakerEndTime: until } = statusData ?? {}
  if (!from || !until) return { seconds: -1 }
  return serverTime >= from ? { seconds: until - serverTime } : {}
}

const freeTalk = (state: State): PhaseDisplay => {
  const { overTime, serverTime, statusStartTime = serverTime } = state
  const toOpen = overTime - serverTime - (1 - shareBeforeNominations) * (overTime - statusStartTime)
  if (toOpen > 0) return { tip: '自由发言，距离提名', seconds: toOpen, nominations: 'soon' }
  return { ...timeLeft(state), tip: '自由发言，距离结束', nominations: 'open' }
}

const waiting = (): PhaseDisplay => ({ tip: '即将开始，请准备', seconds: -1 })

const displays: Readonly<Record<number, (state: State) => PhaseDisplay>> = {
  [Phase.waiting]: waiting,
  [Phase.roleBoard]: () => ({ tip: '发牌' }),
  [Phase.roleDeal]: (state) => ({ ...timeLeft(state), tip: '游戏开始，请查看身份' }),
  [Phase.dawn]: (state) => ({ ...timeLeft(state), tip: '天亮了' }),
  [Phase.speeches](state) {
    const { currentSpeakerSeqId, currentSpeakerEndTime: until } = state.statusData ?? {}
    const speaker = seatOrUndefined(currentSpeakerSeqId)
    return {
      tip: speaker === undefined ? undefined : `顺序发言：${seatName(speaker)}玩家发言`,
      seconds: until ? until - state.serverTime : -1,
      speaker,
    }
  },
  [Phase.freeTalk]: freeTalk,
  [Phase.lastTalk]: (state) => ({
    ...timeLeft(state),
    tip: '自由发言,距离处决',
    nominations: 'open',
  }),
  [Phase.nominatorSpeaks](state) {
    const last = lastNomination(state.statusData ?? {})
    if (!last) return speech(state)
    const [by, nominee] = [last.by, last.seat].map(seatName)
    return { ...speech(state), tip: `${by}提名${nominee}，请${by}发言`, speaker: last.by }
  },
  [Phase.nomineeSpeaks](state) {
    const last = lastNomination(state.statusData ?? {})
    if (!last) return speech(state)
    return { ...speech(state), tip: `请${seatName(last.seat)}自辩`, speaker: last.seat }
  },
  [Phase.vote]: (state) => ({ ...timeLeft(state), tip: '投票:票数大于0票会进入PK台' }),
  [Phase.onTheBlock]: (state) => ({ ...timeLeft(state), tip: 'PK状态' }),
  [Phase.execution]: (state) => ({ ...timeLeft(state), tip: state.statusData?.roundExecutionStr }),
  // Replace the tip and countdown of the last day: they would stay until the next game has loaded.
  [Phase.over]: waiting,
}

export const displayOf = (state: State): PhaseDisplay => (displays[state.status] ?? timeLeft)(state)
