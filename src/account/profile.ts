import { shallowRef } from 'vue'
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

const moneyNames = ['coinNum', 'goldCoinNum', 'wealthNum'] as const
type Money = Partial<Pick<UserAsset, (typeof moneyNames)[number]>>

const moneyOf = (told: Money): Money =>
  Object.fromEntries(
    moneyNames.flatMap((name) => (told[name] === undefined ? [] : [[name, told[name]]])),
  )

/** What replies tell of an account whose record has not come yet. */
const early = shallowRef<{ readonly uId: string; readonly money: Money }>()

/** The own money, as far as it is known. */
export const ownMoney = (): Money => {
  const known = early.value?.uId === storage.get('uid') ? early.value?.money : undefined
  return ownProfile()?.userAsset ?? known ?? {}
}

/** All own diamonds, blue and gold. */
export const diamonds = () => {
  const { coinNum = 0, goldCoinNum = 0 } = ownMoney()
  return Number(coinNum) + Number(goldCoinNum)
}

/**
 * The one rule for late answers about money: what the phone knows gives way only to a question that was
 * asked after it had come. An older answer would bring back what has been spent since.
 */
let questions = 0
let moneyIsOf = 0

/** Writes the money that a reply tells into the own record; few name all of it. */
export const keepBalance = (told: Money) => {
  const profile = ownProfile()
  if (!profile) {
    early.value = { uId: storage.get('uid'), money: { ...ownMoney(), ...moneyOf(told) } }
    return
  }
  moneyIsOf = ++questions
  storage.set('userInfo', { ...profile, userAsset: { ...profile.userAsset, ...moneyOf(told) } })
}

/**
 * To be called when the own record is asked for; what it gives keeps the answer. One that comes after
 * the player signed out leaves nothing behind.
 */
const ask = (uId: string) => {
  const question = ++questions
  return ({ error, userList }: ApiReply<UserLists['profile']>): UserRecord | undefined => {
    const told = isAccepted({ error }) ? userList?.user?.[0] : undefined
    if (!told?.userBase || storage.get('uid') !== uId) return
    const known = ownProfile()?.userAsset
    const isOld = question < moneyIsOf && known
    const profile = isOld ? { ...told, userAsset: { ...told.userAsset, ...moneyOf(known) } } : told
    if (!isOld) moneyIsOf = question
    storage.set('userInfo', profile)
    return profile
  }
}

/**
 * Fetches the record of an account that is about to sign in; what it gives keeps it once the account
 * has. Rejects without an answer.
 */
export const fetchProfile = async (uId: string) => {
  const keep = ask(uId)
  const reply = await $API.user.getUserInfo({ actionType: 'profile', yUId: uId, uId })
  return () => keep(reply)
}

/** Fetches the own record. Gives nothing when the server refused, and rejects without an answer. */
export const loadProfile = async () => (await fetchProfile(storage.get('uid')))()

/** Fetches the own record after a change to it. The player is told when no answer comes. */
export const refreshProfile = async () => {
  const keep = ask(storage.get('uid'))
  const reply = await askUsers('profile')
  return reply && keep(reply)
}
