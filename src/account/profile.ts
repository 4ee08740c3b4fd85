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
 * The player's own profile; undefined if it isn't loaded yet. Once loaded, it is the only place for
 * the player's balances. Reactive: screens must not copy it, but use computed values.
 */
export const ownProfile = () => storage.get('userInfo') || undefined

const moneyNames = ['coinNum', 'goldCoinNum', 'wealthNum'] as const
type MoneyName = (typeof moneyNames)[number]
type Money = Partial<Pick<UserAsset, MoneyName>>

const pickMoney = (of: Money = {}): Money =>
  Object.fromEntries(moneyNames.filter((name) => name in of).map((name) => [name, of[name]]))

/** Balances from replies that arrived before the profile of the account. */
const moneyBeforeProfile = shallowRef<{ readonly uId: string; readonly money: Money }>()

/** Returns the player's balances, as far as they are known. */
export const ownMoney = (): Money => {
  const known =
    moneyBeforeProfile.value?.uId === storage.get('uid')
      ? moneyBeforeProfile.value?.money
      : undefined
  return ownProfile()?.userAsset ?? known ?? {}
}

/** Number of blue diamonds that one gold diamond replaces. */
export const goldRate = 10

/** Counts balance requests and changes, to number them. */
let requests = 0
/** For each balance, the number of the request that set it. */
const setByRequest: Partial<Record<MoneyName, number>> = {}
/** Value of `requests` when the balance last changed to an unknown amount. */
let lastUnknownChange = 0

/** Marks the known balances as out of date. Call before and after a request that changes them. */
export const noteBalanceChange = () => void (lastUnknownChange = ++requests)
/** Returns a number that changes with each call of `noteBalanceChange`. */
export const lastBalanceChange = () => lastUnknownChange

/**
 * Returns the named balances; undefined if one is unknown or may be out of date, or if they are
 * from different replies.
 */
const currentMoney = (...names: readonly MoneyName[]): readonly number[] | undefined => {
  const requestNumber = setByRequest[names[0]] ?? 0
  const money = ownMoney()
  const isOld = (name: MoneyName) =>
    setByRequest[name] !== requestNumber || money[name] === undefined
  if (requestNumber <= lastUnknownChange || names.some(isOld)) return
  return names.map((name) => Number(money[name]))
}

/** Returns the value of all diamonds in blue ones; undefined if unknown or maybe out of date. */
export const knownDiamonds = () => {
  const [blue, gold] = currentMoney('coinNum', 'goldCoinNum') ?? []
  return blue === undefined ? undefined : blue + goldRate * gold
}
export const knownWealth = () => currentMoney('wealthNum')?.[0]

/**
 * Returns those of the received balances that no later request has set. An older reply would bring
 * back diamonds that the player has spent since.
 */
const newerMoney = (received: Money = {}, requestNumber: number): Money =>
  Object.fromEntries(
    moneyNames
      .filter((name) => received[name] !== undefined && (setByRequest[name] ?? 0) <= requestNumber)
      .map((name) => {
        setByRequest[name] = requestNumber
        return [name, received[name]]
      }),
  )

/** Call before a request for balances. The returned function stores those from the reply. */
export const trackBalanceRequest = () => {
  const requestNumber = ++requests
  return (received: Money) => {
    const profile = ownProfile()
    if (profile) {
      const userAsset = { ...profile.userAsset, ...newerMoney(received, requestNumber) }
      storage.set('userInfo', { ...profile, userAsset })
    } else
      moneyBeforeProfile.value = {
        uId: storage.get('uid'),
        money: { ...ownMoney(), ...newerMoney(received, requestNumber) },
      }
  }
}

/** Stores the balances from the reply to a purchase. Balances that aren't in the reply stay. */
export const keepBalance = (received: Money) => trackBalanceRequest()(received)

/**
 * Call before a request for the player's profile. Returns a function that stores the profile from
 * the reply and returns it; undefined if the server has refused or the account has changed.
 */
const trackProfileRequest = (uId: string) => {
  const requestNumber = ++requests
  return ({ error, userList }: ApiReply<UserLists['profile']>): UserRecord | undefined => {
    const received = isAccepted({ error }) ? userList?.user?.[0] : undefined
    if (!received?.userBase || storage.get('uid') !== uId) return
    const own = ownProfile()?.userAsset
    // First profile of this account: forget which requests set the balances of the last account.
    if (!own) moneyNames.forEach((name) => delete setByRequest[name])
    const money = { ...pickMoney(own), ...newerMoney(received.userAsset, requestNumber) }
    const profile = { ...received, userAsset: { ...received.userAsset, ...money } }
    storage.set('userInfo', profile)
    return profile
  }
}

/**
 * Loads the profile of an account that may not be signed in yet. Resolves with a function that
 * stores the profile; call it after the sign-in. Rejects if no reply arrives.
 */
export const fetchProfile = async (uId: string) => {
  const keep = trackProfileRequest(uId)
  const reply = await $API.user.getUserInfo({ actionType: 'profile', yUId: uId, uId })
  return () => keep(reply)
}

/**
 * Loads the player's own profile. Resolves with undefined if the server refuses or the account has
 * changed since; rejects if no reply arrives.
 */
export const loadProfile = async () => (await fetchProfile(storage.get('uid')))()

/** Reloads the player's profile; undefined if that fails. Shows a toast if no reply arrives. */
export const refreshProfile = async () => {
  const keep = trackProfileRequest(storage.get('uid'))
  const reply = await fetchUsersOrToast('profile')
  return reply && keep(reply)
}
