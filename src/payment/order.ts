import { addressOf, appSource, sig } from '@/config'
import { http, storage } from '@/kit'
import type { ApiReply, PayOrderReply, PayVerifyReply } from '@/records'
import { readReply } from '@/server/request'

/** Real money is worth waiting for: a late answer still tells whether it was paid. ms */
const replyTimeout = 20_000

/** How the server knows the ways to pay. */
export const Channel = { apple: 1, alipay: 2, weixin: 3 } as const
export type ChannelCode = (typeof Channel)[keyof typeof Channel]

/** Rejects without an answer. */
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

/** Hands in the receipt of an Apple purchase. Rejects without an answer. */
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

/** The servers spell it in two ways. */
export const messageOf = ({ error }: ApiReply) =>
  (error as { errMsg?: string }).errMsg || error.errmsg
