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
import { takeKick } from '@/room/session/kick'
import { applyMessages, newestId, oldestFirst } from '@/room/session/messages'
import { registerStatus } from '@/room/session/newStatus'
import { handleResultOnce, registerNextGame } from '@/room/session/nextGame'
import { takeRoomState } from '@/room/session/roomState'
import { showDayOrNight } from '@/room/storyteller/dayOrNight'
import { playStorySounds } from '@/room/storyteller/sounds'
import { isEvilRole } from '@/room/storyteller/roles'
import { fetchTalks } from '@/room/storyteller/talks/talks'
import { fetchVotes } from '@/room/storyteller/votes/votes'
import { useGame } from '@/store'
import { framePainted } from '@/utils/timers'
import { askRole, beginStep } from './night'
import { forgetAction } from './nightAction'
import { displayOf, seatIn } from './phaseDisplay'

const soundDelay = 1000
const bannerTime = 1500

const kickIn = ({ bolActiveKickOut, bolKickOut }: StorytellerStatus) => {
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

/** This log has no cursor: the server sends it whole, or as much of its end as it keeps. */
const takeLog = ({ msgList }: StorytellerStatus) => {
  const game = useGame()
  const entries = oldestFirst(msgList)
  const old = game.processBList
  if (entries.length && (entries.length !== old.length || newestId(entries) !== newestId(old)))
    game.setProcessBList(entries)
}

/** 1 = the evil side won, 2 = the good side. Afterwards the player's role has its say. */
const sounds: Readonly<Record<string, { readonly side: string; readonly take: number }>> = {
  1: { side: 'bad_success', take: 2 },
  2: { side: 'good_success', take: 1 },
}

const showResult = (result: GameOverRes) => {
  handleResultOnce(result)
  const sound = sounds[result.gameResult]
  if (!sound) return
  const role = result.user?.userGame?.selfRole
  const clips = [sound.side, ...(role ? [`Role-${role}-15000-${sound.take}`] : [])]
  setTimeout(() => playStorySounds(...clips), soundDelay)
}

const takeSigns = ({ game: state }: StorytellerStatus) => {
  const game = useGame()
  const { tip, seconds, speaker, nominations = 'closed' } = displayOf(state)
  if (tip) game.setTipB(tip)
  if (seconds !== undefined) game.setVoteCountDownTime(seconds)
  if (speaker !== undefined) game.setTalkPlayer(speaker)
  game.setNominations(nominations)
  game.setPhaseLeft(state.overTime - state.serverTime)
}

/** Players on the block, also for who joins during a speech or a vote; the day ends with them. */
const takeBlock = ({ status: phase, statusData }: StorytellerStatus['game']) => {
  const game = useGame()
  const isOpen = phase >= Phase.speeches && phase <= Phase.execution
  game.setRoundPkData(isOpen ? (statusData?.roundPkData ?? game.roundPkData) : [])
}

const takeVictim = ({ status: phase, statusData }: StorytellerStatus['game']) => {
  const game = useGame()
  if (phase === Phase.nightActions) game.setRoundNightDieSeqId(null)
  if (phase === Phase.nightInformation || phase === Phase.dawn)
    game.setRoundNightDieSeqId(seatIn(statusData?.roundNightDieSeqId) ?? null)
}

/** Day or night, with the banner that tells of it; who comes into a running game sees none. */
const takeTime = ({ status: phase, round }: StorytellerStatus['game'], isEntry: boolean) => {
  const game = useGame()
  // The night falls when the player has read his role.
  if (phase === Phase.roleBoard || phase === Phase.roleDeal) return
  const time = phase > Phase.roleDeal && round % 2 ? 'night' : 'day'
  if (time === game.currentGameTime) return
  game.setCurrentGameTime(time)
  if (!isEntry && game.isStart) showDayOrNight(bannerTime)
}

/** A game that was called off begins anew under its old id. */
const clearCalledOff = () => {
  clearGame()
  useGame().clearProcessBList()
  forgetAction()
}

const beginPhase = ({ game: state }: StorytellerStatus) => {
  const game = useGame()
  const { status: phase, serverTime, statusStartTime = serverTime } = state
  const isEntry = game.phase < 0 || game.isVideo
  if (phase === Phase.waiting && game.isStart) clearCalledOff()
  game.setPhaseAge(serverTime - statusStartTime)
  game.setGameStatus(phase)
  game.setStart(phase > Phase.roleBoard && phase < Phase.over)
  takeVictim(state)
  takeTime(state, isEntry)
  beginStep(phase)
  if (phase === Phase.roleBoard) reportNewcomer('新用户-开始-Ostravel(AI)', 'StartTime')
}

/** What other requests tell of a phase; the screen doesn't wait until they are out. */
const askMore = async (needsTalks: boolean, needsVotes: boolean) => {
  const game = useGame()
  const { gameId } = game
  await framePainted()
  if (game.gameId !== gameId) return
  if (needsTalks) void fetchTalks()
  if (needsVotes) void fetchVotes()
  void askRole()
}

/**
 * Applies a reply of the status poll of a room without a storyteller: the room, its seats, the log,
 * the phase, and what it brings the player's role.
 */
export const gameCSBack = (sent: ApiReply<Replies['g/ostravelstatus']>) => {
  if (!isAccepted(sent)) return
  const reply = received<StorytellerStatus>(sent as Sent<StorytellerStatus>)
  const kick = kickIn(reply)
  takeKick(kick)
  // To the room he only watches by now: he would be let into its next game as a spectator.
  if (kick !== ImCode.ok || !reply.game || !registerStatus(reply.game)) return
  const game = useGame()
  const { status: phase, statusData, round } = reply.game
  // A phone that slept may find the same phase of another day.
  const isNewPhase = phase !== game.phase || round !== game.round
  game.setZType(reply.zroom.zType)
  const needsTalks = phase >= Phase.roleDeal && isNewPhase && game.onceGameChat
  takeLog(reply)
  takeRoom(reply)
  // Gifts come as pushes alone, from now on. Not every server says what was the last message before.
  if (game.onceMsg) applyMessages({ lastMId: reply.lastMId ?? newestId(game.processBList) })

  // Once more when the vote is over: the last voices came with its end.
  const needsVotes = [phase, game.phase].includes(Phase.vote) || game.isHistoryRequested
  game.setIsHistoryRequested(false)
  if (phase === Phase.over) {
    game.clearGameBPlayerTag()
    registerNextGame(reply.nextGId, $API.short.gameCO, showResult)
  }
  game.setStatusData(statusData)
  takeSigns(reply)
  takeBlock(reply.game)
  if (isNewPhase) beginPhase(reply)
  void askMore(needsTalks, needsVotes)
}
