import { $API } from '@/api'
import { appSource } from '@/config'
import { hasProvider, pushClientId, signInWith, storage, systemInfo, toast } from '@/kit'
import type { SignIn } from '@/records'

export type ProviderKind = 'wx' | 'qq' | 'ios'

interface Outcome {
  /** Names the player's identity once more when a phone number is bound to it. */
  readonly credential: string
  /** Missing when the server refused. */
  readonly account?: SignIn
}

interface Provider {
  readonly name: Parameters<typeof hasProvider>[0]
  /** Rejects when the player cancels, the provider refuses or no answer comes. */
  readonly signIn: () => Promise<Outcome>
  /** How the binding of a phone number names the identity. */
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

export const providers: Readonly<Record<ProviderKind, Provider>> = {
  wx: {
    name: 'weixin',
    async signIn() {
      const { code } = await signInWith('weixin')
      const reply = await $API.user.wechatLogin({ code, type: 1, ...device() })
      return { credential: code, account: reply.error.errno === 200 ? reply : undefined }
    },
    binding: (code) => ({ type: 1, code }),
  },
  ios: {
    name: 'apple',
    async signIn() {
      const { openId: openid, identityToken } = await signInWith('apple')
      const { deviceId } = device()
      const reply = await $API.chat.iosLogin({ openid, identityToken, deviceId, appSource })
      const accepted = reply.code === 200 && reply.data !== 'ping'
      return { credential: openid, account: accepted ? (reply.data as SignIn) : undefined }
    },
    binding: (openid) => ({ type: 2, openid }),
  },
  qq: {
    name: 'qq',
    async signIn() {
      const identity = await signInWith('qq')
      const reply = await $API.user.qqLogin({ ...identity, ...device() })
      const accepted = reply.error.errno === 200
      if (!accepted) toast(reply.error.usermsg || '登录失败')
      return { credential: identity.openId, account: accepted ? reply : undefined }
    },
    binding: (qqOpenId) => ({ type: 3, qqOpenId }),
  },
}
