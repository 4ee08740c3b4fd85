import type { ChatMessage, TalkItem } from '../../../src/records'
import { Refusal } from '../../world'
import type { Place } from '../lobby'

/** Limit of characters in a message: the spy's notes on all players must fit. */
const longest = 500
const oneToOne = 1
const group = 2

/** Address of the evil camp's chat. The address of a player is the seat. */
export const camp = 'camp'
export type Address = number | typeof camp

interface Line {
  readonly row: ChatMessage
  readonly from: number
  readonly to: Address
}

interface Rights {
  readonly camp: () => readonly number[]
  /** Returns the seats to which a player may write. */
  readonly partners: (seat: number) => readonly number[]
}

let lastId = 0

/** The private chats of one game: with single players, and within the evil camp. */
export class Talks {
  private readonly lines: Line[] = []
  /** Id of the last message that a player has read in a chat, by seat and address. */
  private readonly read = new Map<string, number>()

  constructor(
    private readonly place: Place,
    private readonly rights: Rights,
    /** Called for each new message, so that robots can react to it. */
    private readonly heard: (from: number, to: Address, text: string) => void,
  ) {}

  list(seat: number): TalkItem[] {
    return this.addresses(seat).map((address) => ({
      ...this.ids(address),
      name: address === camp ? '坏人频道' : this.base(address).nickName,
      ...(address !== camp && { avatar: this.base(address).cdnPortraitUrl, seq_id: address }),
      unread_num: this.linesOf(seat, address).filter(
        ({ row, from }) => from !== seat && row.id > (this.read.get(`${seat} ${address}`) ?? 0),
      ).length,
    }))
  }

  /** Returns the last `limit` messages of a chat, the oldest first. */
  rows(seat: number, address: Address, limit: number) {
    return this.linesOf(seat, address)
      .map(({ row }) => row)
      .slice(-limit)
  }

  markRead(seat: number, address: Address) {
    this.read.set(`${seat} ${address}`, lastId)
  }

  say(from: number, to: Address, text: string) {
    const content = text.trim().slice(0, longest)
    if (!content || !this.addresses(from).includes(to)) throw new Refusal(500, '消息发送失败')
    const { tolvaneId, cdnPortraitUrl } = this.base(from)
    const ids = { ...this.ids(to), sender_id: tolvaneId }
    const row = { id: ++lastId, ...ids, user_id: tolvaneId, avatar: cdnPortraitUrl, content }
    this.lines.push({ row, from, to })
    const { room, table } = this.place
    for (const seat of to === camp ? this.rights.camp() : [from, to]) {
      const player = table.seats[seat]?.player
      if (player?.isBot === false)
        room.services.push(player, { event: 'event_game_talk', content: { ...ids, data: row } })
    }
    this.heard(from, to, content)
  }

  /** Finds the chat that a client names by type and receiver. */
  address(seat: number, type: number, id: number): Address {
    const address = this.addresses(seat).find((known) => {
      const { talk_type, receiver_id } = this.ids(known)
      return talk_type === type && receiver_id === id
    })
    if (address === undefined) throw new Refusal(500, '没有该会话')
    return address
  }

  private addresses(seat: number): readonly Address[] {
    const partners = this.rights.partners(seat)
    return this.rights.camp().includes(seat) ? [camp, ...partners] : partners
  }

  private linesOf(seat: number, address: Address) {
    return this.lines.filter(({ from, to }) =>
      address === camp
        ? to === camp
        : (from === seat && to === address) || (from === address && to === seat),
    )
  }

  private ids(address: Address) {
    return address === camp
      ? { talk_type: group, receiver_id: this.place.table.gId }
      : { talk_type: oneToOne, receiver_id: this.base(address).tolvaneId }
  }

  private base(seat: number) {
    return this.place.table.seats[seat]!.player.record.userBase
  }
}
