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
import { handleNextGameId } from '@/room/session/nextGame'
import { takeRoomState } from '@/room/session/roomState'
import { takeGameLog } from './gameLog'
import { takeGuideTips } from './guideTips'
import { announce, enterPhase, isSpeechPhase } from './phases'
import { gameOBack } from './result'
import { currentVariant } from './variant'
import { seatLine } from './voiceLines'

const captainBannerTime = 2000

const isBetween = (phase: number, from: number, to: number) => from <= phase && phase <= to

/** Sets the countdown to the phase's time left, even to 0: the old phase's time must disappear. */
const restartCountdown = ({ overTime, serverTime }: TeamVoteGame) =>
  useGame().setTimer(Math.max(0, Math.ceil(overTime - serverTime)))

/**
 * Corrects the countdown if it shows too much time, or 0 although time is left. Otherwise never
 * raises it: the status may have arrived late, and then contains too much time.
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

/**
 * Calls `show`, which opens the panels of a phase. Some rooms first wait, so that the player hears
 * the announcement; then `show` is only called if the phase and the game are still the same.
 */
const afterAnnouncement = ({ game: { gId, status } }: TeamVoteStatus, show: () => void) => {
  const game = useGame()
  const delay = currentVariant().phaseDelay?.(status)
  if (!delay) return show()
  const phase = game.announcedPhase
  setTimeout(() => {
    if (game.announcedPhase === phase && game.newestStatus.gId === gId) show()
  }, delay)
}

/** Returns the captain's seat; undefined except in the phases `captainPicks` to `goddessResult`. */
const captainOf = ({ game: { status }, userList }: TeamVoteStatus) =>
  isBetween(status, TeamVotePhase.captainPicks, TeamVotePhase.goddessResult)
    ? userList.user.find((seat) => seat.userGame?.isCaptain === 1)?.userGame?.seqId
    : undefined

/**
 * Shows a new captain's banner, and announces the round. In a forced round, evil wins if the team
 * is rejected; in a protected round, a mission fails only with two fail cards.
 */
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
  // Set the tip at every status, because the announcement of a phase overwrites it.
  if (variant.speakerTip) game.setTip(variant.speakerTip(videoSeqId))
  if (hasMoreTime) game.setOnceRoundAddTime(false)
  if (variant.restartsSpeechCountdown(isNewSpeaker || hasMoreTime)) restartCountdown(reply)
}

const endGame = ({ nextGId }: TeamVoteStatus) => {
  const game = useGame()
  const ask: Parameters<typeof handleNextGameId>[1] = (ended) =>
    $API.short.gameO({ ...ended, lastMId: currentVariant().resultCursor() })
  if (!handleNextGameId(nextGId, ask, gameOBack)) return
  game.setIsBolForceTeamRound(false)
  game.setIsBanned(false)
  game.setToSayTolvaneId('')
  game.setTimerAnimal(0)
  game.setTipIsShow(false)
  game.setPlayerList([])
  game.readListClear()
}

/** Stores whether the player is the captain or a member of the team. */
const takeOwnPart = ({ game: { status }, user }: TeamVoteStatus) => {
  const game = useGame()
  const hasTeam = status >= TeamVotePhase.captainPicks && status < TeamVotePhase.evilDiscussion
  game.setIsCaptain(hasTeam ? (user.userGame?.isCaptain ?? 0) : 0)
  game.setIsMember(hasTeam ? (user.userGame?.isMember ?? 0) : 0)
}

/**
 * Stores phase, captain, missions and the player's part in the team at the same moment, because the
 * panels need values that belong together.
 */
const beginPhase = (status: TeamVoteStatus, captain?: number) => {
  const game = useGame()
  const { currentCaptain, gameStatus } = game
  // After a change of phase or captain, the panels show the old phase until the announcement has
  // been heard: mark the old phase as over until then.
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
  // Compare game, phase and captain: after a sleep, the phone may find the same phase, but of
  // another captain or game.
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
  // Clear messages from before the game, even if the phone has missed the game's first phase.
  if (running && !game.isStart) game.clearProcessBList()
  game.setStart(running)
  game.setBolFAttack(running && reply.bolFAttack === 1)
  // Keep the text about known players until the game ends: later statuses may leave it out.
  if (!running) game.setRoleShowText('')
  else if (reply.roleShowText || phase === TeamVotePhase.roleDeal)
    game.setRoleShowText(reply.roleShowText)

  if (phase === TeamVotePhase.waiting || phase === TeamVotePhase.over) game.setIsBanned(false)
  else if (!isSpeechPhase(phase) && phase !== TeamVotePhase.assassinationPick)
    game.setIsBanned(true)

  if (!isBetween(phase, TeamVotePhase.beforeAssassination, TeamVotePhase.assassinationResult))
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

/** Applies a reply of the status poll to the store, from which the panels read. */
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
