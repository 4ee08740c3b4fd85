import { $API } from '@/api'
import { appSource } from '@/config'
import { pushClientId, signInWith, storage, systemInfo, toast } from '@/kit'
import { type ApiReply, ImCode, isAccepted, type SignIn } from '@/records'
import { toastNoReply } from '@/server/request'

export type ProviderKind = 'wx' | 'qq' | 'ios'

interface Outcome {
  /** The provider's code or id for the player's account: needed to bind a phone number to it. */
  readonly credential: string
  /** Undefined if the server refused the sign-in. */
  readonly account?: SignIn
}

interface Provider {
  /** Rejects if the player cancels, the provider refuses or the server doesn't reply. */
  readonly signIn: () => Promise<Outcome>
  /** Returns the fields that identify the provider's account when a phone number is bound to it. */
  readonly binding: (credential: string) => Record<string, string | number>
}

const device = () => {
  if (!storage.get('deviceId')) storage.set('deviceId', pushClientId())
  return {
    deviceId: storage.get('deviceId'),
    deviceOs: systemInfo().platform,
    appSource,
  }
}

/** Shows a toast if the request gets no reply, and rejects. */
const toastIfLost = <Reply>(asked: Promise<Reply>) =>
  asked.catch((failure: unknown) => {
    toastNoReply()
    throw failure
  })

const accountOf = (reply: ApiReply<SignIn>) => {
  if (isAccepted(reply)) return reply
  toast(reply.error.usermsg || '登录失败')
}

export const providers: Readonly<Record<ProviderKind, Provider>> = {
  wx: {
    async signIn() {
      const { code } = await signInWith('weixin')
      const reply = await toastIfLost($API.user.wechatLogin({ code, type: 1, ...device() }))
      return { credential: code, account: accountOf(reply) }
    },
    binding: (code) => ({ type: 1, code }),
  },
  ios: {
    async signIn() {
      const { openId: openid, identityToken } = await signInWith('apple')
      const { deviceId } = device()
      const asked = $API.chat.iosLogin({ openid, identityToken, deviceId, appSource })
      const reply = await toastIfLost(asked)
      const accepted = reply.code === ImCode.ok && reply.data !== 'ping'
      if (!accepted) toast('登录失败')
      return { credential: openid, account: accepted ? (reply.data as SignIn) : undefined }
    },
    binding: (openid) => ({ type: 2, openid }),
  },
  qq: {
    async signIn() {
      const identity = await signInWith('qq')
      const reply = await toastIfLost($API.user.qqLogin({ ...identity, ...device() }))
      return { credential: identity.openId, account: accountOf(reply) }
    },
    binding: (qqOpenId) => ({ type: 3, qqOpenId }),
  },
}
