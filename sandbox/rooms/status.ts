import {
  type TaskResults,
  type TeamVoteGame,
  TeamVotePhase as Phase,
  type TeamVoteStatus,
  type TeamVoteStatusData,
} from '../../src/records'
import type { Player } from '../world'
import { backgroundList } from './backgrounds'
import type { Game } from './game'
import { isEvil } from './lineUp'
import type { Lobby, Place } from './lobby'
import { isProtected } from './missions'
import type { Mission } from './outcome'
import { seatList, spectatorRecord } from './seats'
import { dealText } from './sight'
import { flag, zroomOf } from './zroom'

const seconds = (ms: number) => Math.floor(ms / 1000)

const taskResults = (missions: readonly Mission[]): TaskResults =>
  Object.fromEntries(
    missions.map(({ teamSize, proposals, failedBy, isSuccess }, index) => {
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

type PhaseData = (game: Game, viewer: number | undefined) => TeamVoteStatusData

const teamData: PhaseData = ({ mission }) => ({ teamNum: mission.teamSize })
const speechData: PhaseData = ({ speaker }) => ({ videoSeqId: speaker })

const missionTip = (game: Game) =>
  isProtected(game.seats.length, game.round)
    ? '保护轮，需要两张坏票任务才会失败'
    : '一张坏票即可让任务失败'

const phaseData: Readonly<Record<number, PhaseData>> = {
  [Phase.captainPicks]: teamData,
  [Phase.speeches]: speechData,
  [Phase.captainConfirms]: teamData,
  [Phase.teamVoteResult]: ({ mission }) => ({
    teamResult: flag(mission.proposals.at(-1)!.isApproved),
  }),
  [Phase.missionCards]: (game, viewer) => ({
    badRoleTips: viewer !== undefined && isEvil(game.roleOf(viewer)) ? missionTip(game) : '',
  }),
  [Phase.goddessPick]: ({ goddess }) => ({ curGoddessSeqId: goddess }),
  [Phase.goddessResult]: (game, viewer) => ({
    showCheckSeqId: game.checked,
    ...(viewer === game.goddess
      ? { showRoleResult: flag(!isEvil(game.roleOf(game.checked!))) }
      : { showRoleResultText: `女神查验了${game.checked! + 1}号，结果只有女神知道` }),
  }),
  [Phase.evilDiscussion]: speechData,
  [Phase.knifeResult]: ({ knifeResult }) => ({
    killResult: flag(knifeResult!.isMerlin),
    killSeqId: knifeResult!.killed,
    killAttackList: knifeResult!.marks,
  }),
}

const waitingGame = {
  status: Phase.waiting,
  round: 0,
  statusData: {},
  taskResult: {},
  roleShowText: '',
  bolFAttack: 0,
  bolForceTeamRound: 0,
  bolProtectRound: 0,
} as const

const gameState = ({ table }: Place, now: number, viewer: number | undefined): TeamVoteGame => {
  const { gId, game } = table
  const serverTime = seconds(now)
  if (!game) return { gId, serverTime, overTime: serverTime, ...waitingGame }
  const isInMission = game.phase >= Phase.captainPicks && game.phase <= Phase.missionResult
  return {
    gId,
    status: game.phase,
    round: game.round,
    serverTime,
    overTime: game.isOver ? serverTime : seconds(game.endsAt),
    statusData: {
      // Clients keep the data of a phase until the next one and need the holders in all.
      historyGoddessSeqList: game.goddesses,
      ...phaseData[game.phase]?.(game, viewer),
    },
    taskResult: taskResults(game.missions),
    roleShowText: viewer === undefined ? '' : dealText(game.roleOf(viewer), game.roles, viewer),
    bolFAttack: flag(viewer !== undefined && game.canProposeKnife(viewer)),
    bolForceTeamRound: flag(isInMission && game.isForced),
    bolProtectRound: flag(isInMission && isProtected(game.seats.length, game.round)),
  }
}

const poolOffer = (lobby: Lobby, viewer: Player) => {
  const match = lobby.poolMatch(viewer)
  return {
    parcelStatus: flag(lobby.isPooling(viewer)),
    haveMatchRoom: flag(match),
    ...(match && {
      zRoomId: match.zId,
      gameId: match.table.gId,
      roomUserList: match.table.sitters.map(({ player }) => ({
        portraitUrl: player.record.userBase.portraitUrl,
      })),
    }),
  }
}

export const statusFor = (lobby: Lobby, place: Place, viewer: Player): TeamVoteStatus => {
  const { room, table } = place
  const { game, messages } = table
  const seat = table.seatOf(viewer)
  const userList = seatList(lobby, place, viewer)
  const isSpeaking = game?.phase === Phase.speeches && seat === game.speaker
  return {
    lastMId: messages.lastId,
    bolSpectator: flag(seat === undefined),
    spectatorNum: room.activeSpectators(table).length,
    bolExtraTime: flag(game?.phase === Phase.speeches && game.hasExtraTime),
    bolAddTimeEnable: flag(isSpeaking && !game.hasExtraTime && !game.isSpeechOver),
    nextGId: game?.isOver ? room.table.gId : 0,
    zroom: {
      ...zroomOf(room),
      gId: table.gId,
      hostBackGroundList: backgroundList(room.background),
    },
    game: gameState(place, lobby.services.now(), seat),
    user:
      seat === undefined ? spectatorRecord(lobby, table.gId, viewer, viewer) : userList.user[seat],
    userList,
    msgList: messages.logFor(seat),
    guideList: { guide: [] },
    parcelInfo: poolOffer(lobby, viewer),
    ...(game?.phase === Phase.roleGrab && {
      selectRoleConf: { roleNum: game.offers.length, roleList: game.offers },
    }),
  }
}
