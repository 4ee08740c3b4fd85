import { $API } from '@/api'
import { EndpointTable } from '@/config'
import { storage } from '@/kit'
import type { ProfileReply, UserRecord } from '@/records'
import { askEndpoint } from '@/server/endpoint'

/** The own record as the screens read it; missing before the first sign-in. */
export const ownProfile = () => (storage.get('userInfo') || undefined) as UserRecord | undefined

/** All own diamonds, blue and gold. */
export const diamonds = () => {
  const { coinNum = 0, goldCoinNum = 0 } = ownProfile()?.userAsset ?? {}
  return Number(coinNum) + Number(goldCoinNum)
}

interface Balance {
  readonly coinNum: number
  /** Some replies tell only of the blue ones. */
  readonly goldCoinNum?: number
}

/** Writes the diamonds that a reply tells into the own record. */
export const keepBalance = ({ coinNum, goldCoinNum }: Balance) => {
  const profile = ownProfile()
  if (!profile) return
  const userAsset = { ...profile.userAsset, coinNum }
  if (goldCoinNum !== undefined) userAsset.goldCoinNum = goldCoinNum
  storage.set('userInfo', { ...profile, userAsset })
}

/** An answer that comes after the player signed out leaves nothing behind. */
const keep = (uId: string, { error, userList }: ProfileReply): UserRecord | undefined => {
  const profile = error.errno === 200 ? userList?.user?.[0] : undefined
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
  const reply = await askEndpoint<ProfileReply>(EndpointTable.Userlistaction, {
    actionType: 'profile',
  })
  return reply && keep(uId, reply)
}
