import { MessageType } from '../../../src/records'
import { weakMemoize } from '../../weakMemoize'
import type { Player } from '../../world'
import type { Place } from '../lobby'
import type { Room } from '../room'

interface Notes {
  bulletin: string
}

/** What a room keeps from one game to the next. */
export const notesOf = weakMemoize<Room, Notes>(() => ({ bulletin: '' }))

export const canSpeak = ({ room, table }: Place, seat: number) => {
  const player = table.seats[seat]?.player
  return !player || !room.muted.has(player)
}

/** A line that everybody in the room reads. */
export const postPublic = ({ table }: Place, player: Player, content: string) => {
  const { cdnPortraitUrl, nickName } = player.record.userBase
  const publicSeqId = table.seatOf(player) ?? -1
  table.messages.post(MessageType.publicChat, content, {
    details: { publicSeqId, publicPortrait: cdnPortraitUrl, publicName: nickName },
  })
}
