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
import { fetchUsersOrToast } from '@/server/requestOrToast'

/**
 * The own record, and with it the one truth about the own money; missing before the first sign-in.
 * Reactive: screens keep no copy, but a computed value.
 */
export const ownProfile = () => storage.get('userInfo') || undefined

const moneyNames = ['coinNum', 'goldCoinNum', 'wealthNum'] as const
type MoneyName = (typeof moneyNames)[number]
type Money = Partial<Pick<UserAsset, MoneyName>>

const pickMoney = (of: Money = {}): Money =>
  Object.fromEntries(moneyNames.filter((name) => name in of).map((name) => [name, of[name]]))

/** What replies tell of an account whose record has not come yet. */
const moneyBeforeProfile = shallowRef<{ readonly uId: string; readonly money: Money }>()

/** The own money, as far as it is known. */
export const ownMoney = (): Money => {
  const known =
    moneyBeforeProfile.value?.uId === storage.get('uid')
      ? moneyBeforeProfile.value?.money
      : undefined
  return ownProfile()?.userAsset ?? known ?? {}
}

/** Diamonds that one gold diamond makes up for. */
export const goldRate = 10

/** Questions about the own money are counted; of each figure, which one has brought it. */
let requests = 0
const updatedBy: Partial<Record<MoneyName, number>> = {}
/** The count when money last moved and nobody named the new balance. */
let lastChange = 0

/** To be called when diamonds come or go without a word about the new balance. */
export const noteBalanceChange = () => void (lastChange = ++requests)
/** Another one than before: the money has moved meanwhile. */
export const lastBalanceChange = () => lastChange

/** Figures that one answer told after the last move; nothing while what the phone knows may be old. */
const currentMoney = (...names: readonly MoneyName[]): readonly number[] | undefined => {
  const requestNumber = updatedBy[names[0]] ?? 0
  const money = ownMoney()
  const isOld = (name: MoneyName) => updatedBy[name] !== requestNumber || money[name] === undefined
  if (requestNumber <= lastChange || names.some(isOld)) return
  return names.map((name) => Number(money[name]))
}

/** What all own diamonds are worth in blue ones, if the phone knows it for certain. */
export const knownDiamonds = () => {
  const [blue, gold] = currentMoney('coinNum', 'goldCoinNum') ?? []
  return blue === undefined ? undefined : blue + goldRate * gold
}
export const knownWealth = () => currentMoney('wealthNum')?.[0]

/**
 * The one rule for late answers about money: each figure gives way only to a question that was asked
 * after it had come. An older answer would bring back what has been spent since.
 */
const newerMoney = (told: Money = {}, requestNumber: number): Money =>
  Object.fromEntries(
    moneyNames
      .filter((name) => told[name] !== undefined && (updatedBy[name] ?? 0) <= requestNumber)
      .map((name) => {
        updatedBy[name] = requestNumber
        return [name, told[name]]
      }),
  )

/** To be called when money is asked for; what it gives writes the answer into the own record. */
export const askMoney = () => {
  const requestNumber = ++requests
  return (told: Money) => {
    const profile = ownProfile()
    if (profile) {
      const userAsset = { ...profile.userAsset, ...newerMoney(told, requestNumber) }
      storage.set('userInfo', { ...profile, userAsset })
    } else
      moneyBeforeProfile.value = {
        uId: storage.get('uid'),
        money: { ...ownMoney(), ...newerMoney(told, requestNumber) },
      }
  }
}

/** Writes the money that the answer to a purchase names; few name all of it. */
export const keepBalance = (told: Money) => askMoney()(told)

/**
 * To be called when the own record is asked for; what it gives keeps the answer. One that comes after
 * the player signed out leaves nothing behind.
 */
const trackProfileRequest = (uId: string) => {
  const requestNumber = ++requests
  return ({ error, userList }: ApiReply<UserLists['profile']>): UserRecord | undefined => {
    const told = isAccepted({ error }) ? userList?.user?.[0] : undefined
    if (!told?.userBase || storage.get('uid') !== uId) return
    const own = ownProfile()?.userAsset
    // The first record of an account owes nothing to what another one has heard.
    if (!own) moneyNames.forEach((name) => delete updatedBy[name])
    const money = { ...pickMoney(own), ...newerMoney(told.userAsset, requestNumber) }
    const profile = { ...told, userAsset: { ...told.userAsset, ...money } }
    storage.set('userInfo', profile)
    return profile
  }
}

/**
 * Fetches the record of an account that is about to sign in; what it gives keeps it once the account
 * has. Rejects without an answer.
 */
export const fetchProfile = async (uId: string) => {
  const keep = trackProfileRequest(uId)
  const reply = await $API.user.getUserInfo({ actionType: 'profile', yUId: uId, uId })
  return () => keep(reply)
}

/** Fetches the own record. Gives nothing when the server refused, and rejects without an answer. */
export const loadProfile = async () => (await fetchProfile(storage.get('uid')))()

/** Fetches the own record after a change to it. The player is told when no answer comes. */
export const refreshProfile = async () => {
  const keep = trackProfileRequest(storage.get('uid'))
  const reply = await fetchUsersOrToast('profile')
  return reply && keep(reply)
}
