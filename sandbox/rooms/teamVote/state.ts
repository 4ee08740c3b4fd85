/*
 * Builds the status of a team-vote game as one viewer may see it. `stateFor` is the entry: it
 * joins table-wide fields from `gameFields`, a function that describes a single seat through
 * `seatFields`, and the extras that go beside the game. The viewer is handed down through these
 * steps, because the same phase gives different data to evil players, the goddess holder and
 * spectators. `beforeGame` supplies the same two parts, filled with zeros and empty values, while
 * there is no game.
 */
import {
  type TaskResults,
  type TeamVoteGame,
  TeamVotePhase as Phase,
  type TeamVoteStatus,
  type TeamVoteStatusData,
  type UserGame,
} from '../../../src/records'
import type { Viewer } from '../kind'
import { flag } from '../zroom'
import type { Game } from './game'
import { needsTwoFails } from './missions'
import type { Mission } from './outcome'
import { dealText } from './sight'
import { tipsFor } from './tips'

/**
 * Keys count missions from 1, and `isSuccess` becomes 0 for undecided, 1 for success and 2 for
 * failure. A first mission failed by two seats gives key 1, `isSuccess` 2 and the text
 * "任务失败，2张坏票".
 */
export const taskResults = (missions: readonly Mission[]): TaskResults =>
  Object.fromEntries(
    missions.map(({ teamSize, proposals, failedBy, isSuccess }, index) => {
      // An undefined list and an empty one both give no suffix. A successful mission can still
      // show a count, since one bad card does not fail a round that needs two.
      const fails = failedBy?.length ? `，${failedBy.length}张坏票` : ''
      return [
        index + 1,
        {
          isSuccess: isSuccess === undefined ? 0 : isSuccess ? 1 : 2,
          taskRound: index + 1,
          taskTeamNum: teamSize,
          failAgainstCount: failedBy?.length ?? 0,
          taskResultString:
            isSuccess === undefined ? '' : `${isSuccess ? '任务成功' : '任务失败'}${fails}`,
          records: proposals.map((proposal) => ({
            teamCaptainSeqId: String(proposal.captain),
            teamTeammateSeqId: proposal.team.join(','),
            teamAgreeSeqId: proposal.agreed.join(','),
            teamAgainstSeqId: proposal.opposed.join(','),
            teamResult: proposal.isApproved ? '组队成功' : '组队失败',
          })),
        },
      ]
    }),
  )

/**
 * A viewer of `undefined` has no seat, so entries that compare or look up the viewer must handle
 * that case.
 */
type PhaseData = (game: Game, viewer: number | undefined) => TeamVoteStatusData

const teamData: PhaseData = ({ mission }) => ({ teamNum: mission.teamSize })
/**
 * Seat 0 is a valid speaker, so the test is for a negative number, which means that nobody is
 * speaking. The field is then left out instead of sending -1.
 */
const speechData: PhaseData = ({ speaker }) => (speaker < 0 ? {} : { videoSeqId: speaker })

const missionTip = (game: Game) =>
  needsTwoFails(game.seats.length, game.round)
    ? '保护轮，需要两张坏票任务才会失败'
    : '一张坏票即可让任务失败'

/**
 * Phases without an entry add nothing to `statusData`. The `!` assertions rest on the phase: an
 * entry may run only once the game has filled in the value it reads.
 */
const phaseData: Readonly<Record<number, PhaseData>> = {
  [Phase.captainPicks]: teamData,
  [Phase.speeches]: speechData,
  [Phase.captainConfirms]: teamData,
  // The newest proposal is the one whose vote has just ended. With no proposal at all this would
  // throw.
  [Phase.teamVoteResult]: ({ mission }) => ({
    teamResult: flag(mission.proposals.at(-1)!.isApproved),
  }),
  // Good players and spectators get an empty text, so the tip does not reach them.
  [Phase.missionCards]: (game, viewer) => ({
    badRoleTips: viewer !== undefined && game.isEvil(viewer) ? missionTip(game) : '',
  }),
  [Phase.goddessPick]: ({ goddess }) => ({ curGoddessSeqId: goddess }),
  // Only the goddess holder receives the result, 1 for good and 0 for evil. Everyone else gets a
  // text that names the seat but not the camp; a `checked` of 3 reads "4号".
  [Phase.goddessResult]: (game, viewer) => ({
    showCheckSeqId: game.checked,
    ...(viewer === game.goddess
      ? { showRoleResult: flag(!game.isEvil(game.checked!)) }
      : { showRoleResultText: `女神查验了${game.checked! + 1}号，结果只有女神知道` }),
  }),
  [Phase.evilDiscussion]: speechData,
  [Phase.assassinationResult]: ({ assassinationResult }) => ({
    killResult: flag(assassinationResult!.isMerlin),
    killSeqId: assassinationResult!.killed,
    killAttackList: assassinationResult!.marks,
  }),
}

/** Returns the data of a seat that a viewer may see. */
const seatFields = (
  game: Game,
  seat: number,
  { seat: viewer, knowsRoles }: Viewer,
): Partial<UserGame> => {
  const { phase } = game
  // Private to the seat's owner: these values are computed for each seat but merged only where
  // `seat === viewer`. Spreading `false` adds no fields.
  const own = {
    selfRole: game.roleOf(seat),
    attackCoin: game.attemptPriceOf(seat),
    fAttackTTL: game.proposalPauseOf(seat),
  }
  // Relies on the numeric order of the phases: captain and team are marked from `captainPicks` up
  // to, but not including, `beforeAssassination`.
  const hasTeam = phase >= Phase.captainPicks && phase < Phase.beforeAssassination
  // Open assassination attempts are listed for evil viewers alone. For anyone else `attackData`
  // stays empty until the result phase, where `attackResultData` shows the marks to all.
  const seesAttacks = viewer !== undefined && game.isEvil(viewer)
  return {
    ...(seat === viewer && own),
    showRole: knowsRoles ? game.roleOf(seat) : game.seenBy(viewer, seat),
    isCaptain: flag(hasTeam && seat === game.captain),
    isMember: flag(hasTeam && game.team.includes(seat)),
    isGoddess: flag(seat === game.goddess),
    attackData:
      phase === Phase.assassinationPick && seesAttacks
        ? [...game.attempts]
            .filter(([, { target }]) => target === seat)
            .map(([from, { isLocked }]) => ({
              launchAttackSeqId: from,
              launchAttackRoleId: game.roleOf(from),
              acceptAttackSeqId: seat,
              attackPoint: 0,
              launchPreAttackFlag: flag(!isLocked),
            }))
        : [],
    attackResultData:
      phase === Phase.assassinationResult
        ? game.assassinationResult!.marks.filter((mark) => mark.acceptAttackSeqId === seat)
        : [],
  }
}

interface View {
  readonly game: Omit<TeamVoteGame, 'gId' | 'status' | 'serverTime' | 'overTime'>
  readonly beside: Pick<
    TeamVoteStatus,
    'bolExtraTime' | 'bolAddTimeEnable' | 'guideList' | 'selectRoleConf'
  >
}

export const beforeGame = (): View => ({
  game: {
    round: 0,
    statusData: {},
    taskResult: {},
    roleShowText: '',
    bolFAttack: 0,
    bolForceTeamRound: 0,
    bolProtectRound: 0,
  },
  beside: { bolExtraTime: 0, bolAddTimeEnable: 0, guideList: { guide: [] } },
})

/**
 * `statusData` holds the phase's own data on top of the goddess history. `endsAt` is in
 * milliseconds and is rounded down to whole seconds, so 30,999 becomes 30; a finished game sends
 * no `overTime`.
 */
const gameFields = (game: Game, viewer: number | undefined): View['game'] => {
  // Both ends are included here, unlike `hasTeam` in `seatFields`. Outside these phases the forced
  // and protected flags are 0, whatever the round number says.
  const isInMission = game.phase >= Phase.captainPicks && game.phase <= Phase.missionResult
  return {
    round: game.round,
    statusData: {
      // Clients replace `statusData` in each new phase, so always send all holders of the goddess.
      historyGoddessSeqList: game.goddesses,
      ...phaseData[game.phase]?.(game, viewer),
    },
    taskResult: taskResults(game.missions),
    roleShowText:
      viewer === undefined
        ? ''
        : dealText(game.roleOf(viewer), game.roles, viewer, game.rules.seenAtDeal),
    bolFAttack: flag(viewer !== undefined && game.canProposeAssassination(viewer)),
    bolForceTeamRound: flag(isInMission && game.isForced),
    bolProtectRound: flag(isInMission && needsTwoFails(game.seats.length, game.round)),
    ...(!game.isOver && { overTime: Math.floor(game.endsAt / 1000) }),
  }
}

export const stateFor = (game: Game, viewer: Viewer) => {
  const isSpeech = game.phase === Phase.speeches
  // Only the current speaker can be offered more time, and only while none has been added and the
  // speech is not over. A spectator's `undefined` seat never equals a speaker number.
  const isSpeaking = isSpeech && viewer.seat === game.speaker
  return {
    game: gameFields(game, viewer.seat),
    // Runs when called and reads the game at that moment, so call it before the game moves on.
    // `TypedGame` wraps it to add its own fields.
    ofSeat: (seat: number) => seatFields(game, seat, viewer),
    beside: {
      bolExtraTime: flag(isSpeech && game.hasExtraTime),
      bolAddTimeEnable: flag(isSpeaking && !game.hasExtraTime && !game.isSpeechOver),
      guideList: { guide: tipsFor(game, viewer.seat) },
      ...(game.phase === Phase.roleGrab && {
        selectRoleConf: { roleNum: game.offers.length, roleList: game.offers },
      }),
    },
  } satisfies View & { ofSeat: unknown }
}
