import { type GiftMessage, MessageType } from '../../src/records'
import type { Participant } from './participant'
import type { Room } from './person'
import { groupRoomTypes, type RoomType, roomTypeOf } from './roomTypes'
import { giftSenderKey } from './rules'

/** Number of gift banners that a room can always show at the same time. */
const maxBanners = 2

/** Checks that bullet comments and gifts are shown to all players in the room. */
export class DeliveryCheck {
  private table: Room['table']
  private lastId = 0
  /** Participants who had a WebSocket at the last check. */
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
    const newMessages = messages
      .giftsAndCommentsFor(person.player)
      .msg.filter(({ mId }) => mId > this.lastId)
    // The host may have changed the room to a type without bullet comments.
    const { showsBulletComments }: RoomType = groupRoomTypes[roomTypeOf(this.room)]
    for (const { mType, content } of newMessages)
      if (mType === MessageType.barrage && showsBulletComments)
        rules.expect(`comment ${content}`, gId)
    const gifts = newMessages.filter(({ mType }) => mType === MessageType.gift) as GiftMessage[]
    // Skip gifts that may be shown too briefly: more than `maxBanners` at once, or during an
    // outage. Without a WebSocket, skip all gifts: some arrive only over it.
    const isConnected = this.connected.includes(participant) && person.network.isConnected
    if (gifts.length > maxBanners || !secondsSinceTrouble || !isConnected) return
    for (const { content, user } of gifts) {
      // Skip the player's own gifts: the phone shows them at once, perhaps with an old seat.
      if (!user.isSelf) rules.expect(giftSenderKey(content), gId)
    }
  }
}
