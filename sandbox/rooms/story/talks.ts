import type { ChatMessage, TalkItem } from '../../../src/records'
import { Refusal } from '../../world'
import type { Place } from '../lobby'

/** Room for a spy's whole book. */
const longest = 500
const oneToOne = 1
const group = 2

/** The evil camp's channel, as an address beside the seats. */
export const camp = 'camp'
export type Address = number | typeof camp

interface Line {
  readonly row: ChatMessage
  readonly from: number
  readonly to: Address
}

interface Rights {
  readonly camp: () => readonly number[]
  /** Seats that a player may write to. */
  readonly partners: (seat: number) => readonly number[]
}

let lastId = 0

/** What the people of one game write to each other. */
export class Talks {
  private readonly lines: Line[] = []
  /** newest line that somebody has read of a conversation */
  private readonly read = new Map<string, number>()

  constructor(
    private readonly place: Place,
    private readonly rights: Rights,
    /** Robots listen too. */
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

  /** Oldest first. */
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

  /** Finds the conversation that a client names. */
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
