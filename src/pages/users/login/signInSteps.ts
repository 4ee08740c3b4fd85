import { report } from '@/api'
import { requestCode } from '@/components/phone/requestCode'
import { importWithRetry, reLaunch, storage, switchTab, withQuery } from '@/kit'
import { isSet, type SignIn } from '@/records'
import { useUser } from '@/store'
import { fetchProfile } from '@/account/profile'
import type { ProviderKind } from './providers'

export const openHome = () => switchTab('/pages/tabbar/index/index')
export const openSignIn = () => reLaunch('/pages/users/login/index')
export const completeProfile = () => reLaunch('/pages/users/login/perfectInfo')

/** Whether the player must complete a new profile. If not, `perfectInfo` opens the home tab. */
export const isNewcomer = () => !!storage.get('isNewcomer')
export const endRegistration = () => storage.remove('isNewcomer')

/** Phone number that got the last code for a sign-in. It is stored, because other pages need it. */
export const codeNumber = {
  get: () => ({
    phone: `${storage.get('phone')}`,
    region: `${storage.get('phoneRegion') || '+86'}`,
  }),
  /** Returns the seconds until this number can get another code. Other numbers needn't wait. */
  secondsLeft(phone: string, region: string) {
    const sent = codeNumber.get()
    return sent.phone === phone && sent.region === region ? useUser().countDownTime : 0
  },
  /** Returns the phone number for a new form: the last one during its countdown, otherwise "". */
  prefill: () => (useUser().countDownTime > 0 ? codeNumber.get() : { phone: '', region: '+86' }),
}

/** Sends an SMS code, unless the number has just got one. Resolves with false if sending fails. */
export const sendCode = async (phone: string, region: string) => {
  if (codeNumber.secondsLeft(phone, region) > 0) return true
  if (!(await requestCode(phone, region))) return false
  storage.set('phone', phone)
  storage.set('phoneRegion', region)
  useUser().setDownTimer(60)
  return true
}

/** Data for binding a phone number to a provider's account. Sign-in pages pass it to each other. */
export interface Binding {
  readonly type: ProviderKind
  readonly wechatCode: string
  readonly needReg: string
}

export const openBindPhone = (binding: Binding) =>
  reLaunch(withQuery('/pages/users/login/getPhone', { ...binding }))

export const openCodePage = (binding?: Binding) =>
  reLaunch(withQuery('/pages/users/login/authCode', { ...binding }))

/**
 * Signs in to an account that the server has accepted. `hasProfile` is false for players who have
 * just registered through a provider.
 * Returns false and signs nobody in if the player has left the page since, perhaps to sign in to
 * another account. If the profile doesn't load, the player is signed in nevertheless, because the
 * code is used up: the home tab loads the profile later.
 */
export const enterAccount = async (
  { uId, needReg }: Pick<SignIn, 'uId' | 'needReg'>,
  hasProfile: boolean,
  isWanted: () => boolean,
) => {
  // Load this part only now: the sign-in page doesn't need it.
  const { endPreviousSession, startSession } = await importWithRetry(() => import('@/app/session'))
  const keepProfile = hasProfile ? await fetchProfile(uId).catch(() => undefined) : undefined
  if (!isWanted()) return false
  endPreviousSession()
  storage.set('uid', uId)
  storage.set('isNewcomer', isSet(needReg))
  keepProfile?.()
  startSession()
  return true
}

/**
 * Continues a sign-in that a provider, e.g. WeChat, has accepted. Resolves with the function that
 * opens the next page. If a phone number is needed, the next page asks for it, and the player isn't
 * signed in yet. Otherwise, signs in, or resolves with undefined if the player has left this page.
 */
export const continueSignIn = async (
  type: ProviderKind,
  credential: string,
  account: SignIn,
  isWanted: () => boolean,
) => {
  const [needReg, needBindPhone] = [Number(account.needReg), Number(account.needBindPhone)]
  if (needBindPhone === 1) {
    return () => openBindPhone({ type, wechatCode: credential, needReg: `${needReg}` })
  }
  const isNew = needReg === 1
  if (await enterAccount(account, !isNew, isWanted)) return isNew ? completeProfile : openHome
}

export const reportRegistration = () => {
  report('新用户-完成注册', {
    deviceId: storage.get('deviceId'),
    registerTime: Date.now(),
    firstCidTime: storage.get('firstCidTime'),
  })
}
