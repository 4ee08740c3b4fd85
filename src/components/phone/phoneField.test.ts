/*
 * Enters texts into a mounted phone field and checks which number it emits for the selected
 * dialling code.
 */
import { expect, test } from 'vitest'
import { createApp } from 'vue'
import PhoneField from './PhoneField.vue'

// With '+1', the 11 digits of '12025550123' have no plus sign and aren't too long, so the leading
// 1 stays.
test.each([
  ['+86', '139 0001-0002', '13900010002'],
  ['+86', '+86 139 0001 0002', '13900010002'],
  ['+86', '008613900010002', '13900010002'],
  ['+86', '139000100021', '13900010002'],
  ['+852', '+852 5123 4567', '51234567'],
  ['+852', '\u202A+852 5123 4567\u202C', '51234567'],
  ['+1 - 268', '+1 (268) 555-0123', '5550123'],
  ['+1', '12025550123', '12025550123'],
])('with the dialling code %s, the text %s becomes the number %s', (region, text, number) => {
  let phone = ''
  const host = document.createElement('div')
  createApp(PhoneField, {
    modelValue: '',
    region,
    'onUpdate:modelValue': (typed: string) => (phone = typed),
  }).mount(host)
  const input = host.querySelector('input')!
  // A `maxlength` would cut off the end of a pasted number before its spaces are removed.
  expect(input.maxLength).toBeLessThan(0)
  // Setting `value` from code fires no event, so the field would not notice the text without the
  // next line.
  input.value = text
  input.dispatchEvent(new Event('input'))
  expect(phone).toBe(number)
})
