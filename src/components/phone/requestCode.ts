import { $API } from '@/api'
import { toast } from '@/kit'
import { type ApiReply, isAccepted } from '@/records'
import { tellNoAnswer } from '@/server/request'

/** What the server said although the request counts as failed. */
const messageOf = (failure: unknown) =>
  (failure as { body?: Partial<ApiReply> } | null)?.body?.error?.usermsg ?? ''

/** Asks for an SMS code and tells the player how it went; true when one was sent. */
export const requestCode = async (telNum: string, areaCode: string): Promise<boolean> => {
  try {
    const { error } = await $API.user.getAuthCode({ telNum, areaCode })
    const sent = isAccepted({ error })
    toast(sent ? '验证码发送成功' : error.usermsg || error.errmsg)
    return sent
  } catch (failure) {
    const message = messageOf(failure)
    if (message) toast(message)
    else tellNoAnswer()
    return false
  }
}
