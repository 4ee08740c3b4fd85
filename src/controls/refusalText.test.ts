/*
 * Covers both reply formats, with `error` and with `code`, because refusalText reads each in its
 * own branch.
 */
import { expect, it } from 'vitest'
import type { ApiReply, ImReply } from '@/records'
import { refusalText } from './refusalText'

it.each<ApiReply | ImReply>([
  { error: { errno: 200, errmsg: 'SUCC', usermsg: '' } },
  { code: 200, message: 'success', data: 'ping' },
])("doesn't show the message of an accepted reply without data", (reply) => {
  expect(refusalText(reply)).toBe('加载失败')
})
