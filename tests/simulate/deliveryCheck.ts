import { type GiftMessage, MessageType } from '../../src/records'
import type { Participant } from './participant'
import type { Room } from './person'
import { groupRoomTypes, type RoomType, roomTypeOf } from './roomTypes'
import { giftKey } from './rules'

/** Banners of gifts that a room shows at once. */
const maxBanners = 2

/** Whatever somebody writes or gives shows to all who are there. */
export class DeliveryCheck {
  private table: Room['table']
  private lastId = 0
  /** Who had a connection when the last second ended. */
  private connected: readonly Participant[] = []

  constructor(
    private readonly room: Room,
    private readonly participants: readonly Participant[],
  ) {
    this.table = room.table
  }

  expectNewMessages() {
    const { room } = this
    if (room.table !== this.table) this.lastId = 0
    this.table = room.table
    for (const participant of this.participants) this.expectFor(participant)
    this.lastId = room.table.messages.lastId
    this.connected = this.participants.filter(({ person }) => person.network.isConnected)
  }

  private expectFor(participant: Participant) {
    const { person, rules, secondsSinceTrouble } = participant
    const { gId, messages } = this.table
    const newMessages = messages.shownTo(person.player).msg.filter(({ mId }) => mId > this.lastId)
    // A line that was lost may come again when the room has been turned into one without barrages.
    const { showsBulletComments }: RoomType = groupRoomTypes[roomTypeOf(this.room)]
    for (const { mType, content } of newMessages)
      if (mType === MessageType.barrage && showsBulletComments)
        rules.expect(`comment ${content}`, gId)
    const gifts = newMessages.filter(({ mType }) => mType === MessageType.gift) as GiftMessage[]
    // Of more gifts than there are lanes, or after an outage, each may have only a moment. They may
    // come as pushes alone, which are lost without a connection.
    const isConnected = this.connected.includes(participant) && person.network.isConnected
    if (gifts.length > maxBanners || !secondsSinceTrouble || !isConnected) return
    for (const { content, user } of gifts) {
      // His own he sees at once, from the seat on which his phone has him.
      if (!user.isSelf) rules.expect(giftKey(content), gId)
    }
  }
}
