/*
 * Checks how the phone number field treats typed and pasted text. Each case fills the field,
 * selects a range, inserts a text and compares the value and the cursor.
 */
import { expect, it } from 'vitest'
import { mountPage } from '../../../../tests/mountPage'
import Certificate from './certificateOfWithdrawal.vue'

/** Types or pastes a text into the field, as a browser does. */
const insert = (field: HTMLInputElement, data: string) => {
  const event = new InputEvent('beforeinput', { data, bubbles: true, cancelable: true })
  // `dispatchEvent` returns false if the page cancelled the event: it then deals with the text
  // itself, and a browser wouldn't insert it either.
  if (!field.dispatchEvent(event)) return
  // `setRangeText` fires no event, so the `input` event must follow by hand.
  field.setRangeText(data, field.selectionStart!, field.selectionEnd!, 'end')
  field.dispatchEvent(new InputEvent('input', { data, bubbles: true }))
}

it.each([
  [
    'keeps all digits of a pasted number with spaces',
    '',
    [0, 0],
    '138 0000 0001',
    '13800000001',
    11,
  ],
  [
    'replaces a selected number by a pasted one',
    '13912345678',
    [0, 11],
    '+86 138-0000-0001',
    '13800000001',
    11,
  ],
  [
    'ignores a twelfth digit, and keeps the cursor in its place',
    '13912345678',
    [5, 5],
    '0',
    '13912345678',
    5,
  ],
] as const)('the field for the phone number %s', (_, before, [start, end], text, after, cursor) => {
  const { host } = mountPage(Certificate)
  const field = host.querySelector<HTMLInputElement>('[placeholder="请输入手机号"]')!
  field.focus()
  insert(field, before)
  field.setSelectionRange(start, end)
  insert(field, text)
  expect([field.value, field.selectionStart]).toEqual([after, cursor])
})
