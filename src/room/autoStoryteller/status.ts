import { $API } from '@/api'
import {
  ApiErrno,
  type AutoStorytellerReply,
  type GameOverRes,
  ImCode,
  isSet,
  StorytellerPhase as Phase,
} from '@/records'
import { useGame } from '@/store'
import { effect } from '@/room/voice/effect'
import { takeKick } from '@/room/session/kick'
import { oldestFirst } from '@/room/session/messages'
import { isOutdated } from '@/room/session/newStatus'
import { keepResult, takeNextGame } from '@/room/session/nextGame'
import { takeRoomState } from '@/room/session/roomState'
import { fetchTalks } from '../storyteller/talks'
import { fetchVotes } from '../storyteller/votes'

const soundDelay = 1000
const evilRoles: readonly number[] = [1, 2, 3, 4, 5]

/** Phases whose data goes on changing while they last: speeches, nominations, votes, executions. */
const changing: readonly number[] = [8000, 9000, 9100, 10500, 11000, 12000, 13000, 15000]

const kickIn = ({ bolActiveKickOut, bolKickOut }: AutoStorytellerReply) => {
  if (isSet(bolActiveKickOut)) return ImCode.kickedOut
  return isSet(bolKickOut) ? ImCode.offlineTooLong : ImCode.ok
}

const takeRoom = (status: AutoStorytellerReply) => {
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
  game.setBadPerson(evilRoles.includes(selfRole))
  if (canVote !== undefined) game.setCanVote(isSet(canVote))
}

/** This log has no cursor: the server sends it whole, so its length tells whether it grew. */
const takeLog = ({ msgList }: AutoStorytellerReply) => {
  const game = useGame()
  const entries = oldestFirst(msgList)
  if (entries.length && entries.length !== game.processBList.length) game.setProcessBList(entries)
}

/** 1 = the evil side won, 2 = the good side. Afterwards the player's role has its say. */
const sounds: Readonly<Record<string, { readonly side: string; readonly take: number }>> = {
  1: { side: 'bad_success', take: 2 },
  2: { side: 'good_success', take: 1 },
}

const showResult = (result: GameOverRes) => {
  keepResult(result)
  const sound = sounds[result.gameResult]
  if (!sound) return
  const role = result.user?.userGame?.selfRole
  const clips = [sound.side, `Role-${role}-15000-${sound.take}`]
  setTimeout(
    () =>
      useGame().setGameCBgAudioArray(clips.map((clip) => effect(`_doc/gamecMusic/${clip}.mp3`))),
    soundDelay,
  )
}

/**
 * Applies a reply of the status poll of a room without a storyteller: the room, its seats, the log
 * and the phase. What the night brings a role is the room page's.
 */
export const gameCSBack = (reply: AutoStorytellerReply) => {
  if (reply.error.errno !== ApiErrno.ok) return
  takeKick(kickIn(reply))
  if (isOutdated(reply.game)) return
  const game = useGame()
  const { status: phase, statusData } = reply.game
  game.setZType(reply.zroom.zType)
  if (phase >= Phase.roleDeal && game.onceGameChat) void fetchTalks()
  takeLog(reply)
  takeRoom(reply)

  if (phase === Phase.vote || game.isHistoryRequested) {
    game.setIsHistoryRequested(false)
    void fetchVotes()
  }
  if (phase === Phase.over) {
    game.clearGameBPlayerTag()
    takeNextGame(reply.nextGId, $API.short.gameCO, showResult)
  }
  if (phase === game.gameStatus && !changing.includes(phase)) return
  game.setGameStatus(phase)
  game.setStatusData(statusData)
  game.setStart(phase > Phase.roleBoard && phase < Phase.over)
}
