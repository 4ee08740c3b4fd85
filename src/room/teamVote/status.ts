import { $API } from '@/api'
import {
  type ImReply,
  type Sent,
  type TeamVoteGame,
  TeamVotePhase,
  type TeamVoteStatus,
} from '@/records'
import { useGame } from '@/store'
import { applyLog, typedLogKinds } from '@/room/session/messages'
import { newStatus } from '@/room/session/newStatus'
import { registerNextGame } from '@/room/session/nextGame'
import { takeRoomState } from '@/room/session/roomState'
import { takeGameLog } from './gameLog'
import { takeGuideTips } from './guideTips'
import { announce, enterPhase, isSpeechPhase } from './phases'
import { gameOBack } from './result'
import { currentVariant } from './variant'
import { seatLine } from './voiceLines'

const captainBannerTime = 2000

const isBetween = (phase: number, from: number, to: number) => from <= phase && phase <= to

/** The last moment of a phase leaves nothing to count; the time of the phase before must not stay. */
const restartCountdown = ({ overTime, serverTime }: TeamVoteGame) =>
  useGame().setTimer(Math.max(0, Math.ceil(overTime - serverTime)))

/**
 * A phase that was heard of late has less time than its first status said: each later one tells at
 * most too much. After a gap it may be that of another proposal, whose time nobody counts yet.
 */
const correctCountdown = (game: TeamVoteGame) => {
  const left = game.overTime - game.serverTime
  const { timerTime } = useGame()
  if (timerTime > left + 1 || (!timerTime && left > 2)) restartCountdown(game)
}

const takeRoom = (status: TeamVoteStatus) => {
  const game = useGame()
  const { zroom } = status
  takeRoomState(status)
  currentVariant().beforeSeatUpdate?.(game.gameUserList, status.userList)
  game.setGameUserList(status.userList)
  if (zroom.roleConfig) {
    game.setNumberLimit(zroom.roleConfig.max)
    game.setRoleSet(zroom.roleConfig.roleData)
  }
  game.setRoomPlayerNum(zroom.num)
  if (zroom.backGroundIndex !== undefined) game.setCurrentRoomBg(zroom.backGroundIndex)
  game.setRoomBgList(zroom.hostBackGroundList ?? [])
  game.setShowTimeAddBtn(status.bolAddTimeEnable === 1)
  game.setBolExtraTime(status.bolExtraTime === 1)
  if (status.bolExtraTime === 0) game.setOnceRoundAddTime(true)
}

/** Panels follow the announcement of their phase, in some rooms a moment later. */
const afterAnnouncement = ({ game: { gId, status } }: TeamVoteStatus, show: () => void) => {
  const game = useGame()
  const delay = currentVariant().phaseDelay?.(status)
  if (!delay) return show()
  const phase = game.announcedPhase
  setTimeout(() => {
    if (game.announcedPhase === phase && game.newestStatus.gId === gId) show()
  }, delay)
}

/** Whose turn it is, from the proposal to the check that follows the mission; nobody's later. */
const captainOf = ({ game: { status }, userList }: TeamVoteStatus) =>
  isBetween(status, TeamVotePhase.captainPicks, TeamVotePhase.goddessResult)
    ? userList.user.find((seat) => seat.userGame?.isCaptain === 1)?.userGame?.seqId
    : undefined

/** A new captain: his banner, and what kind of proposal it is. */
const announceCaptain = (status: TeamVoteStatus, captain: number) => {
  const game = useGame()
  const { game: reply } = status
  afterAnnouncement(status, () => {
    game.setShowLeaderSelAll(true)
    setTimeout(() => game.setShowLeaderSelAll(false), captainBannerTime)
  })
  restartCountdown(reply)
  game.setIsBolForceTeamRound(reply.bolForceTeamRound === 1)
  if (game.isBolForceTeamRound) {
    announce({ tip: '强制轮，组队失败坏人胜', lines: ['qiangzhilun.mp3'] })
  } else if (reply.bolProtectRound) {
    announce({ tip: '保护轮，需要两张失败票', lines: ['baohulun.mp3'] })
  } else {
    announce({ tip: '队长请组队', lines: [...seatLine(captain), 'set_team.mp3'], waits: true })
  }
}

const takeSpeaker = ({ game: reply, userList, bolExtraTime }: TeamVoteStatus) => {
  const game = useGame()
  const { videoSeqId } = reply.statusData
  if (videoSeqId === undefined) return
  const speaker = userList.user.find((seat) => seat.userGame?.seqId === videoSeqId)
  if (speaker?.userBase.tolvaneId) game.setToSayTolvaneId(speaker.userBase.tolvaneId)
  const variant = currentVariant()
  const isNewSpeaker = videoSeqId !== game.videoSeqId
  const hasMoreTime = bolExtraTime === 1 && game.onceRoundAddTime
  game.setVideoSeqId(videoSeqId)
  // Again after the announcement of the phase: who joins it must learn who speaks.
  if (variant.speakerTip) game.setTip(variant.speakerTip(videoSeqId))
  if (hasMoreTime) game.setOnceRoundAddTime(false)
  if (variant.restartsSpeechCountdown(isNewSpeaker || hasMoreTime)) restartCountdown(reply)
}

const endGame = ({ nextGId }: TeamVoteStatus) => {
  const game = useGame()
  const ask: Parameters<typeof registerNextGame>[1] = (ended) =>
    $API.short.gameO({ ...ended, lastMId: currentVariant().resultCursor() })
  if (!registerNextGame(nextGId, ask, gameOBack)) return
  game.setIsBolForceTeamRound(false)
  game.setIsBanned(false)
  game.setToSayTolvaneId('')
  game.setTimerAnimal(0)
  game.setTipIsShow(false)
  game.setPlayerList([])
  game.readListClear()
}

/** Whether the player leads the team, or is in it. */
const takeOwnPart = ({ game: { status }, user }: TeamVoteStatus) => {
  const game = useGame()
  const hasTeam = status >= TeamVotePhase.captainPicks && status < TeamVotePhase.evilDiscussion
  game.setIsCaptain(hasTeam ? (user.userGame?.isCaptain ?? 0) : 0)
  game.setIsMember(hasTeam ? (user.userGame?.isMember ?? 0) : 0)
}

/** Captain, team and missions change together with the phase: panels compare them. */
const beginPhase = (status: TeamVoteStatus, captain?: number) => {
  const game = useGame()
  const { currentCaptain, gameStatus } = game
  // A room that tells its phase again still shows it.
  game.setIsPhasePast(
    gameStatus !== status.game.status || (captain ?? currentCaptain) !== currentCaptain,
  )
  afterAnnouncement(status, () => {
    game.setIsPhasePast(false)
    if (captain !== undefined) game.setCurrentCaptain(captain)
    game.setGameStatus(status.game.status)
    game.setTaskResult(status.game.taskResult)
    takeOwnPart(status)
  })
}

const takePhase = (status: TeamVoteStatus) => {
  const game = useGame()
  const { game: reply } = status
  const phase = reply.status

  const captain = captainOf(status)
  // A phone that slept may find the same phase of another proposal, or game.
  const announced = [reply.gId, phase, captain].join()
  const isNewPhase = announced !== game.announcedPhase
  game.setAnnouncedPhase(announced)
  if (phase === TeamVotePhase.captainPicks) {
    game.setChooseTeamerLimit(reply.statusData.teamNum ?? 0)
    if (isNewPhase && captain !== undefined) announceCaptain(status, captain)
  }
  if (isSpeechPhase(phase)) takeSpeaker(status)
  if (phase === TeamVotePhase.over) endGame(status)

  const running = phase > TeamVotePhase.waiting && phase < TeamVotePhase.over
  // What was written before the game is no part of its log, also for who missed the first phase.
  if (running && !game.isStart) game.clearProcessBList()
  game.setStart(running)
  game.setBolFAttack(running && reply.bolFAttack === 1)
  // A player who comes back in the middle of a game still learns whom he knows.
  if (!running) game.setRoleShowText('')
  else if (reply.roleShowText || phase === TeamVotePhase.roleDeal)
    game.setRoleShowText(reply.roleShowText)

  if (phase === TeamVotePhase.waiting || phase === TeamVotePhase.over) game.setIsBanned(false)
  else if (!isSpeechPhase(phase) && phase !== TeamVotePhase.knifePick) game.setIsBanned(true)

  if (!isBetween(phase, TeamVotePhase.beforeKnife, TeamVotePhase.knifeResult))
    game.setCurrentSelKillUser(null)
  if (!isBetween(phase, TeamVotePhase.goddessPick, TeamVotePhase.goddessResult))
    game.setCurrentGodSelUser(null)

  if (!isNewPhase) {
    if (phase === game.gameStatus) {
      game.setTaskResult(reply.taskResult)
      takeOwnPart(status)
    }
    return correctCountdown(reply)
  }
  beginPhase(status, captain)
  game.setStatusData(reply.statusData)
  restartCountdown(reply)
  enterPhase(status)
}

/** Applies a reply of the status poll to the store; panels read only the store. */
export const gameSBack = (reply: ImReply<Sent<TeamVoteStatus>>) => {
  const game = useGame()
  const data = newStatus<TeamVoteStatus>(reply)
  if (!data) return

  game.setZType(data.zroom.zType)
  if (currentVariant().hasGuideTips) takeGuideTips(data.guideList?.guide ?? [])
  const applied = game.underLock('gameTolvaneLock', () => {
    takeRoom(data)
    currentVariant().applyExtras?.(data)
    takePhase(data)
  })
  takeGameLog(data)
  if (currentVariant().hasTypedLog) applyLog(data, typedLogKinds)
  if (applied) {
    game.setLastGameMsgId(data.lastMId)
    game.setOnceGameMsg(false)
  }
}
