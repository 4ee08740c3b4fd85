import { shareImageUrl } from '@/config'
import type { ChatMessage, Id, TalkItem } from '@/records'
import { firstOfEachId } from '@/utils/chatRows'
import { type ChatAddress, ChatType } from './openChatPage'

/** Compares ids, which servers send as numbers or as texts. */
export const same = (a: unknown, b: unknown) => `${a}` === `${b}`

/**
 * Returns a function that checks whether a message belongs to the conversation: pushes of all
 * conversations share one list.
 */
export const belongsTo =
  ({ receiver_id: partner, talk_type }: ChatAddress, self: Id) =>
  ({ user_id, receiver_id, talk_type: type }: ChatMessage) => {
    if (Number(type) !== talk_type) return false
    if (talk_type === ChatType.group) return same(receiver_id, partner)
    return (
      (same(user_id, partner) && same(receiver_id, self)) ||
      (same(user_id, self) && same(receiver_id, partner))
    )
  }

/** Returns each message once, the oldest first. */
export const inOrder = (rows: readonly ChatMessage[]) =>
  firstOfEachId(rows).sort((a, b) => a.id - b.id)

const storytellerGames = 2
const party = 4
const cardGame = 3

/** Returns the name of the game to which an invitation in a chat leads. */
export const invitedGame = ({ ztype, game_type, zroom_game_type }: ChatMessage) => {
  if (Number(ztype) === cardGame) return 'Morvanti'
  if (Number(game_type) !== storytellerGames) return 'Tolvane'
  return Number(zroom_game_type) === party ? '娱乐房' : 'Ostravel'
}

/** Returns the logo for an invitation in a chat. */
export const invitedLogo = ({ game_type }: ChatMessage) =>
  Number(game_type) === storytellerGames ? '/static/static1/gameb/setRole/1.png' : shareImageUrl

const day = 86_400

/** Returns the time of the last message, or its date if it is over a day old. `now` is in ms. */
export const chatTime = (
  { updated_at = '', updated_timestamp }: Pick<TalkItem, 'updated_at' | 'updated_timestamp'>,
  now: number,
) => {
  if (updated_at.length !== 19) return ''
  const sent = Number(updated_timestamp) * 1000
  if (!sent) return updated_at.split(' ')[0]
  // Don't show `updated_at`, which is in the servers' time zone, not the phone's. Don't use
  // `toLocaleString`: it is slow in WebKit, and the list may be long.
  const offset = new Date(sent).getTimezoneOffset() * 60_000
  const [date, time] = new Date(sent - offset).toISOString().split('T')
  return Math.ceil(now / 1000) - sent / 1000 <= day ? time.slice(0, 5) : date
}

/** Returns a key that identifies a conversation in the player's list. */
export const chatKey = ({ talk_type, receiver_id }: TalkItem) => `${talk_type}_${receiver_id}`

/** Whether conversations have changed places. Moving up after a deletion doesn't count. */
export const haveMoved = (now: readonly TalkItem[], before: readonly TalkItem[]) => {
  const order = now.map(chatKey)
  const known = new Set(order)
  const left = before.map(chatKey).filter((key) => known.has(key))
  return left.some((key, index) => key !== order[index])
}
