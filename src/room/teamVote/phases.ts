import { type TeamVoteStatus, TeamVotePhase } from '@/records'
import { useGame } from '@/store'
import { reportNewcomer } from '@/account/newcomer'
import { lastPlayedMission } from './missions'
import { startsEvil } from './roles'
import { currentVariant, isEvilNow } from './variant'
import { playRoleVoice, seatLine } from './voiceLines'

/** Announcement of a phase: a tip, and sound files that play one after another. */
interface Announcement {
  readonly tip?: string
  readonly lines?: readonly string[]
  /** Whether the files wait until other sounds end. Rooms with a voice channel ignore `waits`. */
  readonly waits?: boolean
}

const clearLastGame = () => {
  const game = useGame()
  game.resetFields('selectRoleConf')
  game.resetUserTagUserList()
  game.setTipList([])
  game.readListClear()
  game.setVideoSeqId('')
}

const teamResult = (result: unknown): Announcement => {
  const forced = useGame().isBolForceTeamRound
  useGame().setIsBolForceTeamRound(false)
  if (result === 0)
    return {
      tip: '组队失败，下位队长组队',
      lines: [forced ? 'qiangzhilun_fail.mp3' : 'team_fail.mp3'],
      waits: true,
    }
  if (result === 1) return { tip: '组队成功，请玩家做任务', lines: ['team_success.mp3'] }
  return {}
}

const missionResult = ({ game: { taskResult } }: TeamVoteStatus): Announcement => {
  const last = lastPlayedMission(taskResult)
  if (!last) return { tip: '' }
  return last.isSuccess
    ? { tip: '任务成功', lines: ['task_success_bgm.mp3', 'task_success.mp3'] }
    : { tip: '任务失败', lines: ['task_fail_bgm.mp3', 'task_fail.mp3'] }
}

const assassinationResults: Readonly<Record<number, Announcement>> = {
  0: { tip: '刺杀梅林失败', lines: ['kill_fail_bgm.mp3', 'kill_fail.mp3'] },
  1: { tip: '刺杀梅林成功', lines: ['assassinate.mp3', 'kill_success.mp3'] },
}

/** Whether players discuss in this phase. In rooms with voice, they speak one after another. */
export const isSpeechPhase = (phase: number) =>
  phase === TeamVotePhase.speeches || phase === TeamVotePhase.evilDiscussion

/**
 * Returns a key for watchers. It changes with the phase and the captain, so that the panels of a
 * phase open again for a new captain. It doesn't contain the game's id: the id changes while the
 * last phase is still visible, and that phase's panels would open again.
 */
export const phaseAndCaptain = () => {
  const { gameStatus, currentCaptain } = useGame()
  return [gameStatus, currentCaptain].join()
}

/**
 * Called when the page gets the first status of a phase; with `repeatsPhase`, also when the player
 * returns to the page. Returns the phase's tip and sounds.
 */
export type EnterPhase = (status: TeamVoteStatus) => Announcement | void

const phases: Readonly<Partial<Record<number, EnterPhase>>> = {
  [TeamVotePhase.waiting]() {
    clearLastGame()
    useGame().setToSayTolvaneId('')
    useGame().clearProcessList()
    return { tip: '就要开始了，快准备吧' }
  },
  [TeamVotePhase.start]() {
    clearLastGame()
    reportNewcomer(currentVariant().events.newcomer, 'StartTime')
    return { tip: '游戏开始', lines: ['game_start.mp3'] }
  },
  [TeamVotePhase.roleGrab]({ selectRoleConf }) {
    if (selectRoleConf && selectRoleConf.roleNum > 0) useGame().setSelectRoleConf(selectRoleConf)
    // In rooms with `dealMusic`, `useTeamVoteRoom` plays the music.
    return { tip: '抢身份', lines: currentVariant().dealMusic ? undefined : ['fapai.mp3'] }
  },
  [TeamVotePhase.roleDeal]({ user }) {
    if (user.userGame && currentVariant().voicesRoles) playRoleVoice(user.userGame.selfRole)
    return { tip: '确认自己身份' }
  },
  [TeamVotePhase.speeches]: ({ game: { statusData } }) => ({
    tip:
      statusData.videoSeqId === undefined
        ? undefined
        : currentVariant().speakerTip?.(statusData.videoSeqId),
    lines: ['team_talk.mp3'],
  }),
  [TeamVotePhase.captainConfirms]({ game: { statusData } }) {
    useGame().setChooseTeamerLimit(statusData.teamNum ?? 0)
    return { tip: '队长确认组队', lines: ['leader_sure_team.mp3'] }
  },
  [TeamVotePhase.teamVote]: () => ({ tip: '投票，票数过半队伍通过', lines: ['team_vote.mp3'] }),
  [TeamVotePhase.teamVoteResult]: ({ game }) => teamResult(game.statusData.teamResult),
  [TeamVotePhase.missionCards]: () => ({
    tip: '组队成功，请玩家做任务',
    lines: ['team_success_please_task.mp3'],
  }),
  [TeamVotePhase.missionResult]: missionResult,
  [TeamVotePhase.goddessPick]: ({ game: { statusData } }) => ({
    tip: '女神验人阶段',
    lines: [
      ...seatLine(statusData.curGoddessSeqId, ''),
      'god.mp3',
      'sel_player.mp3',
      ...(currentVariant().hasGoddessMusic ? ['god_bgm.mp3'] : []),
    ],
  }),
  [TeamVotePhase.goddessResult]: ({ game: { statusData } }) => ({
    tip: '女神验人阶段',
    lines: ['god_sure_bgm.mp3', ...seatLine(statusData.showCheckSeqId), 'next_god.mp3'],
  }),
  [TeamVotePhase.evilDiscussion]: () => ({
    tip: '坏人刺杀讨论阶段',
    lines: ['kill_bad_talk.mp3'],
  }),
  [TeamVotePhase.assassinationPick]: () => ({ tip: '刺杀选人阶段' }),
  [TeamVotePhase.assassinationResult]: ({ game }) =>
    assassinationResults[game.statusData.killResult ?? -1],
  [TeamVotePhase.over]: () => ({ tip: '游戏结束' }),
}

const own = () => useGame().gameSelf?.userGame
const everybody = () => true
const captain = () => own()?.isCaptain === 1

/** Whether a phase closes the role sheet, because the player must see the room. By default no. */
const closesRoleSheetIn: Readonly<Partial<Record<number, () => boolean>>> = {
  [TeamVotePhase.captainPicks]: captain,
  [TeamVotePhase.swordGive]: captain,
  [TeamVotePhase.captainConfirms]: captain,
  [TeamVotePhase.swordConfirm]: captain,
  [TeamVotePhase.teamVote]: everybody,
  [TeamVotePhase.teamVoteResult]: everybody,
  [TeamVotePhase.missionCards]: () => own()?.isMember === 1,
  [TeamVotePhase.swordCut]: () => own()?.isSwordHolder === 1,
  [TeamVotePhase.missionResult]: everybody,
  [TeamVotePhase.goddessPick]: () => own()?.isGoddess === 1,
  [TeamVotePhase.goddessResult]: everybody,
  [TeamVotePhase.beforeAssassination]: everybody,
  [TeamVotePhase.assassinationPick]: () =>
    startsEvil(own()?.selfRole) || isEvilNow(own()?.selfRole),
  [TeamVotePhase.assassinationResult]: everybody,
  [TeamVotePhase.over]: everybody,
}

export const closesRoleSheet = (phase: number) => !!closesRoleSheetIn[phase]?.()

export const announce = ({ tip, lines, waits }: Announcement) => {
  if (tip !== undefined) useGame().setTip(tip)
  if (lines) currentVariant().playClips(lines, waits)
}

/**
 * Call when the page gets the first status of a phase, or must announce the phase again: runs the
 * phase's actions, and announces it.
 */
export const enterPhase = (status: TeamVoteStatus) => {
  const phase = status.game.status
  const announcement = (currentVariant().phases[phase] ?? phases[phase])?.(status)
  if (announcement) announce(announcement)
}
