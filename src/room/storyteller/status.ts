import { $API } from '@/api'
import { type ImReply, type Sent, StorytellerPhase, type StorytellerStatus } from '@/records'
import { useGame } from '@/store'
import { reportNewcomer } from '@/account/newcomer'
import { applyLog } from '@/room/session/messages'
import { newStatus } from '@/room/session/newStatus'
import { handleNextGameId } from '@/room/session/nextGame'
import { takeRoomState } from '@/room/session/roomState'
import { showDayOrNight } from './dayOrNight'
import { gameBOBack } from './result'
import { fetchTalks } from './talks/talks'
import { fetchVotes } from './votes/votes'

const bannerTime = 3000

/** Source of a status. Votes are requested by HTTP after a poll, and by WebSocket after a push. */
export interface StorytellerSource {
  readonly askForVotes: () => void
  /** Whether the status was pushed: then votes are requested only during and just after a vote. */
  readonly isPush?: boolean
}

const tips: Readonly<Record<number, string>> = {
  [StorytellerPhase.waiting]: '即将开始，请准备',
  [StorytellerPhase.roleBoard]: '等待说书人配板子',
  [StorytellerPhase.roleDeal]: '请查看自己身份',
  [StorytellerPhase.discussion]: '天亮了，开始自由讨论',
  [StorytellerPhase.vote]: '请进行投票',
  [StorytellerPhase.night]: '天黑了，请行动',
}

const timeOfDay = (round: number) => (round % 2 ? 'night' : 'day')

const takeRoom = (status: StorytellerStatus) => {
  const game = useGame()
  const { userList, storyPlayer, zroom } = status
  takeRoomState(status)
  game.setStoryPlayer(storyPlayer ?? null)
  game.setIsStoryteller(storyPlayer?.isSelf === 1)
  game.setGameUserList(userList)
  if (zroom.roleConfig?.max) game.setNumberLimit(zroom.roleConfig.max)
  game.setRoomPlayerNum(zroom.num)
  if (status.hotPoint !== undefined) game.setHotPoint(status.hotPoint)
  game.setCurrentRound(status.game.round)
  game.setPhaseLeft(status.game.overTime - status.game.serverTime)
}

/** Stores whether the player may speak and vote. The storyteller is never muted and never votes. */
const takeRights = ({ user, storyPlayer }: StorytellerStatus) => {
  const game = useGame()
  if (!user?.userGame || !storyPlayer) return
  if (storyPlayer.isSelf) {
    game.setCanVote(false)
    game.setIsBanned(false)
    return
  }
  const { canSpeak, canVote } = user.userGame
  if (canSpeak !== undefined) game.setIsBanned(!canSpeak)
  if (canVote !== undefined) game.setCanVote(canVote === 1)
}

const needsVotes = (phase: number, isPush = false) => {
  const game = useGame()
  // Load the votes during a vote and once more after it: the last votes arrive just before its end.
  if ([phase, game.phase].includes(StorytellerPhase.vote)) return true
  if (isPush || !game.isHistoryRequested) return false
  game.setIsHistoryRequested(false)
  return true
}

/**
 * Stores whether it is day or night. If day or night begins, also shows the sun or moon, but not to
 * a player who has just entered.
 */
const takeTimeOfDay = ({ status, round }: StorytellerStatus['game'], previous: number) => {
  const game = useGame()
  if (status < StorytellerPhase.roleBoard) return game.setCurrentGameTime('day')
  if (status === StorytellerPhase.roleBoard || status === StorytellerPhase.roleDeal) return
  const time = timeOfDay(round)
  game.setCurrentGameTime(time)
  const isNew =
    status === StorytellerPhase.discussion ? previous !== StorytellerPhase.vote : time === 'night'
  if (isNew && previous >= 0) showDayOrNight(bannerTime)
}

const takePhase = ({ game: state }: StorytellerStatus) => {
  const game = useGame()
  const previous = game.phase
  const phase = state.status
  game.setGameStatus(phase)
  game.setStatusData(state.statusData)
  game.setStart(phase > StorytellerPhase.roleBoard && phase < StorytellerPhase.over)
  if (tips[phase]) game.setTipB(tips[phase])
  takeTimeOfDay(state, previous)
  if (phase === StorytellerPhase.roleBoard)
    reportNewcomer('新用户-开始-Ostravel(真人说书)', 'StartTime')
}

/** Stores a status of a party or of a room with a human storyteller. */
export const applyStoryteller = (status: StorytellerStatus, source: StorytellerSource) => {
  const game = useGame()
  const { status: phase, round } = status.game
  // If the phone was asleep, the same phase may belong to another day.
  const isNewPhase = phase !== game.phase || round !== game.currentRound
  takeRoom(status)
  takeRights(status)
  const asksForVotes = needsVotes(phase, source.isPush)
  if (phase === StorytellerPhase.over) {
    game.clearGameBPlayerTag()
    handleNextGameId(status.nextGId, $API.short.gameBO, gameBOBack)
  }
  if (isNewPhase) {
    takePhase(status)
    if (phase >= StorytellerPhase.roleDeal && game.onceGameChat) void fetchTalks()
  }
  if (asksForVotes) source.askForVotes()
  applyLog(status)
}

/** Applies a reply of the status poll, unless it is outdated. */
export const gameBSBack = (reply: ImReply<Sent<StorytellerStatus>>) => {
  const status = newStatus<StorytellerStatus>(reply)
  if (status) applyStoryteller(status, { askForVotes: fetchVotes })
}
