import { reportNewcomer } from '@/account/newcomer'
import { $API } from '@/api'
import {
  type ApiReply,
  AutoStorytellerPhase as Phase,
  type GameOverRes,
  ImCode,
  isAccepted,
  received,
  type Replies,
  type Sent,
  type StorytellerStatus,
} from '@/records'
import { clearGame } from '@/room/session/clearAllStatus'
import { storeIfRemoved } from '@/room/session/kick'
import { newestId, oldestFirst, showNewMessages } from '@/room/session/messages'
import { registerStatus } from '@/room/session/newStatus'
import { handleNextGameId, handleResultOnce } from '@/room/session/nextGame'
import { takeRoomState } from '@/room/session/roomState'
import { showDayOrNight } from '@/room/storyteller/dayOrNight'
import { playStorySounds } from '@/room/storyteller/sounds'
import { isEvilRole } from '@/room/storyteller/roles'
import { fetchTalks } from '@/room/storyteller/talks/talks'
import { fetchVotes } from '@/room/storyteller/votes/votes'
import { useGame } from '@/store'
import { framePainted } from '@/utils/timers'
import { fetchRoleResult, beginStep } from './night'
import { forgetAction } from './nightAction'
import { displayOf, seatOrUndefined } from './phaseDisplay'

const soundDelay = 1000
const bannerTime = 1500

const kickCodeOf = ({ bolActiveKickOut, bolKickOut }: StorytellerStatus) => {
  if (bolActiveKickOut) return ImCode.kickedOut
  return bolKickOut ? ImCode.offlineTooLong : ImCode.ok
}

const takeRoom = (status: StorytellerStatus) => {
  const game = useGame()
  const { zroom, userList, user } = status
  takeRoomState(status)
  game.setZroom(zroom)
  game.setGameUserList(userList)
  game.setRoomPlayerNum(userList.userNum)
  game.setRound(status.game.round)
  game.setCurrentRound(status.game.round)
  if (!user.userGame) return
  const { selfRole, userDieRound, canVote } = user.userGame
  game.setUserDieRound(userDieRound ?? null)
  game.setBadPerson(isEvilRole(selfRole))
  if (canVote !== undefined) game.setCanVote(canVote === 1)
}

/** Stores the status's log if it has changed. That log may contain only the newest entries. */
const takeLog = ({ msgList }: StorytellerStatus) => {
  const game = useGame()
  const entries = oldestFirst(msgList)
  const old = game.processBList
  if (entries.length && (entries.length !== old.length || newestId(entries) !== newestId(old)))
    game.setProcessBList(entries)
}

/**
 * Sounds by result: 1 = the evil side won, 2 = the good side won. The clip `side` plays first, then
 * a comment by the player's role. `comment` is the last number in the name of that second clip.
 */
const sounds: Readonly<Record<string, { readonly side: string; readonly comment: number }>> = {
  1: { side: 'bad_success', comment: 2 },
  2: { side: 'good_success', comment: 1 },
}

const showResult = (result: GameOverRes) => {
  handleResultOnce(result)
  const sound = sounds[result.gameResult]
  if (!sound) return
  const role = result.user?.userGame?.selfRole
  const clips = [sound.side, ...(role ? [`Role-${role}-15000-${sound.comment}`] : [])]
  setTimeout(() => playStorySounds(...clips), soundDelay)
}

const takePhaseDisplay = ({ game: state }: StorytellerStatus) => {
  const game = useGame()
  const { tip, seconds, speaker, nominations = 'closed' } = displayOf(state)
  if (tip) game.setTipB(tip)
  if (seconds !== undefined) game.setVoteCountDownTime(seconds)
  if (speaker !== undefined) game.setTalkPlayer(speaker)
  game.setNominations(nominations)
  game.setPhaseLeft(state.overTime - state.serverTime)
}

/** Stores the candidates for execution until the day ends, because not every status has them. */
const takeExecutionCandidates = ({ status: phase, statusData }: StorytellerStatus['game']) => {
  const game = useGame()
  const isOpen = phase >= Phase.speeches && phase <= Phase.execution
  game.setRoundPkData(isOpen ? (statusData?.roundPkData ?? game.roundPkData) : [])
}

const takeVictim = ({ status: phase, statusData }: StorytellerStatus['game']) => {
  const game = useGame()
  if (phase === Phase.nightActions) game.setRoundNightDieSeqId(null)
  if (phase === Phase.nightInformation || phase === Phase.dawn)
    game.setRoundNightDieSeqId(seatOrUndefined(statusData?.roundNightDieSeqId) ?? null)
}

/**
 * Stores whether it is day or night. If that changes during a game, also shows the sun or moon, but
 * not to a player who has just entered.
 */
const takeTimeOfDay = ({ status: phase, round }: StorytellerStatus['game'], isEntry: boolean) => {
  const game = useGame()
  // Keep the time of day: the first night begins when the role card closes, or with the next phase.
  if (phase === Phase.roleBoard || phase === Phase.roleDeal) return
  const time = phase > Phase.roleDeal && round % 2 ? 'night' : 'day'
  if (time === game.currentGameTime) return
  game.setCurrentGameTime(time)
  if (!isEntry && game.isStart) showDayOrNight(bannerTime)
}

/**
 * Call when a running game is back in the waiting phase, because it was cancelled. The next game
 * has the same id, so the data of the cancelled game must be deleted here.
 */
const clearCancelledGame = () => {
  clearGame()
  useGame().clearProcessBList()
  forgetAction()
}

const beginPhase = ({ game: state }: StorytellerStatus) => {
  const game = useGame()
  const { status: phase, serverTime, statusStartTime = serverTime } = state
  const isEntry = game.phase < 0 || game.isVideo
  if (phase === Phase.waiting && game.isStart) clearCancelledGame()
  game.setPhaseAge(serverTime - statusStartTime)
  game.setGameStatus(phase)
  game.setStart(phase > Phase.roleBoard && phase < Phase.over)
  takeVictim(state)
  takeTimeOfDay(state, isEntry)
  beginStep(phase)
  if (phase === Phase.roleBoard) reportNewcomer('新用户-开始-Ostravel(AI)', 'StartTime')
}

/**
 * Requests the information that the player's role gets and, if needed, conversations and votes.
 * Waits for the next frame first, so that the screen shows the status without delay.
 */
const fetchDetails = async (needsTalks: boolean, needsVotes: boolean) => {
  const game = useGame()
  const { gameId } = game
  await framePainted()
  if (game.gameId !== gameId) return
  if (needsTalks) void fetchTalks()
  if (needsVotes) void fetchVotes()
  void fetchRoleResult()
}

/**
 * Applies a reply of the status poll of a room without a human storyteller: the room, its seats,
 * the log, the phase and the step of the player's role.
 */
export const gameCSBack = (sent: ApiReply<Replies['g/ostravelstatus']>) => {
  if (!isAccepted(sent)) return
  const reply = received<StorytellerStatus>(sent as Sent<StorytellerStatus>)
  const kick = kickCodeOf(reply)
  storeIfRemoved(kick)
  // If the player was removed, ignore the status: it would make the player a spectator, who then
  // joins the next game.
  if (kick !== ImCode.ok || !reply.game || !registerStatus(reply.game)) return
  const game = useGame()
  const { status: phase, statusData, round } = reply.game
  // If the phone was asleep, the same phase may belong to another day.
  const isNewPhase = phase !== game.phase || round !== game.round
  game.setZType(reply.zroom.zType)
  const needsTalks = phase >= Phase.roleDeal && isNewPhase && game.onceGameChat
  takeLog(reply)
  takeRoom(reply)
  // After entering, store the id of the newest message: pushes are shown only if they are newer.
  // Some servers don't send `lastMId`.
  if (game.onceMsg) showNewMessages({ lastMId: reply.lastMId ?? newestId(game.processBList) })

  // Load the votes during a vote and once more after it: the last votes arrive just before its end.
  const needsVotes = [phase, game.phase].includes(Phase.vote) || game.isHistoryRequested
  game.setIsHistoryRequested(false)
  if (phase === Phase.over) {
    game.clearGameBPlayerTag()
    handleNextGameId(reply.nextGId, $API.short.gameCO, showResult)
  }
  game.setStatusData(statusData)
  takePhaseDisplay(reply)
  takeExecutionCandidates(reply.game)
  if (isNewPhase) beginPhase(reply)
  void fetchDetails(needsTalks, needsVotes)
}
