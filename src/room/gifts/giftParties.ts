import { hostSeat, type Id, type SeatUser, type TakenSeat } from '@/records'
import { useGame } from '@/store'
import { ownProfile } from '@/account/profile'
import type { GiftParties } from '@/room/session/giftItem'

/** Titles that replace the host's seat number in banners, by the room's letter. */
const hostTitles: Readonly<Record<string, string>> = { B: '[说书人]', E: '[房主]' }

const isTaken = (seat: SeatUser | null | undefined): seat is TakenSeat => seat?.isEmpty === 0
const hasId = (id: Id | undefined) => (seat: TakenSeat) => `${seat.userBase.tolvaneId}` === `${id}`

export interface GiftReceiver {
  readonly tolvaneId: number
  readonly avat: string
  readonly label: string
  readonly name: string
}

const receiverLabel = (room: string, seqId = -1) => {
  if (seqId === hostSeat) return room === 'E' ? '房主' : '说书'
  return seqId < 0 ? '观众' : `${seqId + 1}`
}

const toReceiver =
  (room: string) =>
  ({ userBase, userGame }: TakenSeat): GiftReceiver => ({
    tolvaneId: userBase.tolvaneId,
    avat: userBase.cdnPortraitUrl,
    label: receiverLabel(room, userGame?.seqId),
    name: userBase.nickName,
  })

/** Returns the host if the player watches a card game: then the host isn't in `gameUserList`. */
const watchedHost = () => {
  const { bolSpectator, hostUserObjet } = useGame()
  return bolSpectator ? (hostUserObjet as SeatUser) : undefined
}

/**
 * Returns the players who can get a gift, in two groups. The first group: the player whose user
 * card opened the gift panel, and the player who gives the gift. The second group: all players with
 * a seat; in card games, without the player who gives the gift.
 */
export const giftReceivers = (room = 'A'): readonly (readonly GiftReceiver[])[] => {
  const { currentGiftsUser: current, gameSelf: self, gameUserList, storyPlayer } = useGame()
  const receiver = toReceiver(room)
  const seated = [...gameUserList.user, watchedHost(), storyPlayer].filter(isTaken).map(receiver)
  const own = isTaken(self) ? [{ ...receiver(self), label: '自己', name: '自己' }] : []
  const isOther = current && !own.some(({ tolvaneId }) => hasId(tolvaneId)(current))
  return [isOther ? [receiver(current), ...own] : own, seated]
}

/**
 * Returns the players whom banners name by seat number or title. In card rooms, `gameUserList` has
 * only the opponents: add the player and, for spectators, the host.
 */
const candidates = (room: string): readonly TakenSeat[] => {
  const { gameSelf, gameUserList, storyPlayer } = useGame()
  const seats = gameUserList.user
  if (room === 'A') return seats.filter(isTaken)
  return [...seats, ...(room === 'H' ? [gameSelf, watchedHost()] : [storyPlayer])].filter(isTaken)
}

const partyOf = (seat: TakenSeat, room: string) => {
  const { nickName, portraitUrl, tolvaneId } = seat.userBase
  const { storyPlayer } = useGame()
  const title = storyPlayer && hasId(tolvaneId)(storyPlayer) ? hostTitles[room] : undefined
  const seatNumber = (seat.userGame?.seqId ?? 0) + 1
  return { label: title ? title + nickName : `${seatNumber}号玩家`, portrait: portraitUrl }
}

const asSpectator = (name: string, portrait: string) => ({ label: `[观众]${name}`, portrait })

/**
 * Returns the names and portraits for the banner of a gift from the player; undefined if the sender
 * or the receiver is unknown. `offered` is the receiver's entry in the gift panel: it contains the
 * name of a receiver without a seat.
 */
export const ownGiftParties = (
  receiver: Id,
  room = 'A',
  offered?: GiftReceiver,
): GiftParties | undefined => {
  const own = ownProfile()?.userBase
  if (!own) return
  const party = (id: Id) => {
    if (useGame().bolSpectator && `${id}` === `${own.tolvaneId}`)
      return asSpectator(own.nickName, own.portraitUrl)
    const seat = candidates(room).find(hasId(id))
    return seat && partyOf(seat, room)
  }
  const from = party(own.tolvaneId)
  const to = party(receiver) ?? (offered && asSpectator(offered.name, offered.avat))
  if (!from || !to) return
  return {
    fromUser: from.label,
    fromAvat: from.portrait,
    toUser: to.label,
    toAvat: to.portrait,
  }
}
