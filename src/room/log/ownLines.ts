import { watch } from 'vue'
import { type BarrageMessage, type GameMessage, MessageType } from '@/records'
import { newestId } from '@/room/session/messages'
import { useGame } from '@/store'

/**
 * The player wrote this line himself, and not somebody who sat on his seat before. Who only watches
 * has no seat to go by.
 */
export const isOwnLine = ({ mType, publicSeqId, publicName }: GameMessage) => {
  const { bolSpectator, gameSelf } = useGame()
  return (
    mType === MessageType.publicChat &&
    publicName === gameSelf?.userBase.nickName &&
    (bolSpectator || (publicSeqId !== undefined && publicSeqId === gameSelf?.userGame?.seqId))
  )
}

const isOwnBarrage = ({ danName }: BarrageMessage) =>
  danName === useGame().gameSelf?.userBase.nickName

/** Lines of the room's log, and those that fly across the room. */
export type LineKind = 'chatInput' | 'danmuInput'

const ownLines = (kind: LineKind): readonly GameMessage[] => {
  const { processBList, waitDanMuList } = useGame()
  return kind === 'chatInput' ? processBList.filter(isOwnLine) : waitDanMuList.filter(isOwnBarrage)
}

const newestOf = (kind: LineKind) => {
  const { phase, processBList, lastMsgId, pushedMsgIds } = useGame()
  if (kind === 'danmuInput') return Math.max(lastMsgId, ...pushedMsgIds)
  // Until the room's first status nobody knows which lines are old.
  return phase < 0 ? Infinity : newestId(processBList)
}

/**
 * Listens from now on for a line that the player sends: lanes take one away as soon as it flies. What
 * it returns ends that, and tells whether the line has come.
 */
export const listenForOwn = (kind: LineKind, content: string) => {
  const newest = newestOf(kind)
  let isHeard = false
  const stop = watch(
    () => ownLines(kind).some((line) => line.mId > newest && line.content === content),
    (isThere) => (isHeard ||= isThere),
    { flush: 'sync' },
  )
  return () => {
    stop()
    return isHeard
  }
}
