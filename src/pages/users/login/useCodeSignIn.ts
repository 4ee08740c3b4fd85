import { onScopeDispose, readonly, ref, type Ref } from 'vue'
import { $API } from '@/api'
import {
  pushClientId,
  reLaunch,
  showWaiting,
  storage,
  systemInfo,
  toast,
  useIsOnTop,
  withQuery,
} from '@/kit'
import { isAccepted, isSet, type SignIn } from '@/records'
import { useUser } from '@/store'
import { useBusy } from '@/utils/useBusy'
import { providers } from './providers'
import {
  type Binding,
  type codeNumber,
  completeProfile,
  enterAccount,
  openHome,
  reportRegistration,
} from './signInSteps'

type PhoneNumber = ReturnType<typeof codeNumber.get>

/** Signs in with a number and its code; the server makes an account for a new number. */
const signInByPhone = ({ phone: telNum, region }: PhoneNumber, verifyCode: string) => {
  const deviceId = pushClientId()
  // Sign-ins name the region without the plus that code requests have.
  const areaCode = region.replace('+', '')
  return $API.user.sendCode({ type: 4, areaCode, telNum, verifyCode, deviceId, deviceOs: '' })
}

const bindPhone = ({ phone }: PhoneNumber, verifyCode: string, { type, wechatCode }: Binding) =>
  $API.user.wehcatBindPhone({
    telNum: phone,
    verifyCode,
    deviceId: pushClientId(),
    deviceOs: systemInfo().platform,
    ...providers[type].binding(wechatCode),
  })

/** Where a player goes whose number was accepted. */
const pageAfter = ({ needReg, needBindThird }: SignIn) => {
  if (isSet(needReg)) return completeProfile
  if (!isSet(needBindThird)) return openHome
  return () => reLaunch(withQuery('/pages/users/login/authLogin', { needReg }))
}

/** Uses a typed code: signs in, or binds the number to the provider's identity that asked for it. */
export const useCodeSignIn = (number: Ref<PhoneNumber>, binding: Ref<Binding | undefined>) => {
  const isOnTop = useIsOnTop()

  const accept = async (reply: SignIn) => {
    // Whose binding completes a sign-up has no profile yet.
    const isNew = !!binding.value && isSet(reply.needReg)
    if (!(await enterAccount(reply, !isNew, isOnTop))) return
    // A used code is none that is on its way: who asks again gets another.
    useUser().setDownTimer(0)
    if (isNew) return completeProfile
    if (!binding.value) storage.set('deviceId', pushClientId())
    reportRegistration()
    return pageAfter(reply)
  }

  // The next page can be used at once.
  let endWaiting = () => {}
  onScopeDispose(() => endWaiting())

  /** The last code had no answer: it may be tried again as it stands. */
  const isLost = ref(false)
  const step = useBusy(async (code: string) => {
    // What was said of the code before would cover it.
    toast('')
    endWaiting = showWaiting('登录中...')
    isLost.value = true
    try {
      const reply = binding.value
        ? await bindPhone(number.value, code, binding.value)
        : await signInByPhone(number.value, code)
      isLost.value = false
      if (!isOnTop()) return
      if (isAccepted(reply)) return await accept(reply)
      toast(reply.error.usermsg || (binding.value ? '绑定失败' : ''))
    } finally {
      endWaiting()
    }
  })
  return { ...step, isLost: readonly(isLost) }
}
