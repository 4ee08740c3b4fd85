import type { SeatUser, TaskResult, TeamVoteReplay } from '@/records'
import { isPlayed, seatNumbers } from '@/room/teamVote/missions'
import { isRealRole, roles } from '@/room/teamVote/roles'

const numerals = ['', '一', '二', '三', '四', '五']
const boss = 2
/** Values of `resType` after an assassination: 3 = Merlin was hit, 5 = Merlin wasn't hit. */
const resultsWithAssassination = [3, 5]

/** Returns the players of a camp; [] if the reply doesn't contain the camp. */
export const usersOf = (camp: TeamVoteReplay['niceUser']): readonly SeatUser[] =>
  Array.isArray(camp?.user) ? camp.user : []

const roleName = (role = 0) => (isRealRole(role) ? roles[role].name : '')

/** Returns the camp of the player in a seat, "好人" or "坏人"; "" if the seat was empty. */
const campOf = ({ niceUser, badUser }: TeamVoteReplay, seat: number) => {
  const sits = (camp: typeof niceUser) =>
    usersOf(camp).some(({ userGame }) => userGame?.seqId === seat)
  return sits(badUser) ? '坏人' : sits(niceUser) ? '好人' : ''
}

/**
 * Returns a text about the goddess check after a mission; "" if there was none. The goddess, the
 * right to check a player's camp, passes to the checked player: `holders` lists all holders' seats.
 */
const goddessCheck = (replay: TeamVoteReplay, mission: number) => {
  const holders = replay.goddesCheckList ?? []
  const [checker, checked] = [holders[mission - 2], holders[mission - 1]]
  const isPlaying = usersOf(replay.badUser).some(({ userGame }) => userGame?.selfRole === boss)
  if (!isPlaying || Number.isNaN(checker + checked)) return ''
  return `${checker + 1}号女神验${checked + 1}号：${campOf(replay, checked)}`
}

const missionTitle = (mission: string, { records, isSuccess, failAgainstCount }: TaskResult) => {
  const team = seatNumbers(records.at(-1)?.teamTeammateSeqId ?? '').join('，')
  const outcome = isSuccess === 1 ? '成功' : '失败'
  const fails = failAgainstCount > 0 ? `（${failAgainstCount}张坏票）` : ''
  return `第${numerals[Number(mission)]}个任务（${team}）${outcome}${fails}`
}

/** Returns the played missions, each with its proposed teams and the goddess check after it. */
export const missionsOf = (replay: TeamVoteReplay) =>
  Object.entries(replay.taskResult ?? {})
    .filter(([, result]) => isPlayed(result))
    .map(([mission, result]) => ({
      title: missionTitle(mission, result),
      isSuccess: result.isSuccess === 1,
      check: goddessCheck(replay, Number(mission)),
      proposals: result.records.map((record) => ({
        captain: seatNumbers(record.teamCaptainSeqId ?? '')[0],
        rows: [
          ['队员', seatNumbers(record.teamTeammateSeqId ?? '')],
          ['同意', seatNumbers(record.teamAgreeSeqId ?? '')],
          ['反对', seatNumbers(record.teamAgainstSeqId ?? '')],
        ] as const,
        result: record.teamResult,
      })),
    }))

export const assassinationTexts = ({ resType, killAttackList }: TeamVoteReplay) => {
  if (!resultsWithAssassination.includes(resType ?? 0)) return []
  return (killAttackList ?? []).map((attack) => {
    const { launchAttackRoleId: role, launchAttackSeqId: from, acceptAttackSeqId: to } = attack
    const target = typeof to === 'number' ? `选择了${to + 1}号` : '没有选择目标'
    return `${roleName(role)}（${from + 1}号）${target}`
  })
}

/** Returns one line for each camp with its roles, and with the number of loyal servants. */
export const lineUpOf = ({ niceUser, badUser }: TeamVoteReplay) => {
  const servants = usersOf(niceUser).length - 2
  const evil = usersOf(badUser).map(({ userGame }) => roleName(userGame?.selfRole))
  return [
    `好人：梅林，派西维尔，忠臣${servants > 1 ? `×${servants}` : ''}`,
    `坏人：${evil.join('、')}`,
  ]
}
