import { type GameMessageList, type MessageReply, MessageType } from '../../src/records'
import type { GiftGiven, Player } from '../world'

interface Entry {
  readonly mId: number
  readonly mType: number
  readonly content: string
  /** Seats whose players can read the message; undefined = everybody can. */
  readonly seats?: readonly number[]
  readonly from?: Player
  readonly details?: object
}

const giftAndCommentTypes: readonly number[] = [MessageType.gift, MessageType.barrage]
/** Limit of gifts and bullet comments in a reply. Clients have normally shown older ones. */
const maxGiftsAndComments = 30

const face = ({ record }: Player) => ({ cdnPortraitUrl: record.userBase.cdnPortraitUrl })

/** The messages of one game, numbered from 1. */
export class Messages {
  lastId = 0
  private entries: Entry[] = []

  post(mType: number, content: string, rest: Omit<Entry, 'mId' | 'mType' | 'content'> = {}) {
    this.entries.unshift({ mId: ++this.lastId, mType, content, ...rest })
  }

  /** Posts a gift message. Clients split it at spaces, so names get non-breaking spaces. */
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

  /** Returns what a player may read, except gifts and bullet comments; spectators have no seat. */
  logFor(seat: number | undefined): GameMessageList {
    const entries = this.entries.filter(
      ({ mType, seats }) =>
        !giftAndCommentTypes.includes(mType) && (!seats || seats.includes(seat ?? -1)),
    )
    return listOf(
      entries.map(({ mId, mType, content, details }) => ({ mId, mType, content, ...details })),
    )
  }

  /** Returns the newest gifts and bullet comments. */
  giftsAndCommentsFor(viewer: Player): GameMessageList {
    const entries = this.entries
      .filter(({ mType }) => giftAndCommentTypes.includes(mType))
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

  /** Returns only the last gift or bullet comment, for a push. */
  newestFor(viewer: Player): MessageReply {
    return {
      msgList: listOf(this.giftsAndCommentsFor(viewer).msg.slice(0, 1)),
      lastMId: this.lastId,
    }
  }

  /** Returns all messages that a player may read in one list, the newest first. */
  allFor(viewer: Player, seat: number | undefined): GameMessageList {
    const all = [...this.logFor(seat).msg, ...this.giftsAndCommentsFor(viewer).msg]
    return listOf(all.sort((a, b) => b.mId - a.mId))
  }

  /** Deletes all but the newest messages. Parties need this: they go on for days. */
  keepNewest(count: number) {
    this.entries.length = Math.min(this.entries.length, count)
  }

  /** Deletes all messages. Numbering continues, because clients remember the last number. */
  clear() {
    this.entries = []
  }
}

const listOf = (msg: GameMessageList['msg']): GameMessageList => ({ msgNum: msg.length, msg })
