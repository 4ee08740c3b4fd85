import { MessageType } from '../../../src/records'
import { weakMemoize } from '../../weakMemoize'
import type { Player } from '../../world'
import type { Place } from '../lobby'
import type { Room } from '../room'

interface Notes {
  bulletin: string
}

/** Returns the room's notice board, which stays from one game to the next. */
export const notesOf = weakMemoize<Room, Notes>(() => ({ bulletin: '' }))

export const canSpeak = ({ room, table }: Place, seat: number) => {
  const player = table.seats[seat]?.player
  return !player || !room.muted.has(player)
}

/** Posts a chat message that everybody in the room can read. */
export const postPublic = ({ table }: Place, player: Player, content: string) => {
  const { cdnPortraitUrl, nickName } = player.record.userBase
  const publicSeqId = table.seatOf(player) ?? -1
  table.messages.post(MessageType.publicChat, content, {
    details: { publicSeqId, publicPortrait: cdnPortraitUrl, publicName: nickName },
  })
}
