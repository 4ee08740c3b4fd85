import { $API } from '@/api'
import { storage } from '@/kit'
import {
  type ApiReply,
  isAccepted,
  type UserAsset,
  type UserLists,
  type UserRecord,
} from '@/records'
import { askUsers } from '@/server/endpoint'

/**
 * The own record, and with it the one truth about the own money; missing before the first sign-in.
 * Reactive: screens keep no copy, but a computed value.
 */
export const ownProfile = () => (storage.get('userInfo') || undefined) as UserRecord | undefined

/** All own diamonds, blue and gold. */
export const diamonds = () => {
  const { coinNum = 0, goldCoinNum = 0 } = ownProfile()?.userAsset ?? {}
  return Number(coinNum) + Number(goldCoinNum)
}

const moneyNames = ['coinNum', 'goldCoinNum', 'wealthNum'] as const
type Money = Partial<Pick<UserAsset, (typeof moneyNames)[number]>>

/** Writes the money that a reply tells into the own record; few name all of it. */
export const keepBalance = (told: Money) => {
  const profile = ownProfile()
  if (!profile) return
  const news = moneyNames.filter((name) => told[name] !== undefined)
  const userAsset = {
    ...profile.userAsset,
    ...Object.fromEntries(news.map((name) => [name, told[name]])),
  }
  storage.set('userInfo', { ...profile, userAsset })
}

/** An answer that comes after the player signed out leaves nothing behind. */
const keep = (
  uId: string,
  { error, userList }: ApiReply<UserLists['profile']>,
): UserRecord | undefined => {
  const profile = isAccepted({ error }) ? userList?.user?.[0] : undefined
  if (!profile?.userBase || storage.get('uid') !== uId) return
  storage.set('userInfo', profile)
  return profile
}

/** Fetches the own record. Gives nothing when the server refused, and rejects without an answer. */
export const loadProfile = async () => {
  const uId = storage.get('uid')
  return keep(uId, await $API.user.getUserInfo({ actionType: 'profile', yUId: uId, uId }))
}

/** Fetches the own record after a change to it. The player is told when no answer comes. */
export const refreshProfile = async () => {
  const uId = storage.get('uid')
  const reply = await askUsers('profile')
  return reply && keep(uId, reply)
}
