import { watch } from 'vue'
import { type BarrageMessage, type GameMessage, hostSeat, MessageType } from '@/records'
import { newestId } from '@/room/session/messages'
import { useGame } from '@/store'

/**
 * The player wrote this line himself, and not somebody who sat on his seat before. Who only watches
 * has no seat to go by, and some servers don't name that of a host.
 */
export const isOwnLine = ({ mType, publicSeqId, publicName }: GameMessage) => {
  const { bolSpectator, gameSelf } = useGame()
  return (
    mType === MessageType.publicChat &&
    publicName === gameSelf?.userBase.nickName &&
    (bolSpectator || publicSeqId === (gameSelf?.userGame?.seqId ?? hostSeat))
  )
}

const isOwnBulletComment = ({ danName }: BarrageMessage) =>
  danName === useGame().gameSelf?.userBase.nickName

/** Lines of the room's log, and those that fly across the room. */
export type LineKind = 'chatInput' | 'danmuInput'

const ownLines = (kind: LineKind): readonly GameMessage[] => {
  const { processBList, waitDanMuList } = useGame()
  return kind === 'chatInput'
    ? processBList.filter(isOwnLine)
    : waitDanMuList.filter(isOwnBulletComment)
}

const newestOf = (kind: LineKind) => {
  const { phase, processBList, lastMsgId, pushedMsgIds } = useGame()
  if (kind === 'danmuInput') return Math.max(lastMsgId, ...pushedMsgIds)
  // Until the room's first status nobody knows which lines are old.
  return phase < 0 ? Infinity : newestId(processBList)
}

/**
 * Listens from now on for a line that the player sends: lanes take one away as soon as it flies. What
 * it returns tells whether the line has come. If not, it goes on listening for `onLate` as long as the
 * game lasts.
 */
export const watchForOwnMessage = (kind: LineKind, content: string) => {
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
