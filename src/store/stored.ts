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
  /** Never set: it only gives TypeScript the type of the stored value. */
  readonly holds?: T
}
/** For values that are removed when the player signs out. */
const ofAccount = <T>(): Value<T> => ({ isOfAccount: true })
/** For values that stay on the phone when the player signs out. */
const ofPhone = <T>(): Value<T> => ({ isOfAccount: false })

/** A purchase from Apple that may not have been credited yet. */
export interface AppleOrder {
  /**
   * The buyer's `tolvaneId`: the account key is secret and changes with each sign-in. Missing if
   * the phone knows the purchase only from Apple, or if no profile had loaded at the purchase: any
   * player on this phone may have paid for it.
   */
  readonly buyer?: string
  readonly productId: string
  /** Receipt that was sent to the server, if no reply has said yet whether it was credited. */
  readonly receipt?: string
}

/** A super lucky bag that may have been paid for, and whose prizes the player hasn't seen. */
export interface LuckyBag {
  /** Time of the purchase order, in epoch ms. */
  readonly notedAt: number
  /** Whether the phone has learned that the payment succeeded. */
  readonly isPaid?: boolean
  /** Whether the server has refused the prizes although `isPaid` was set. */
  readonly isRefused?: boolean
}

/** Offer to take gold diamonds for missing blue diamonds. The player hasn't agreed yet. */
export interface GoldOffer {
  /** The reply with the offer. Missing if the app expects the offer, but has got no reply yet. */
  readonly reply?: ApiReply
  /** Price in blue diamonds; null if unknown. */
  readonly price: number | null
  /** Price that the player has read, if the app shows one. */
  readonly shown?: number
}

/** The page to which the player returns if the system ends the app in the background. */
export interface LeftPage {
  /** Page address; "" = the app's normal first page, e.g. if the player was leaving a room. */
  readonly url: string
  readonly time: number
  /** Room of a link that the app hasn't followed yet. */
  readonly linked: Id
}

type PermissionResult = 'OK' | 'NO' | 'EVER'

/**
 * All values that the app keeps in `storage`. Their names must stay: phones already use them. Older
 * versions may have stored values of other types.
 */
const stored = {
  /** The account key. */
  uid: ofAccount<string>(),
  userInfo: ofAccount<UserRecord>(),
  /** Id of this phone in the push service. */
  deviceId: ofAccount<string>(),
  payAttackStatus: ofAccount<Flag>(),
  realNameStatus: ofAccount<Flag>(),
  canFillInviteCodeStatus: ofAccount<Flag>(),
  /** 1 = teen mode is on, 2 = off */
  youngStatus: ofAccount<Id>(),
  /** Written only by earlier versions of the app. */
  tecent_sig: ofAccount<string>(),
  /** Day on which the home tab last showed the notice about teen mode. */
  oldDate: ofAccount<string>(),
  /** Super lucky bags that may have been paid for, by id of the purchase order. */
  luckyBags: ofAccount<Readonly<Record<string, LuckyBag | undefined>>>(),
  /** `requestId`s of rewards whose request got no reply yet, by path and parameters. */
  unansweredRewards: ofAccount<{
    readonly day: string
    readonly ids: Readonly<Record<string, string | undefined>>
  }>(),
  /** Phone number to which the sign-in pages last sent an SMS code. */
  phone: ofAccount<string>(),
  phoneRegion: ofAccount<string>(),
  /** Whether the player has registered, but hasn't completed the profile yet. */
  isNewcomer: ofAccount<boolean>(),
  leftPage: ofAccount<LeftPage>(),

  /** Purchases from Apple that may not have been credited yet, by id of the purchase order. */
  appleOrders: ofPhone<Readonly<Record<string, AppleOrder | undefined>>>(),
  /** Offers to take gold diamonds, by the player's `tolvaneId` and the name of the purchase. */
  goldOffers: ofPhone<Readonly<Record<string, GoldOffer | undefined>>>(),
  /** Check-in cards that the player has neither closed nor used, by `tolvaneId`. */
  signInCards:
    ofPhone<
      Readonly<Record<string, { readonly day: string; readonly card: InviteReward } | undefined>>
    >(),
  /** Prizes that the player hasn't claimed yet, by `tolvaneId`. */
  prizes: ofPhone<Readonly<Record<string, readonly BonusNoticeItem[] | undefined>>>(),
  canChangeSex: ofPhone<boolean>(),
  needTutorial: ofPhone<boolean>(),
  /** Portrait that the player has cropped for a new profile. */
  titleImage: ofPhone<string>(),
  /**
   * Times in epoch ms: first start of the app, last reported return of a new player, start of the
   * waiting time before the next reminder to allow notifications.
   */
  firstCidTime: ofPhone<number>(),
  lastFirstOpenTime: ofPhone<number>(),
  noticeSettingLastShow: ofPhone<number>(),
  lastRecordDate: ofPhone<string>(),
  isIphoneX: ofPhone<boolean>(),

  gameId: ofPhone<Id>(),
  roomId: ofPhone<Id>(),
  /** Time at which the player began to wait for a game, in epoch ms. */
  initiateTimestamp: ofPhone<number>(),
  /** Last action of the player's role at night, in a game without a human storyteller. */
  roleInfo: ofPhone<{ readonly step: RoleStep; readonly targets: readonly number[] }>(),
  searchList: ofPhone<readonly string[]>(),
  searchListOwner: ofPhone<string>(),
  /** Receiver of the conversation that was opened last. */
  chatId: ofPhone<Id>(),
  waitMedalArr: ofPhone<readonly MedalNoticeItem[]>(),
  overMedalArr: ofPhone<readonly string[]>(),
  medalOwner: ofPhone<number>(),

  /** For each server: whether it carries out a change only once if the request arrives twice. */
  doesOnce: ofPhone<Readonly<Partial<Record<Host, boolean>>>>(),
  staticVersion: ofPhone<string>(),
  patchTries: ofPhone<{ readonly version: string; readonly times: number }>(),
  /** Number of failed downloads of a patch on one day. */
  patchLosses: ofPhone<{
    readonly version: string
    readonly day: string
    readonly times: number
  }>(),
  updateLock: ofPhone<boolean>(),

  /** Whether the player has already seen a certain explanation or question. */
  onceIOSModal: ofPhone<boolean>(),
  onceMicrophoneAnd: ofPhone<boolean>(),
  onceCameraAnd: ofPhone<boolean>(),
  onceReadAnd: ofPhone<boolean>(),
  onceLocationAnd: ofPhone<boolean>(),
  positionAvailableStatusLocation: ofPhone<boolean>(),
  /** Last results of Android's permission dialogs. */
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
