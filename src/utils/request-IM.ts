/*
 * Sends a request to the messaging host and returns the body only if the status is 200 and the
 * body has a `code`. Otherwise it rejects, either with the failure of `send` or with the whole
 * answer.
 */
import { $config } from '@/config'
import { hideLoading } from '@/kit'
import type { ImReply } from '@/records'
import { type Method, type Params, send } from './request'

/**
 * Checks only that `code` exists, not its value or the other fields.
 */
const isReply = (body: unknown): body is ImReply =>
  typeof body === 'object' && body !== null && 'code' in body

/** Asks the messaging server. Resolves with the reply, whose `code` tells the outcome. */
export const requestIM = async <T = unknown>(
  path: string,
  data: Params = {},
  method: Method = 'GET',
): Promise<ImReply<T>> => {
  const answer = await send($config.imHost, path, data, method).catch((failure: unknown) => {
    hideLoading()
    throw failure
  })
  if (answer.status !== 200 || !isReply(answer.body)) throw answer
  return answer.body as ImReply<T>
}
