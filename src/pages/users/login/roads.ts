import { $API } from '@/api'
import { reLaunch, storage, switchTab, withQuery } from '@/kit'
import type { SignIn } from '@/records'
import { useUser } from '@/store'
import { loadProfile } from '@/account/profile'
import { startSession } from '@/account/session'
import type { ProviderKind } from './providers'

export const openHome = () => switchTab('/pages/tabbar/index/index')
export const openSignIn = () => reLaunch('/pages/users/login/index')
export const completeProfile = () => reLaunch('/pages/users/login/perfectInfo')

/** The number that the last code was asked for. It outlives the page that asked. */
export const codeNumber = {
  get: () => ({
    phone: `${storage.get('phone')}`,
    region: `${storage.get('phoneRegion') || '+86'}`,
  }),
  set(phone: string, region: string) {
    storage.set('phone', phone)
    storage.set('phoneRegion', region)
  },
  /** What a form starts with: who comes back while his code is on its way corrects the number. */
  typed: () => (useUser().countDownTime > 0 ? codeNumber.get() : { phone: '', region: '+86' }),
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

/** Makes the account the signed-in one and connects it, once its profile is here. */
export const enterAccount = async (uId: string) => {
  storage.set('uid', uId)
  const profile = await loadProfile()
  if (profile) startSession()
  return profile
}

/** Goes on after a provider's sign-in was accepted. */
export const continueSignIn = async (type: ProviderKind, credential: string, account: SignIn) => {
  const [needReg, needBindPhone] = [Number(account.needReg), Number(account.needBindPhone)]
  if (needBindPhone === 1) {
    await openBindPhone({ type, wechatCode: credential, needReg: `${needReg}` })
  } else if (needReg === 1) {
    storage.set('uid', account.uId)
    startSession()
    await completeProfile()
  } else if (await enterAccount(account.uId)) {
    await openHome()
  }
}

export const reportRegistration = () => {
  $API.statistics
    .submit('新用户-完成注册', {
      deviceId: storage.get('deviceId'),
      registerTime: Date.now(),
      firstCidTime: storage.get('firstCidTime'),
    })
    .catch(() => {})
}
