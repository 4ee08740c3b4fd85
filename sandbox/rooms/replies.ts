/*
 * Turns the state of rooms and team vote games into the records that clients receive, each cut
 * down to what one viewer may know. A status starts from the viewer's seat, which is undefined for
 * a spectator; seatList then builds the seats through gameFields, and gameState adds the phase,
 * the mission history and the hints. The final result reuses the same seat list and splits it into
 * the two sides. Nothing is stored here, so each reply reflects the table passed in, which may be
 * an earlier one than the room's current table.
 */
import {
  type GameOverRes,
  type SeatList,
  type SeatUser,
  type TakenSeat,
  type TaskResults,
  type TeamVoteGame,
  TeamVotePhase as Phase,
  type TeamVoteStatus,
  type TeamVoteStatusData,
  type UserGame,
  type Zroom,
} from '../../src/records'
import type { Player } from '../world'
import type { Game } from './game'
import { isEvil, maxPlayers } from './lineUp'
import type { Lobby, Place } from './lobby'
import { isProtected } from './missions'
import { knifePrice } from './moves'
import { endingTexts, type Mission, mvps } from './outcome'
import { experienceOf, type Room } from './room'
import type { Services } from './services'
import { dealText } from './sight'

/**
 * Seat 0 is falsy, so callers pass comparisons such as seat === game.captain here, never a bare
 * seat number.
 */
const flag = (value: unknown): 0 | 1 => (value ? 1 : 0)
const seconds = (ms: number) => Math.floor(ms / 1000)

/**
 * This one object stands in for every empty seat, so it must not be changed. It has no userGame,
 * which readers of a seat list must allow for.
 */
const emptySeat: SeatUser = {
  isSelf: 0,
  isEmpty: 1,
  isHost: 0,
  userBase: {},
  userOutcome: { experience: 0, expLevel: 'Lv.1', expLevelNum: 1, totalNum: 0, winRate: '0.0%' },
  userAsset: {},
  userFollow: { hasFollow: 0, hasFollowed: 0, followNum: 0, fansNum: 0 },
  userMedal: { achievedNum: 0, achievedMedal: [] },
}

const backgrounds = [
  { goods_index: 1, goods_id: 0, name: '月夜酒馆' },
  { goods_index: 2, goods_id: 0, name: '圆桌大厅' },
  { goods_index: 3, goods_id: 3003, name: '迷雾森林' },
  { goods_index: 4, goods_id: 3004, name: '王城之巅' },
]
/**
 * A goods_id of 0 marks a background that can be used without owning anything: index 1 gives true,
 * while index 3 and an unknown index give false.
 */
export const ownsBackground = (index: number) =>
  backgrounds.some(({ goods_index, goods_id }) => goods_index === index && !goods_id)

/**
 * Describes the room's current table. When the status concerns an earlier table, statusFor
 * overwrites gId, but the player count and isStarted still come from the current one.
 */
export const zroomOf = (room: Room): Zroom => ({
  zId: room.zId,
  type: flag(room.isPrivate),
  zType: room.zType,
  gameType: room.gameType,
  gId: room.table.gId,
  isStarted: flag(room.table.isRunning),
  isFull: flag(room.table.sitters.length >= room.max),
  hostUserId: room.host?.record.userBase.tolvaneId ?? 0,
  name: room.name,
  num: room.table.sitters.length,
  lockSeats: Array.from({ length: maxPlayers - room.max }, (_, i) => room.max + i),
  roleConfig: { max: room.max, roleData: room.roleData },
  backGroundIndex: room.background,
})

/** One row of the lobby's lists. */
export const roomListItem = (room: Room) => {
  // Seated players are counted without the spectators in player_num, whereas userCount adds those
  // online and the robots that watch.
  const { sitters } = room.table
  const host = room.host?.record.userBase
  return {
    zroom_id: room.zId,
    game_id: room.table.gId,
    game_type: room.gameType,
    ztype: room.zType,
    status: flag(room.table.isRunning),
    zroom_player_limit: room.max,
    player_num: sitters.length,
    roomPic: '',
    roomName: room.name,
    host_user_info: { portrait: host?.cdnPortraitUrl ?? '', nick_name: host?.nickName ?? '' },
    hotPoint: 0,
    userCount: sitters.length + room.activeSpectators(room.table).length,
  }
}

type GameFields = Omit<UserGame, 'gId' | 'seqId' | 'isReady' | 'isOffline'>

/** What the viewer, by his seat, may know of a seat in the game. */
const gameFields = (game: Game, seat: number, viewer: number | undefined): GameFields => {
  // The range checks on phase below depend on the numeric order of the Phase values, so a new
  // phase must be put in the right place.
  const { phase } = game
  const isSelf = seat === viewer
  // Only the viewer's own seat gets these fields; they are spread after selfRole: 0 and so replace
  // it. For other seats showRole alone tells what the viewer may see.
  const own = {
    selfRole: game.roleOf(seat),
    attackCoin: knifePrice(game.roleOf(seat)),
    fAttackTTL: game.knifePauseOf(seat),
  }
  // Knife proposals go to evil viewers only. A spectator has no seat and gets an empty list.
  // Proposals are listed at the seat they target, so a seat aimed at by two players has two
  // entries.
  const seesKnives = viewer !== undefined && isEvil(game.roleOf(viewer))
  return {
    selfRole: 0,
    ...(isSelf && own),
    showRole: game.seenBy(viewer, seat),
    isCaptain: flag(
      phase >= Phase.captainPicks && phase < Phase.beforeKnife && seat === game.captain,
    ),
    isMember: flag(
      phase >= Phase.captainPicks && phase < Phase.beforeKnife && game.team.includes(seat),
    ),
    isGoddess: flag(seat === game.goddess),
    attackData:
      phase === Phase.knifePick && seesKnives
        ? [...game.knives]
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
      phase === Phase.knifeResult
        ? game.knifeResult!.marks.filter((mark) => mark.acceptAttackSeqId === seat)
        : [],
  }
}

const noGame: GameFields = { selfRole: 0, showRole: 0 }

/**
 * Players get their own record whole, and other people's as services.seenBy presents it.
 */
const recordSeenBy = (services: Services, viewer: Player, player: Player) =>
  viewer === player ? player.record : services.seenBy(viewer, player)

/**
 * Keys count from 1, while seat numbers in the records stay zero-based, such as "0,3". isSuccess
 * has three states: 0 undecided, 1 success, 2 failure.
 */
const taskResults = (missions: readonly Mission[]): TaskResults =>
  Object.fromEntries(
    missions.map(({ teamSize, proposals, failedBy, isSuccess }, index) => {
      // The number of bad cards is added to a success as well, since a protected mission can
      // succeed despite one.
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

/**
 * Phases without an entry add no data of their own, which is why the lookup in gameState uses an
 * optional call.
 */
const phaseData: Readonly<Record<number, PhaseData>> = {
  [Phase.captainPicks]: teamData,
  [Phase.speeches]: speechData,
  [Phase.captainConfirms]: teamData,
  // The result shown is that of the latest proposal, so this phase needs at least one proposal in
  // the current mission.
  [Phase.teamVoteResult]: ({ mission }) => ({
    teamResult: flag(mission.proposals.at(-1)!.isApproved),
  }),
  // The tip would give away a side, so good players and spectators get an empty text.
  [Phase.missionCards]: (game, viewer) => ({
    badRoleTips: viewer !== undefined && isEvil(game.roleOf(viewer)) ? missionTip(game) : '',
  }),
  [Phase.goddessPick]: ({ goddess }) => ({ curGoddessSeqId: goddess }),
  // The goddess alone learns the result, with 1 for a good player. Others read just who was
  // checked, counted from 1: seat 4 appears as 5号.
  [Phase.goddessResult]: (game, viewer) => ({
    showCheckSeqId: game.checked,
    ...(viewer === game.goddess
      ? { showRoleResult: flag(!isEvil(game.roleOf(game.checked!))) }
      : { showRoleResultText: `女神查验了${game.checked! + 1}号，结果只有女神知道` }),
  }),
  [Phase.evilDiscussion]: speechData,
  // Reads knifeResult without a check, so it must be set before the game enters this phase.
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

/**
 * Here viewer is a seat number, and seat 0 is valid: compare it with undefined and don't test
 * whether it is truthy.
 */
const gameState = ({ table }: Place, now: number, viewer: number | undefined): TeamVoteGame => {
  const { gId, game } = table
  const serverTime = seconds(now)
  // Equal times leave no countdown to show while no game exists.
  if (!game) return { gId, serverTime, overTime: serverTime, ...waitingGame }
  // The forced and protected marks are limited to the phases of a mission and are 0 before and
  // after.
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

const hostBackgrounds = (room: Room) =>
  backgrounds.map((background) => ({
    ...background,
    can_use: flag(!background.goods_id),
    now_use: flag(background.goods_index === room.background),
  }))

const poolOffer = (lobby: Lobby, viewer: Player) => {
  // Without a match, the spread below adds nothing and the room fields are absent, not empty.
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

/**
 * A seqId of -1 marks somebody without a seat, and noGame keeps roles out of the record.
 */
const spectatorRecord = (lobby: Lobby, gId: number, viewer: Player, player: Player): TakenSeat => ({
  ...recordSeenBy(lobby.services, viewer, player),
  isSelf: flag(player === viewer),
  isEmpty: 0,
  isHost: 0,
  userGame: { gId, seqId: -1, isReady: 0, isOffline: 0, ...noGame },
})

export const spectatorList = (lobby: Lobby, { room, table }: Place, viewer: Player): SeatList => {
  const user = room
    .activeSpectators(table)
    .map((player) => spectatorRecord(lobby, table.gId, viewer, player))
  return { userNum: user.length, user }
}

/**
 * The user array keeps empty seats in place, because statusFor looks up the viewer by seat number.
 * userNum counts the occupied seats only, so it can be smaller than the array's length.
 */
const seatList = (lobby: Lobby, { room, table }: Place, viewer: Player): SeatList => {
  const viewerSeat = table.seatOf(viewer)
  // Viewers in knowsRoles see each role: that showRole is spread after the game fields so that it
  // wins over the restricted one.
  const knowsRoles = table.knowsRoles.has(viewer)
  const user = table.seats.map((sitter, seat): SeatUser => {
    if (!sitter) return emptySeat
    const fields = table.game ? gameFields(table.game, seat, viewerSeat) : noGame
    return {
      ...recordSeenBy(lobby.services, viewer, sitter.player),
      isSelf: flag(sitter.player === viewer),
      isEmpty: 0,
      isHost: flag(sitter.player === room.host),
      userGame: {
        gId: table.gId,
        seqId: seat,
        isReady: flag(room.isReady(sitter)),
        isOffline: flag(room.isOffline(sitter)),
        ...fields,
        ...(knowsRoles && { showRole: table.game?.roleOf(seat) ?? 0 }),
      },
    }
  })
  return { userNum: table.sitters.length, user }
}

export const statusFor = (lobby: Lobby, place: Place, viewer: Player): TeamVoteStatus => {
  const { room, table } = place
  const { game, messages } = table
  const seat = table.seatOf(viewer)
  const userList = seatList(lobby, place, viewer)
  // Extra time is offered to the current speaker alone, and only until it has been used or the
  // speech is over.
  const isSpeaking = game?.phase === Phase.speeches && seat === game.speaker
  return {
    lastMId: messages.lastId,
    bolSpectator: flag(seat === undefined),
    spectatorNum: room.activeSpectators(table).length,
    bolExtraTime: flag(game?.phase === Phase.speeches && game.hasExtraTime),
    bolAddTimeEnable: flag(isSpeaking && !game.hasExtraTime && !game.isSpeechOver),
    nextGId: game?.isOver ? room.table.gId : 0,
    zroom: { ...zroomOf(room), gId: table.gId, hostBackGroundList: hostBackgrounds(room) },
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

/**
 * Clients get "ping" until the game has an outcome, so this can be asked at any time.
 */
export const resultFor = (lobby: Lobby, place: Place, viewer: Player): GameOverRes | 'ping' => {
  const { table } = place
  const { game } = table
  if (!game?.outcome) return 'ping'
  const seat = table.seatOf(viewer)
  const { isGoodWin, ending } = game.outcome
  const best = mvps(game.missions, game.roles)
  // Empty seats must go first, because side reads userGame of each remaining entry.
  const players = seatList(lobby, place, viewer).user.filter((user) => !user.isEmpty)
  // Sorts by showRole, so it depends on the viewer being shown the real roles by now. The role is
  // copied to selfRole, which gameFields leaves at 0 for other seats.
  const side = (evil: boolean): SeatList => {
    const user = players
      .filter(({ userGame }) => isEvil(userGame!.showRole) === evil)
      .map((user) => ({
        ...user,
        userGame: { ...user.userGame!, selfRole: user.userGame!.showRole },
      }))
    return { userNum: user.length, user: user as TakenSeat[] }
  }
  return {
    gameResult: flag(isGoodWin),
    resType: ending,
    resultText: endingTexts[ending],
    bolSelfEvil: flag(seat !== undefined && isEvil(game.roleOf(seat))),
    addExperience: seat === undefined ? 0 : experienceOf(game),
    medalCompleteList: [],
    niceMvpSeqId: best.good,
    badMvpSeqId: best.evil,
    user:
      seat === undefined
        ? spectatorRecord(lobby, table.gId, viewer, viewer)
        : (players.find(({ isSelf }) => isSelf) as TakenSeat),
    niceUser: side(false),
    badUser: side(true),
  }
}
