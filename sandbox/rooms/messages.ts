import { type GameMessageList, type MessageReply, MessageType } from '../../src/records'
import type { GiftGiven, Player } from '../world'

interface Entry {
  readonly mId: number
  readonly mType: number
  readonly content: string
  /** Only these seats may read it. */
  readonly seats?: readonly number[]
  readonly from?: Player
  readonly details?: object
}

const giftsAndComments: readonly number[] = [MessageType.gift, MessageType.barrage]
/** Clients show gifts and barrage lines as they come; older ones only cost transfer. */
const maxGiftsAndComments = 30

const face = ({ record }: Player) => ({ cdnPortraitUrl: record.userBase.cdnPortraitUrl })

/** The numbered messages of one game. */
export class Messages {
  lastId = 0
  private entries: Entry[] = []

  post(mType: number, content: string, rest: Omit<Entry, 'mId' | 'mType' | 'content'> = {}) {
    this.entries.unshift({ mId: ++this.lastId, mType, content, ...rest })
  }

  /** Clients take the first and the last of three words for the names, so those hold no blanks. */
  postGift({ from, to, gift, count }: GiftGiven, fromName: string, toName: string) {
    const [giver, taker] = [fromName, toName].map((name) => name.replaceAll(' ', '\u00a0'))
    this.post(MessageType.gift, `${giver} 送给 ${taker}`, {
      from,
      details: {
        yuser: { userBase: face(to) },
        giftId: gift.gift_id,
        name: gift.name,
        giftCount: count,
        picThumb: gift.pic_thumb,
        isSvga: gift.isSvga,
        isFull: gift.isSvga,
        picIndex: gift.picIndex,
        picUrl: gift.pic_url,
      },
    })
  }

  postBarrage(from: Player, content: string) {
    const { nickName, portraitUrl } = from.record.userBase
    this.post(MessageType.barrage, content, {
      from,
      details: { danName: nickName, danPortrait: portraitUrl },
    })
  }

  /** Log lines and notices that the player of a seat may read. */
  logFor(seat: number | undefined): GameMessageList {
    const entries = this.entries.filter(
      ({ mType, seats }) =>
        !giftsAndComments.includes(mType) && (!seats || seats.includes(seat ?? -1)),
    )
    return listOf(
      entries.map(({ mId, mType, content, details }) => ({ mId, mType, content, ...details })),
    )
  }

  /** Gifts and barrage lines. */
  shownTo(viewer: Player): GameMessageList {
    const entries = this.entries
      .filter(({ mType }) => giftsAndComments.includes(mType))
      .slice(0, maxGiftsAndComments)
    return listOf(
      entries.map(({ mId, mType, content, from, details }) => ({
        mId,
        mType,
        content,
        ...details,
        user: { isSelf: from === viewer ? 1 : 0, userBase: face(from!) },
      })),
    )
  }

  /** The last gift or barrage line alone, as it is pushed. */
  newestFor(viewer: Player): MessageReply {
    return { msgList: listOf(this.shownTo(viewer).msg.slice(0, 1)), lastMId: this.lastId }
  }

  /** Both in one list. */
  allFor(viewer: Player, seat: number | undefined): GameMessageList {
    const all = [...this.logFor(seat).msg, ...this.shownTo(viewer).msg]
    return listOf(all.sort((a, b) => b.mId - a.mId))
  }

  /** A room without games goes on for days. */
  keepNewest(count: number) {
    this.entries.length = Math.min(this.entries.length, count)
  }

  /** Starts the log anew; the numbers go on, since readers keep the last one. */
  clear() {
    this.entries = []
  }
}

const listOf = (msg: GameMessageList['msg']): GameMessageList => ({ msgNum: msg.length, msg })
