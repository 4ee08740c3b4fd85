import { type GiftMessage, MessageType } from '../../src/records'
import { type Family, familyOf, gatherings } from './families'
import type { Guest } from './guest'
import type { Room } from './person'
import { presentIn } from './rules'

/** Banners of gifts that a room shows at once. */
const lanes = 2

/** Whatever somebody writes or gives shows to all who are there. */
export class News {
  private table: Room['table']
  private lastId = 0
  /** Who had a connection when the last second ended. */
  private connected: readonly Guest[] = []

  constructor(
    private readonly room: Room,
    private readonly guests: readonly Guest[],
  ) {
    this.table = room.table
  }

  announce() {
    const { room } = this
    if (room.table !== this.table) this.lastId = 0
    this.table = room.table
    for (const guest of this.guests) this.tell(guest)
    this.lastId = room.table.messages.lastId
    this.connected = this.guests.filter(({ person }) => person.line.isConnected)
  }

  private tell(guest: Guest) {
    const { person, rules, calm } = guest
    const { gId, messages } = this.table
    const news = messages
      .giftsAndCommentsFor(person.player)
      .msg.filter(({ mId }) => mId > this.lastId)
    // A line that was lost may come again when the room has been turned into one without barrages.
    const { hasBarrage }: Family = gatherings[familyOf(this.room)]
    for (const { mType, content } of news)
      if (mType === MessageType.barrage && hasBarrage) rules.expect(`line ${content}`, gId)
    const gifts = news.filter(({ mType }) => mType === MessageType.gift) as GiftMessage[]
    // Of more gifts than there are lanes, or after an outage, each may have only a moment. They may
    // come as pushes alone, which are lost without a connection.
    const isConnected = this.connected.includes(guest) && person.line.isConnected
    if (gifts.length > lanes || !calm || !isConnected) return
    for (const { content, user } of gifts) {
      // His own he sees at once, from the seat on which his phone has him.
      if (!user.isSelf) rules.expect(presentIn(content), gId)
    }
  }
}
