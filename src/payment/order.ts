import { addressOf, appSource, sig } from '@/config'
import { http, storage } from '@/kit'
import type { ApiReply, PayOrderReply, PayVerifyReply } from '@/records'
import { readReply } from '@/server/request'

/** Time to wait for a reply, in ms. It is long: even a late reply may show that the player paid. */
const replyTimeout = 20_000

/** The server's numbers for the payment channels. */
export const Channel = { apple: 1, alipay: 2, weixin: 3 } as const
export type ChannelCode = (typeof Channel)[keyof typeof Channel]

/** Creates an order. Rejects if no reply arrives. */
export const createOrder = async (
  pType: ChannelCode,
  itemId: number,
): Promise<ApiReply<PayOrderReply>> => {
  const query = { uId: storage.get('uid'), sig, pType, itemId, appSource }
  const { status, body } = await http({ url: addressOf('pay/new'), query, timeout: replyTimeout })
  const reply = status === 200 ? readReply<PayOrderReply>(body) : undefined
  if (!reply) throw new Error(`no order (${status})`)
  return reply
}

/** Sends the receipt of an Apple purchase to the server. Rejects if no reply arrives. */
export const verifyReceipt = async (
  receipt: string,
  orderId: string,
): Promise<ApiReply<PayVerifyReply>> => {
  const form = { appSource, uId: storage.get('uid'), sig, receipt, orderId }
  const { status, body } = await http({
    url: addressOf('pay/apple/verify'),
    method: 'POST',
    form,
    timeout: replyTimeout,
  })
  const reply = status === 200 ? readReply<PayVerifyReply>(body) : undefined
  if (!reply) throw new Error(`no verification (${status})`)
  return reply
}

/** Returns the message of a refusal. The servers spell the field `errMsg` or `errmsg`. */
export const messageOf = ({ error }: ApiReply) =>
  (error as { errMsg?: string }).errMsg || error.errmsg
