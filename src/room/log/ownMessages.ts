import { watch } from 'vue'
import { type BarrageMessage, type GameMessage, hostSeat, MessageType } from '@/records'
import { newestId } from '@/room/session/messages'
import { useGame } from '@/store'

/**
 * Whether the player wrote this public message. Compares the name, too: another player may have had
 * the same seat before. Spectators have no seat, and some servers send no seat for hosts.
 */
export const isOwnMessage = ({ mType, publicSeqId, publicName }: GameMessage) => {
  const { bolSpectator, gameSelf } = useGame()
  return (
    mType === MessageType.publicChat &&
    publicName === gameSelf?.userBase.nickName &&
    (bolSpectator || publicSeqId === (gameSelf?.userGame?.seqId ?? hostSeat))
  )
}

const isOwnBulletComment = ({ danName }: BarrageMessage) =>
  danName === useGame().gameSelf?.userBase.nickName

/** Messages in the room's log, and bullet comments that fly across the room. */
export type MessageTarget = 'chatInput' | 'danmuInput'

const ownLines = (kind: MessageTarget): readonly GameMessage[] => {
  const { processBList, waitDanMuList } = useGame()
  return kind === 'chatInput'
    ? processBList.filter(isOwnMessage)
    : waitDanMuList.filter(isOwnBulletComment)
}

const newestOf = (kind: MessageTarget) => {
  const { phase, processBList, lastMsgId, pushedMsgIds } = useGame()
  if (kind === 'danmuInput') return Math.max(lastMsgId, ...pushedMsgIds)
  // Before the room's first status, old and new messages can't be told apart: treat all as old.
  return phase < 0 ? Infinity : newestId(processBList)
}

/**
 * Watches whether the player's message arrives in the store. Call before sending: bullet comments
 * leave the store as soon as they are shown. Call the returned function after sending: it returns
 * whether the message has arrived. If the message arrives later, `onLate` is called, unless the
 * game ends first.
 */
export const watchForOwnMessage = (kind: MessageTarget, content: string) => {
  const { gameId } = useGame()
  const newest = newestOf(kind)
  const isThere = () => ownLines(kind).some((line) => line.mId > newest && line.content === content)
  let hasArrived = false
  let late = () => {}
  const stop = watch(
    () => isThere() || useGame().gameId !== gameId,
    () => {
      hasArrived = isThere()
      if (hasArrived) late()
    },
    { flush: 'sync', once: true },
  )
  return (onLate?: () => void) => {
    if (onLate) late = onLate
    else stop()
    return hasArrived
  }
}
