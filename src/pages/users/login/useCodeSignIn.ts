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

/** Signs in with a phone number and an SMS code. New numbers get a new account. */
const signInByPhone = ({ phone: telNum, region }: PhoneNumber, verifyCode: string) => {
  const deviceId = pushClientId()
  // Unlike requests for a code, sign-ins send the region without a plus sign.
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

/** Returns the function that opens the next page after a phone number was accepted. */
const pageAfter = ({ needReg, needBindThird }: SignIn) => {
  if (isSet(needReg)) return completeProfile
  if (!isSet(needBindThird)) return openHome
  return () => reLaunch(withQuery('/pages/users/login/authLogin', { needReg }))
}

/** Uses an SMS code to sign in, or to bind the phone number to a provider's account. */
export const useCodeSignIn = (number: Ref<PhoneNumber>, binding: Ref<Binding | undefined>) => {
  const isOnTop = useIsOnTop()

  const accept = async (reply: SignIn) => {
    // A player who registers by binding a phone number has no profile yet.
    const isNew = !!binding.value && isSet(reply.needReg)
    if (!(await enterAccount(reply, !isNew, isOnTop))) return
    // The code is used up: if the player needs another, it can be sent at once.
    useUser().setDownTimer(0)
    if (isNew) return completeProfile
    if (!binding.value) storage.set('deviceId', pushClientId())
    reportRegistration()
    return pageAfter(reply)
  }

  // Close the loading message when this page closes: the message would block the next page.
  let endWaiting = () => {}
  onScopeDispose(() => endWaiting())

  /** Whether the last code has no reply yet. If its request has failed, a button sends it again. */
  const isLost = ref(false)
  const step = useBusy(async (code: string) => {
    // Close the toast about the previous code: it would cover the loading message.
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
