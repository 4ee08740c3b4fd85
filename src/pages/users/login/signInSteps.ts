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

/** Who has just registered, and he alone: completing the profile gives it a new portrait. */
export const isNewcomer = () => !!storage.get('isNewcomer')
export const endRegistration = () => storage.remove('isNewcomer')

/** The number to which the last code went. It outlives the page that asked. */
export const codeNumber = {
  get: () => ({
    phone: `${storage.get('phone')}`,
    region: `${storage.get('phoneRegion') || '+86'}`,
  }),
  /** Seconds until a number may get another code. One that got none needn't wait. */
  secondsLeft(phone: string, region: string) {
    const sent = codeNumber.get()
    return sent.phone === phone && sent.region === region ? useUser().countDownTime : 0
  },
  /** What a form starts with: who comes back while his code is on its way corrects the number. */
  prefill: () => (useUser().countDownTime > 0 ? codeNumber.get() : { phone: '', region: '+86' }),
}

/** True when a code is on its way to the number, sent now or a moment ago. */
export const sendCode = async (phone: string, region: string) => {
  if (codeNumber.secondsLeft(phone, region) > 0) return true
  if (!(await requestCode(phone, region))) return false
  storage.set('phone', phone)
  storage.set('phoneRegion', region)
  useUser().setDownTimer(60)
  return true
}

/** What the two pages that bind a phone number to a provider's identity pass to each other. */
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
 * Signs in an account that the server accepted, a new one without a profile. False when the player has
 * left this way in meanwhile, perhaps for another one: it signs nobody in. A profile that doesn't come
 * now keeps nobody out, since his code is used up: the home tab asks for it again.
 */
export const enterAccount = async (
  { uId, needReg }: Pick<SignIn, 'uId' | 'needReg'>,
  hasProfile: boolean,
  isWanted: () => boolean,
) => {
  // The sign-in page comes without it.
  const { clearStaleSession, startSession } = await importWithRetry(() => import('@/app/session'))
  const keepProfile = hasProfile ? await fetchProfile(uId).catch(() => undefined) : undefined
  if (!isWanted()) return false
  clearStaleSession()
  storage.set('uid', uId)
  storage.set('isNewcomer', isSet(needReg))
  keepProfile?.()
  startSession()
  return true
}

/** Goes on after a provider's sign-in was accepted; gives the page that follows. */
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
