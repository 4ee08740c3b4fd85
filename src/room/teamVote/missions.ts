import type { TaskResult, TaskResults } from '@/records'

/** Converts a list of seats like "5,1,3", counted from 0, into sorted seat numbers from 1. */
export const seatNumbers = (seats: string): number[] =>
  seats
    .split(',')
    .filter(Boolean)
    .map((seat) => Number(seat) + 1)
    .sort((a, b) => a - b)

/** Texts for the result of a mission, by its `isSuccess`; 0 = not played. */
export const outcomes = ['', '成功', '失败'] as const

export const isPlayed = ({ isSuccess }: TaskResult) => !!isSuccess

export interface PlayedMission {
  readonly round: number
  readonly isSuccess: boolean
  /** Number of fail cards. */
  readonly failures: number
  /** Seat whose mission card was reversed with the sword; undefined = none. */
  readonly swordCut?: number
}

export const lastPlayedMission = (missions: TaskResults | null): PlayedMission | undefined => {
  const last = Object.entries(missions ?? {})
    .filter(([, mission]) => isPlayed(mission))
    .at(-1)
  if (!last) return
  const [round, { isSuccess, failAgainstCount, swordCutSeqId = -1 }] = last
  return {
    round: Number(round),
    isSuccess: isSuccess === 1,
    failures: failAgainstCount,
    ...(swordCutSeqId >= 0 && { swordCut: swordCutSeqId }),
  }
}

/** Returns texts with the votes on the newest team of the current mission; [] if none are known. */
export const newestVoteTexts = (missions: TaskResults | null): string[] => {
  const mission = Object.values(missions ?? {}).find(
    (one) => !isPlayed(one) && (one.records[0]?.teamAgreeSeqId || one.records[0]?.teamAgainstSeqId),
  )
  const votes = mission?.records.at(-1)
  if (!votes) return []
  return [
    [votes.teamAgreeSeqId, '号玩家同意'],
    [votes.teamAgainstSeqId, '号玩家反对'],
  ].flatMap(([seats, verdict]) => (seats ? [seatNumbers(seats).join('，') + verdict] : []))
}

/** Returns a text about who checked whom with the goddess after a mission; "" = no check. */
export const goddessCheckText = (holders: readonly number[] = [], mission: number) => {
  const [checker, checked] = [holders[mission - 2], holders[mission - 1]]
  if (checker === undefined || checked === undefined) return ''
  return `${checker + 1}号验${checked + 1}号,${checked + 1}号成为新的女神`
}
