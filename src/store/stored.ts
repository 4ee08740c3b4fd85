import type { Host } from '@/config'
import type {
  ApiReply,
  BonusNoticeItem,
  Flag,
  Id,
  InviteReward,
  MedalNoticeItem,
  UserRecord,
} from '@/records'
import type { RoleStep } from './modules/game/types'

interface Value<T> {
  readonly isOfAccount: boolean
  /** Never there: it only carries the type. */
  readonly holds?: T
}
/** Signing out removes it. */
const ofAccount = <T>(): Value<T> => ({ isOfAccount: true })
/** It serves whoever signs in next. */
const ofPhone = <T>(): Value<T> => ({ isOfAccount: false })

/** Ordered from Apple, and not yet known to be credited. */
export interface AppleOrder {
  /**
   * The public number: the key of an account changes with each sign-in, and is a secret. Missing where
   * Apple kept a purchase that the phone knew nothing of: anybody here may have paid for it.
   */
  readonly buyer?: string
  readonly productId: string
  /** Was handed in, and no answer told that it was credited or why not. */
  readonly receipt?: string
}

/** A super lucky bag that was paid, or may have been, and whose prizes nobody has seen yet. */
export interface LuckyBag {
  /** When it was ordered. epoch ms */
  readonly notedAt: number
  /** The phone has heard that it was. */
  readonly isPaid?: boolean
  /** The server has denied that since. */
  readonly isRefused?: boolean
}

/** A server would take gold diamonds for missing ones, and the player has not agreed. */
export interface GoldOffer {
  /** Missing until it has come: perhaps it offers nothing. */
  readonly reply?: ApiReply
  /** In blue diamonds; null while nobody knows it. */
  readonly price: number | null
  /** The same as he had read it, where the app shows it. */
  readonly shown?: number
}

/** Where the player was when he looked at another app. */
export interface LeftPage {
  /** Empty for who was getting out of it. */
  readonly url: string
  readonly time: number
  /** The room of a link that waits for him. */
  readonly linked: Id
}

type PermissionResult = 'OK' | 'NO' | 'EVER'

/**
 * All that the app keeps in `storage`. Phones have these names, so they stay; an older version may
 * have stored something else under one.
 */
const stored = {
  /** The account key. */
  uid: ofAccount<string>(),
  userInfo: ofAccount<UserRecord>(),
  /** The push service's id of this phone. */
  deviceId: ofAccount<string>(),
  payAttackStatus: ofAccount<Flag>(),
  realNameStatus: ofAccount<Flag>(),
  canFillInviteCodeStatus: ofAccount<Flag>(),
  /** 1 = teen mode is on, 2 = off */
  youngStatus: ofAccount<Id>(),
  /** Only earlier versions wrote it. */
  tecent_sig: ofAccount<string>(),
  /** The day on which the home tab last greeted him. */
  oldDate: ofAccount<string>(),
  /** By order. */
  luckyBags: ofAccount<Readonly<Record<string, LuckyBag | undefined>>>(),
  /** Requests for rewards that have no answer yet, by what they ask for. */
  unansweredRewards: ofAccount<{
    readonly day: string
    readonly ids: Readonly<Record<string, string | undefined>>
  }>(),
  /** The number to which the last code went. */
  phone: ofAccount<string>(),
  phoneRegion: ofAccount<string>(),
  /** He has registered and not completed his profile. */
  isNewcomer: ofAccount<boolean>(),
  leftPage: ofAccount<LeftPage>(),

  /** By Apple's number of the purchase. */
  appleOrders: ofPhone<Readonly<Record<string, AppleOrder | undefined>>>(),
  /** By the player's public number and what he wants to buy. */
  goldOffers: ofPhone<Readonly<Record<string, GoldOffer | undefined>>>(),
  /** By the player's public number: cards that were neither closed nor signed. */
  signInCards:
    ofPhone<
      Readonly<Record<string, { readonly day: string; readonly card: InviteReward } | undefined>>
    >(),
  /** By the player's public number: those that he has not taken. */
  prizes: ofPhone<Readonly<Record<string, readonly BonusNoticeItem[] | undefined>>>(),
  canChangeSex: ofPhone<boolean>(),
  needTutorial: ofPhone<boolean>(),
  /** The portrait that was cut out for a new profile. */
  titleImage: ofPhone<string>(),
  /** Times, in epoch ms: of the first start, of the day's first one, and of the settings' reminder. */
  firstCidTime: ofPhone<number>(),
  lastFirstOpenTime: ofPhone<number>(),
  noticeSettingLastShow: ofPhone<number>(),
  lastRecordDate: ofPhone<string>(),
  isIphoneX: ofPhone<boolean>(),

  gameId: ofPhone<Id>(),
  roomId: ofPhone<Id>(),
  /** When he began to wait for a game. epoch ms */
  initiateTimestamp: ofPhone<number>(),
  /** What he did this night with the automatic storyteller. */
  roleInfo: ofPhone<{ readonly step: RoleStep; readonly targets: readonly number[] }>(),
  searchList: ofPhone<readonly string[]>(),
  searchListOwner: ofPhone<string>(),
  /** The conversation that was opened last. */
  chatId: ofPhone<Id>(),
  waitMedalArr: ofPhone<readonly MedalNoticeItem[]>(),
  overMedalArr: ofPhone<readonly string[]>(),
  medalOwner: ofPhone<number>(),

  /** Which servers do a change once, however often it comes. */
  doesOnce: ofPhone<Readonly<Partial<Record<Host, boolean>>>>(),
  staticVersion: ofPhone<string>(),
  patchTries: ofPhone<{ readonly version: string; readonly times: number }>(),
  /** The downloads of a patch that did not bring it on that day. */
  patchLosses: ofPhone<{
    readonly version: string
    readonly day: string
    readonly times: number
  }>(),
  updateLock: ofPhone<boolean>(),

  /** Was told, or asked. */
  onceIOSModal: ofPhone<boolean>(),
  onceMicrophoneAnd: ofPhone<boolean>(),
  onceCameraAnd: ofPhone<boolean>(),
  onceReadAnd: ofPhone<boolean>(),
  onceLocationAnd: ofPhone<boolean>(),
  positionAvailableStatusLocation: ofPhone<boolean>(),
  /** Android's last answers. */
  'android.permission.RECORD_AUDIO': ofPhone<PermissionResult>(),
  'android.permission.CAMERA': ofPhone<PermissionResult>(),
  'android.permission.READ_EXTERNAL_STORAGE': ofPhone<PermissionResult>(),
  'android.permission.WRITE_EXTERNAL_STORAGE': ofPhone<PermissionResult>(),
  'android.permission.ACCESS_FINE_LOCATION': ofPhone<PermissionResult>(),
}

type Types = {
  [Name in keyof typeof stored]: (typeof stored)[Name] extends Value<infer T> ? T : never
}
declare module '@/kit/storage' {
  // eslint-disable-next-line @typescript-eslint/no-empty-object-type -- it adds the table
  interface Stored extends Types {}
}

const names = Object.keys(stored) as (keyof typeof stored)[]
export const accountNames = names.filter((name) => stored[name].isOfAccount)
