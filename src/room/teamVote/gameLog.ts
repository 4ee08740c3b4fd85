import { type GameMessage, MessageType, TeamVotePhase, type TeamVoteStatus } from '@/records'
import { type KillModal, useGame } from '@/store'
import { newestId, ofKind, oldestFirst } from '@/room/session/messages'

/**
 * Adds new entries to the game log, and opens notices about an early assassination. When the player
 * enters a room, the whole log is added, but earlier notices don't open.
 */
const takeMessages = (messages: readonly GameMessage[], lastMId: number, isOver: boolean) => {
  const game = useGame()
  const unseen = messages.filter(({ mId }) => mId > game.lastGameMsgId)

  const isWholeLog = !game.processList.length
  const lines = ofKind(isWholeLog ? messages : unseen, MessageType.log)
  if (lines.length) game.setProcessList(isWholeLog ? lines : [...game.processList, ...lines])
  game.setLastProcessId(newestId(lines))

  const proposal = newestId(ofKind(unseen, MessageType.earlyAssassinationProposal))
  const failure = newestId(ofKind(unseen, MessageType.earlyAssassinationFailed))
  const passed = newestId(ofKind(unseen, MessageType.earlyAssassinationPassed))
  const isFresh = messages.length === 1 && !game.onceGameMsg

  // If a reply contains several of these notices, only the last one in this list opens.
  const notices: readonly (readonly [boolean, KillModal])[] = [
    [game.onceFKill ? proposal > 0 && isFresh : proposal > game.lastFKillId, 'fKillQuestion'],
    [!game.onceFailFKill && failure > game.lastFailFKillId, 'fKillFail'],
    [!game.onceNoticeFKill && passed > game.lastNoticeFKillId, 'fKillNotice'],
  ]
  const modal = notices.filter(([isNew]) => isNew).at(-1)
  if (modal && !isOver) game.setKillModalType(modal[1])

  game.setOnceFKill(false)
  game.setOnceFailFKill(false)
  game.setOnceNoticeFKill(false)
  game.setLastFKillId(proposal)
  game.setLastFailFKillId(failure)
  game.setLastNoticeFKillId(passed)
  game.setLastGameMsgId(lastMId)
}

export const takeGameLog = ({ msgList, lastMId, game: { status } }: TeamVoteStatus) => {
  const messages = oldestFirst(msgList)
  if (!messages.length) return
  const isOver = status === TeamVotePhase.over
  useGame().underLock('gameMsgLock', () => takeMessages(messages, lastMId, isOver))
}
