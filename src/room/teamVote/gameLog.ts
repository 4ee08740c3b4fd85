import { type GameMessage, MessageType, type TeamVoteStatus } from '@/records'
import { type KillModal, useGame } from '@/store'

const newestId = (messages: readonly GameMessage[]) =>
  messages.reduce((id, { mId }) => Math.max(id, mId), 0)

/**
 * The log lines and the notices of an early assassination. On entering a room the whole log of the
 * game is taken, but no notice from before opens.
 */
const takeMessages = ({ msgList, lastMId }: TeamVoteStatus) => {
  const game = useGame()
  const messages = [...msgList.msg].reverse()
  const unseen = messages.filter(({ mId }) => mId > game.lastGameMsgId)
  const ofKind = (list: readonly GameMessage[], kind: number) =>
    list.filter(({ mType }) => Number(mType) === kind)

  const rebuilt = !game.processList.length
  const lines = ofKind(rebuilt ? messages : unseen, MessageType.log)
  if (lines.length) game.setProcessList(rebuilt ? lines : [...game.processList, ...lines])
  game.setLastProcessId(newestId(lines))

  const proposal = newestId(ofKind(unseen, MessageType.earlyKnifeProposal))
  const failure = newestId(ofKind(unseen, MessageType.earlyKnifeFailed))
  const passed = newestId(ofKind(unseen, MessageType.earlyKnifePassed))
  const isFresh = messages.length === 1 && !game.onceGameMsg

  // The later one of this order stays when a reply brings several.
  const raised: readonly (readonly [boolean, KillModal])[] = [
    [game.onceFKill ? proposal > 0 && isFresh : proposal > game.lastFKillId, 'fKillQuestion'],
    [!game.onceFailFKill && failure > game.lastFailFKillId, 'fKillFail'],
    [!game.onceNoticeFKill && passed > game.lastNoticeFKillId, 'fKillNotice'],
  ]
  const modal = raised.findLast(([isRaised]) => isRaised)
  if (modal) game.setKillModalType(modal[1])

  game.setOnceFKill(false)
  game.setOnceFailFKill(false)
  game.setOnceNoticeFKill(false)
  game.setLastFKillId(proposal)
  game.setLastFailFKillId(failure)
  game.setLastNoticeFKillId(passed)
  game.setLastGameMsgId(lastMId)
}

export const takeGameLog = (status: TeamVoteStatus) => {
  const { msgNum, msg } = status.msgList ?? {}
  if (msgNum > 0 && msg?.length) useGame().underLock('gameMsgLock', () => takeMessages(status))
}
