// @vitest-environment node
import { expect, test } from 'vitest'
import { skipTime } from './clock'
import { checkSms, outbox, sendSms } from './sms'

const tel = '13900000009'

const newCode = () => {
  sendSms('+86', tel)
  // The outbox has the newest message first, so this reads the code just sent.
  return /\d{4}/.exec(outbox[0].text)![0]
}
const opens = (code: string) => {
  try {
    return checkSms(tel, code, 'login') === `86${tel}`
  } catch {
    return false
  }
}
/**
 * Any code but the sent one is wrong: '1111' if that is '0000', otherwise '0000'.
 */
const guessWrong = () => opens(newCode() === '0000' ? '1111' : '0000')

test('wrong attempts block a phone number, even if it requests new codes', () => {
  for (let tries = 0; tries < 4; tries += 1) expect(guessWrong()).toBe(false)
  expect(opens(newCode())).toBe(true)

  for (let tries = 0; tries < 5; tries += 1) guessWrong()
  for (let guess = 0; guess < 2000; guess += 1) {
    newCode()
    expect(opens(`${guess}`.padStart(4, '0'))).toBe(false)
  }
  // Even the right code is refused here, which shows the block itself at work, not just wrong
  // guesses.
  expect(opens(newCode())).toBe(false)

  skipTime(11 * 60_000)
  expect(opens(newCode())).toBe(true)
})
