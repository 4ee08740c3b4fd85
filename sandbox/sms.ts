import { randomInt } from 'node:crypto'
import { now } from './clock'
import { checkGuess, type Guesses, noGuesses } from './guesses'
import { Refusal } from './world'

const codeLifetime = 5 * 60_000

interface SentCode {
  readonly phone: string
  readonly code: string
  readonly until: number
  /** Purpose of the code, e.g. signing in. The first attempt sets it; others are refused. */
  purpose?: string
}

export interface Sms {
  readonly at: number
  readonly to: string
  readonly text: string
}

const codes = new Map<string, SentCode>()
/** Wrong attempts by phone number. They still count after a new code was requested. */
const guesses = new Map<string, Guesses>()

/** The last 50 sent messages, newest first. */
export const outbox: Sms[] = []

const digits = (text: string | undefined): string => (text ?? '').replace(/\D/g, '')

export function sendSms(areaCode: string | undefined, telNum: string | undefined): void {
  const tel = digits(telNum)
  const area = digits(areaCode) || '86'
  if (!(area === '86' ? /^1\d{10}$/ : /^\d{4,11}$/).test(tel))
    throw new Refusal(500, '请输入正确的手机号')
  const code = String(randomInt(10_000)).padStart(4, '0')
  codes.set(tel, { phone: area + tel, code, until: now() + codeLifetime })
  const text = `【Morvanti】验证码 ${code}，5分钟内有效。请勿告诉他人。`
  outbox.unshift({ at: now(), to: `+${area} ${tel}`, text })
  outbox.length = Math.min(outbox.length, 50)
  if (!process.env.VITEST) console.log(`SMS to +${area} ${tel}: ${code}`)
}

/** Checks a code and returns the full phone number. A right code is valid only once. */
export function checkSms(
  telNum: string | undefined,
  code: string | undefined,
  purpose: string,
): string {
  const tel = digits(telNum)
  const sent = codes.get(tel)
  if (!sent || now() > sent.until) throw new Refusal(500, '验证码已失效，请重新获取')
  sent.purpose ??= purpose
  const known = guesses.get(tel) ?? noGuesses()
  guesses.set(tel, known)
  // Delete a right code even if it isn't valid for this purpose, so that it can't be used again.
  const isRight = () => sent.code === code && codes.delete(tel) && sent.purpose === purpose
  checkGuess(known, '验证码', isRight)
  return sent.phone
}
