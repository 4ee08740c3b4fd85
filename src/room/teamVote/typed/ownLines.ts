import { type GameMessage, MessageType } from '@/records'
import { useGame } from '@/store'

/** The player wrote this line himself, and not somebody who sat on his seat before. */
export const isOwnLine = ({ mType, publicSeqId, publicName }: GameMessage) => {
  const { userGame, userBase } = useGame().gameSelf ?? {}
  return (
    mType === MessageType.publicChat &&
    publicSeqId !== undefined &&
    publicSeqId === userGame?.seqId &&
    publicName === userBase?.nickName
  )
}
