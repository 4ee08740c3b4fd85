/*
 * Signs players in by phone or by an outside identity, links the two, and deletes accounts. A
 * completed sign-in ends in `enter`, whose flags tell the app which step is still needed. While
 * `switches.bindPhone` is on, an unknown identity gets no account at first: it waits in `verified`
 * until 'sys/bindphone' has a checked phone number, and that route then finds or creates the
 * player.
 */
import { accountOf, createPlayer, findAccount, service } from '../accounts'
import { now } from '../clock'
import { leaveFamily } from '../families'
import { changeFollow } from '../people'
import { signIn } from '../signIn'
import { checkSms, sendSms } from '../sms'
import { disconnect } from '../sockets'
import { switches } from '../switches'
import { sendMessage } from '../talks'
import { withoutSignIn, type Player, players, Refusal, rooms, type Routes } from '../world'

interface SignInReply {
  readonly uId: string
  readonly needReg: 0 | 1
  readonly needBindPhone: 0 | 1
  readonly needBindThird: 0 | 1
}

type Params = Readonly<Record<string, string>>

/**
 * Time in ms, measured with `now()`, so it follows the servers' clock and not the real one.
 */
const bindingTime = 10 * 60_000

/** Identities that WeChat, QQ or Apple have confirmed, but that have no phone number yet. */
const verified = new Map<string, { readonly deviceId: string; readonly until: number }>()

const enter = (player: Player, { deviceId = '' }: Params): SignInReply => ({
  uId: signIn(player, deviceId),
  needReg: accountOf(player).profileComplete ? 0 : 1,
  needBindPhone: 0,
  needBindThird: 0,
})

/**
 * Without a phone, the account keeps "" as its number. The false `profileComplete` makes `enter`
 * answer `needReg: 1` until the player has sent a first profile.
 */
function register(phone = ''): Player {
  const player = createPlayer({ coins: 100 })
  Object.assign(accountOf(player), {
    phone,
    profileComplete: false,
    needsTutorial: true,
    hasRealName: false,
    hasRecharged: false,
  })
  sendMessage(service, player, 'text', { content: '欢迎来到 Morvanti！有问题随时找我们。' })
  return player
}

/**
 * An unknown number is not an error: it creates an account, so signing in by phone and registering
 * are the same request.
 */
const byPhone = (phone: string): Player =>
  findAccount((account) => account.phone === phone) ?? register(phone)

/** Returns the simulated identity, e.g. "wx-…". Refuses texts without the provider's prefix. */
function identity(provider: 'wx' | 'qq' | 'apple', credential: string | undefined): string {
  if (!credential?.startsWith(`${provider}-`)) throw new Refusal(500, '授权已失效，请重试')
  return credential
}

/**
 * A known identity enters at once, whatever the switch says. For an unknown one, the switch
 * decides between waiting for a phone number, with an empty `uId` and nobody signed in, and a new
 * account without a phone.
 */
function enterByProvider(who: string, params: Params): SignInReply {
  const known = findAccount((account) => account.identities.has(who))
  if (known) return enter(known, params)
  if (switches.bindPhone) {
    verified.set(who, { deviceId: params.deviceId ?? '', until: now() + bindingTime })
    return { uId: '', needReg: 1, needBindPhone: 1, needBindThird: 0 }
  }
  const player = register()
  accountOf(player).identities.add(who)
  return enter(player, params)
}

/**
 * Each type reads its credential from another parameter. Any type except '1' and '2' counts as QQ,
 * where the prefix check in `identity` still applies.
 */
function identityToBind(params: Params): string {
  if (params.type === '1') return identity('wx', params.code)
  if (params.type === '2') return identity('apple', params.openid)
  return identity('qq', params.qqOpenId)
}

export const signin: Routes = {
  'sys/vcode': withoutSignIn(({ params }) => sendSms(params.areaCode, params.telNum)),

  'sys/login': withoutSignIn(({ params }) => {
    const player = byPhone(checkSms(params.telNum, params.verifyCode, 'login'))
    const account = accountOf(player)
    // Offered once per account, and only if no identity is linked. A new account has an incomplete
    // profile, so its first sign-in makes no offer and leaves `offeredWechat` unset for a later
    // one.
    const offer = account.profileComplete && !account.offeredWechat && !account.identities.size
    if (offer) account.offeredWechat = true
    // `needBindThird` must come after the spread, because `enter` sets it to 0.
    return { ...enter(player, params), needBindThird: offer ? 1 : 0 }
  }),

  'sys/wxlogin': withoutSignIn(({ params }) =>
    enterByProvider(identity('wx', params.code), params),
  ),

  'sys/qlogin': withoutSignIn(({ params }) => {
    if (!params.accessToken) throw new Refusal(500, '授权已失效，请重试')
    return enterByProvider(identity('qq', params.openId), params)
  }),

  'api/v1/auth/authapplelogin': withoutSignIn(({ params }) => {
    if (!params.identityToken) throw new Refusal(500, '授权已失效，请重试')
    return enterByProvider(identity('apple', params.openid), params)
  }),

  'sys/bindphone': withoutSignIn(({ params }) => {
    const who = identityToBind(params)
    const proof = verified.get(who)
    // The proof counts only for the device that started the sign-in, and only for ten minutes. A
    // missing device id is compared as "", the same way as it was stored.
    if (!proof || now() > proof.until || proof.deviceId !== (params.deviceId ?? ''))
      throw new Refusal(500, '授权已失效，请重新登录')
    const player = byPhone(checkSms(params.telNum, params.verifyCode, 'bind'))
    // Deleted only after `checkSms` has returned: if that throws, the proof stays and the player
    // can try another code within the ten minutes. After success it can't be used a second time.
    verified.delete(who)
    accountOf(player).identities.add(who)
    return enter(player, params)
  }),

  'sys/bindwechat': ({ params, player }) => {
    const account = accountOf(player)
    // With a phone number, this route links the phone instead of WeChat. Both branches refuse what
    // another account holds, because `findAccount` looks players up by these values; linking one's
    // own value again is allowed.
    if (params.telNum) {
      const phone = checkSms(params.telNum, params.verifyCode, 'bind')
      if (findAccount((other) => other !== account && other.phone === phone))
        throw new Refusal(500, '该手机号已绑定其他账号')
      account.phone = phone
      return
    }
    const who = identity('wx', params.code)
    if (findAccount((other) => other !== account && other.identities.has(who)))
      throw new Refusal(500, '该微信已绑定其他账号')
    account.identities.add(who)
  },

  'sys/logout': ({ player }) => {
    player.signedIn = false
    disconnect(player)
  },

  'sys/loginoff': ({ params, player }) => {
    if ((params.reason ?? '').length < 10) throw new Refusal(500, '请填写注销理由,至少十个字')
    if (checkSms(params.telNum, params.verifyCode, 'delete') !== accountOf(player).phone)
      throw new Refusal(500, '手机号与绑定的手机号不一致')
    // The refusals above come first, since nothing below can be undone. Follows are removed in
    // both directions, so that no other player's list keeps the deleted one, and this needs the
    // player's own `follows` still in place.
    player.signedIn = false
    for (const other of accountOf(player).follows) changeFollow(player, other, false)
    for (const other of players.values()) changeFollow(other, player, false)
    leaveFamily(player)
    rooms.forget(player)
    players.delete(player.uId)
    disconnect(player)
  },
}
