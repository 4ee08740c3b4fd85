import { $API } from '@/api'
import {
  type CardGameStatus,
  CardGamePhase as Phase,
  type ImReply,
  type Sent,
  type TakenSeat,
} from '@/records'
import { useGame } from '@/store'
import { reportNewcomer } from '@/account/newcomer'
import { applyLog, showNewMessages } from '@/room/session/messages'
import { newStatus } from '@/room/session/newStatus'
import { handleNextGameId, handleResultOnce } from '@/room/session/nextGame'
import { takeRoomState } from '@/room/session/roomState'
import { takeChallenges } from './challenges'
import { opponentsOf } from './opponents'

const noCountdown = -1

const takeRoom = (status: CardGameStatus) => {
  const game = useGame()
  const { zroom, userList, game: reply } = status
  takeRoomState(status)
  const host = userList.user.find(({ isHost }) => isHost)
  game.setHostUserObjet((host as TakenSeat | undefined) ?? {})
  game.setZroom(zroom)
  game.setGameUserSList(userList)
  game.setGameUserList(opponentsOf(userList, game.bolSpectator))
  game.setRoomPlayerNum(userList.userNum)
  game.setRound(reply.round)
  game.setCurrentRound(reply.round)
  game.setCurRoundLuckCard(reply.curRoundLuckCard)
  game.setLastProduceCount(reply.statusData.lastProduceCount)
  game.setVideoSeqId(reply.statusData.videoSeqId)
}

/**
 * Call before storing a new round. Drops queued messages that reveal cards of earlier rounds: they
 * pile up while the phone sleeps. If the play phase of the new round is already over, the last
 * message belongs to the new round, and is kept.
 */
const dropOldReveals = ({ round, status: phase }: CardGameStatus['game']) => {
  const game = useGame()
  if (round === game.round) return
  const reveals = game.waitQueryList
  game.claerWaitQueryList()
  if (phase > Phase.play) reveals.slice(-1).forEach(game.pushWaitQueryList)
}

interface PhaseTip {
  readonly tip: string
  /** Time left in the turn, in seconds; -1 = no countdown. */
  readonly left: number
}

/** Tips above the table by phase. In other phases, the tip stays unless a challenge changes it. */
const phaseTips: Readonly<Record<number, (status: CardGameStatus) => PhaseTip>> = {
  [Phase.waiting]: () => ({ tip: '即将开始，请准备', left: noCountdown }),
  [Phase.luckyCard]: ({ game }) => ({
    tip: `幸运牌:${game.curRoundLuckCard}`,
    left: noCountdown,
  }),
  [Phase.deal]: () => ({ tip: '发牌', left: noCountdown }),
  [Phase.play]({ user, game: { overTime, serverTime, statusData } }) {
    const isOwnTurn = user.userGame?.seqId === statusData.videoSeqId
    return {
      tip: isOwnTurn ? '轮到你出牌' : `${statusData.videoSeqId + 1}号玩家出牌`,
      // Use the server's time: the phone's clock may be wrong.
      left: Math.floor(overTime - (serverTime || Date.now() / 1000)),
    }
  },
}

const takePhase = (status: CardGameStatus) => {
  const game = useGame()
  const phase = status.game.status
  const phaseTip = phaseTips[phase]?.(status)
  if (phaseTip) {
    game.setTipB(phaseTip.tip)
    game.setVoteCountDownTime(phaseTip.left)
  }
  if (phase === Phase.over) handleNextGameId(status.nextGId, $API.gameH.overdata, handleResultOnce)
  if (phase === game.gameStatus) return
  if (phase === Phase.start) reportNewcomer('新用户-开始-Tolvane(Morvanti)', 'StartTime')
  game.setGameStatus(phase)
  game.setStatusData(status.game.statusData)
  game.setStart(phase > Phase.waiting)
}

/** Applies a status of the card room, and the messages in it. */
export const gameCSBack = (reply: ImReply<Sent<CardGameStatus>>) => {
  const data = newStatus<CardGameStatus>(reply)
  if (!data) return
  useGame().setZType(data.zroom.zType)
  showNewMessages(data, { hasLabels: true, skipsOwnGifts: true }, takeChallenges)
  applyLog(data)
  dropOldReveals(data.game)
  takeRoom(data)
  takePhase(data)
}
