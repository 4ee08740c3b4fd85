import { createPinia, setActivePinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import { createApp } from 'vue'
import { $API } from '@/api'
import { useUser } from '@/store'
import SignInReward from './SignInReward.vue'

test.each([
  ['stays open and counts the day', false, 3, 1],
  ['is closed before the answer, and stays so', true, undefined, 0],
])('the card %s', async (_, closes, getBonusCount, told) => {
  setActivePinia(createPinia())
  const user = useUser()
  user.setInvitecodeRes({ getBonusCount: 2, surplusBonusCount: 5 })
  let answer = () => {}
  vi.spyOn($API.activity, 'getSignin').mockReturnValue(
    new Promise((resolve) => {
      answer = () => resolve({ error: { errno: 200, errmsg: '', usermsg: '' } })
    }),
  )
  const onSignedIn = vi.fn()
  const host = document.createElement('div')
  const app = createApp(SignInReward, { show: true, onSignedIn })
  app.mount(host)
  host.querySelector<HTMLElement>('.primary')!.click()
  if (closes) host.querySelector<HTMLElement>('.close')!.click()
  // Another pop-up may take its place at any time.
  app.unmount()
  answer()
  await new Promise((resolve) => setTimeout(resolve))
  expect(user.invitecodeRes.getBonusCount).toBe(getBonusCount)
  expect(onSignedIn).toHaveBeenCalledTimes(told)
})
