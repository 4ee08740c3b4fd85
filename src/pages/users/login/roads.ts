import { report } from '@/api'
import { requestCode } from '@/components/phone/requestCode'
import { reLaunch, storage, switchTab, withQuery } from '@/kit'
import type { SignIn } from '@/records'
import { useUser } from '@/store'
import { loadProfile } from '@/account/profile'
import { startSession } from '@/app/session'
import type { ProviderKind } from './providers'

export const openHome = () => switchTab('/pages/tabbar/index/index')
export const openSignIn = () => reLaunch('/pages/users/login/index')
export const completeProfile = () => reLaunch('/pages/users/login/perfectInfo')

/** The number to which the last code went. It outlives the page that asked. */
export const codeNumber = {
  get: () => ({
    phone: `${storage.get('phone')}`,
    region: `${storage.get('phoneRegion') || '+86'}`,
  }),
  /** Seconds until a number may get another code. One that got none needn't wait. */
  pause(phone: string, region: string) {
    const sent = codeNumber.get()
    return sent.phone === phone && sent.region === region ? useUser().countDownTime : 0
  },
  /** What a form starts with: who comes back while his code is on its way corrects the number. */
  typed: () => (useUser().countDownTime > 0 ? codeNumber.get() : { phone: '', region: '+86' }),
}

/** True when a code is on its way to the number, sent now or a moment ago. */
export const sendCode = async (phone: string, region: string) => {
  if (codeNumber.pause(phone, region) > 0) return true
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
 * Connects the account that just signed in. A profile that doesn't come now keeps nobody out, since
 * his code is used up: the home tab asks for it again.
 */
export const enterAccount = async () => {
  await loadProfile().catch(() => undefined)
  startSession()
}

/** Goes on after a provider's sign-in was accepted. */
export const continueSignIn = async (type: ProviderKind, credential: string, account: SignIn) => {
  const [needReg, needBindPhone] = [Number(account.needReg), Number(account.needBindPhone)]
  if (needBindPhone === 1) {
    return openBindPhone({ type, wechatCode: credential, needReg: `${needReg}` })
  }
  storage.set('uid', account.uId)
  if (needReg === 1) {
    startSession()
    await completeProfile()
  } else {
    await enterAccount()
    await openHome()
  }
}

export const reportRegistration = () => {
  report('新用户-完成注册', {
    deviceId: storage.get('deviceId'),
    registerTime: Date.now(),
    firstCidTime: storage.get('firstCidTime'),
  })
}
