/*
 * Sends a description of a failed payment step and ignores a failure of the request itself, so
 * callers have nothing to await.
 */
import { addressOf, sig } from '@/config'
import { http, storage } from '@/kit'

/**
 * In a template, a plain object would only give "[object Object]", hence the JSON.
 */
const textOf = (error: unknown) =>
  error instanceof Error || typeof error !== 'object' ? `${error}` : JSON.stringify(error)

/** Reports a failed payment step to the server. */
export const reportError = (kind: string, error: unknown) => {
  const text = `时间:${new Date()}--报错情况:${kind}--报错原文:${textOf(error)}`
  http({
    url: addressOf('pay/apple/abnormal'),
    method: 'POST',
    form: { uid: storage.get('uid'), sig, error: text },
  }).catch(() => {})
}
