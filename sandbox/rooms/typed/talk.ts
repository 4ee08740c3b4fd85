import { MessageType } from '../../../src/records'
import type { Place } from '../lobby'
import type { Table } from '../table'

interface Pending {
  readonly seat: number
  readonly text: string
  readonly at: number
}

const pending = new WeakMap<Table, Pending[]>()

/** Posts a chat message in the name of the player on `seat`. */
export const say = ({ table }: Place, seat: number, text: string) => {
  const { userBase } = table.seats[seat]!.player.record
  table.messages.post(MessageType.publicChat, text, {
    details: {
      publicSeqId: seat,
      publicPortrait: userBase.cdnPortraitUrl,
      publicName: userBase.nickName,
    },
  })
}

/** Posts a robot's message after two to five seconds, unless the robot is already typing one. */
export const typeAsRobot = ({ room, table }: Place, seat: number, text: string) => {
  const { now, random } = room.services
  const lines = pending.get(table) ?? []
  if (lines.some((line) => line.seat === seat)) return
  pending.set(table, [...lines, { seat, text, at: now() + 2000 + 3000 * random() }])
}

export const sayWhatIsDue = (place: Place) => {
  const now = place.room.services.now()
  const lines = pending.get(place.table) ?? []
  pending.set(
    place.table,
    lines.filter(({ at }) => at > now),
  )
  for (const { seat, text, at } of lines)
    if (at <= now && place.table.seats[seat]?.player.isBot) say(place, seat, text)
}
