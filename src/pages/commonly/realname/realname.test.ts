import { expect, test } from 'vitest'
import { createApp } from 'vue'
import RealNameForm from '@/components/restrictions/realName.vue'
import RealNamePage from './realname.vue'

test.each([
  ['page', RealNamePage],
  ['card', RealNameForm],
])('browsers note neither the name nor the number of the %s', (_, form) => {
  const host = document.createElement('div')
  createApp(form).mount(host)
  const fields = [...host.querySelectorAll('input:not([readonly])')]
  expect(fields.map((field) => field.getAttribute('autocomplete'))).toEqual(['off', 'off'])
})
