import { randomInt } from 'node:crypto'
import { now } from './clock'
import { Refusal } from './world'

const lifetime = 5 * 60_000
const maxTries = 5

interface SentCode {
  readonly phone: string
  readonly code: string
  readonly until: number
  tries: number
  /** set by the first try: a code asked for one thing opens no other */
  purpose?: string
}

export interface Sms {
  readonly at: number
  readonly to: string
  readonly text: string
}

const codes = new Map<string, SentCode>()

/** Sent messages, newest first. */
export const outbox: Sms[] = []

const digits = (text: string | undefined): string => (text ?? '').replace(/\D/g, '')

export function sendSms(areaCode: string | undefined, telNum: string | undefined): void {
  const tel = digits(telNum)
  const area = digits(areaCode) || '86'
  if (!(area === '86' ? /^1\d{10}$/ : /^\d{4,11}$/).test(tel))
    throw new Refusal(500, '请输入正确的手机号')
  const code = String(randomInt(10_000)).padStart(4, '0')
  codes.set(tel, { phone: area + tel, code, until: now() + lifetime, tries: 0 })
  const text = `【Morvanti】验证码 ${code}，5分钟内有效。请勿告诉他人。`
  outbox.unshift({ at: now(), to: `+${area} ${tel}`, text })
  outbox.length = Math.min(outbox.length, 50)
  if (!process.env.VITEST) console.log(`SMS to +${area} ${tel}: ${code}`)
}

/** Uses a code up and gives the full number that it was sent to. */
export function checkSms(
  telNum: string | undefined,
  code: string | undefined,
  purpose: string,
): string {
  const sent = codes.get(digits(telNum))
  if (!sent || now() > sent.until) throw new Refusal(500, '验证码已失效，请重新获取')
  sent.purpose ??= purpose
  sent.tries += 1
  if (sent.tries >= maxTries || sent.code === code) codes.delete(digits(telNum))
  if (sent.code !== code || sent.purpose !== purpose) throw new Refusal(500, '验证码错误')
  return sent.phone
}
