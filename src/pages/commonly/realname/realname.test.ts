/*
 * Mounts both real-name forms and checks that each editable field turns autocomplete off.
 */
import { expect, test } from 'vitest'
import { createApp } from 'vue'
import RealNameForm from '@/components/restrictions/realName.vue'
import RealNamePage from './realname.vue'

test.each([
  ['page', RealNamePage],
  ['card', RealNameForm],
])("browsers don't store the name and the id number from the %s", (_, form) => {
  const host = document.createElement('div')
  createApp(form).mount(host)
  // Read-only inputs are left out; exactly two fields must remain, the name and the id number.
  const fields = [...host.querySelectorAll('input:not([readonly])')]
  expect(fields.map((field) => field.getAttribute('autocomplete'))).toEqual(['off', 'off'])
})
