import { $API } from '@/api'
import { toast } from '@/kit'
import { type ApiReply, isAccepted } from '@/records'
import { toastNoReply } from '@/server/request'

/** Returns the server's message from a rejected request; "" if there is none. */
const messageOf = (failure: unknown) =>
  (failure as { body?: Partial<ApiReply> } | null)?.body?.error?.usermsg ?? ''

/** Requests an SMS code, and shows the result in a toast. Resolves with whether a code was sent. */
export const requestCode = async (telNum: string, areaCode: string): Promise<boolean> => {
  try {
    const { error } = await $API.user.getAuthCode({ telNum, areaCode })
    const sent = isAccepted({ error })
    toast(sent ? '验证码发送成功' : error.usermsg || error.errmsg)
    return sent
  } catch (failure) {
    const message = messageOf(failure)
    if (message) toast(message)
    else toastNoReply()
    return false
  }
}
