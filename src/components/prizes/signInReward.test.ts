/*
 * Tests the check-in card with a sign-in request whose reply the test holds back, so that the
 * player can act before it arrives. The card's counts are in the user store, where they outlive
 * the card; closing the card empties them.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { createApp } from 'vue'
import { $API } from '@/api'
import { runBackHandler } from '@/kit/backHandlers'
import { useUser } from '@/store'
import SignInReward from './SignInReward.vue'

const signIn = vi.spyOn($API.activity, 'getSignin')
const accepted = { error: { errno: 200, errmsg: '', usermsg: '' } }
/**
 * A timer callback runs after the pending promise callbacks, so the card has handled the reply by
 * then.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve))

const mountCard = (onSignedIn = () => {}) => {
  const host = document.createElement('div')
  const app = createApp(SignInReward, { show: true, onSignedIn })
  app.mount(host)
  const tap = (button: string) => host.querySelector<HTMLElement>(button)!.click()
  return { app, host, tap }
}

beforeEach(() => {
  document.body.innerHTML = '<div id="frame"></div>'
  signIn.mockReset()
  setActivePinia(createPinia())
  // Starts with a count of 2, so a counted check-in gives 3, while a closed card leaves no count.
  useUser().setInvitecodeRes({ getBonusCount: 2, surplusBonusCount: 5 })
})

test.each([
  ['counts today if it stays open', false, 3, 1],
  ['stays closed if the player closes it before the reply', true, undefined, 0],
])('the check-in card %s', async (_, closes, getBonusCount, calls) => {
  let sendReply = () => {}
  // The function given to the promise runs at once, so `sendReply` is ready before the button is
  // tapped.
  signIn.mockReturnValue(new Promise((resolve) => (sendReply = () => resolve(accepted))))
  const onSignedIn = vi.fn()
  const { app, tap } = mountCard(onSignedIn)
  tap('.primary')
  if (closes) tap('.close')
  // Another pop-up may replace the card before the reply arrives.
  app.unmount()
  sendReply()
  await settle()
  expect(useUser().invitecodeRes.getBonusCount).toBe(getBonusCount)
  expect(onSignedIn).toHaveBeenCalledTimes(calls)
})

test("going back closes the check-in card, but a tap outside doesn't", async () => {
  const { app, host, tap } = mountCard()
  // Wait until the card accepts taps. Otherwise the tap outside could be ignored for that reason,
  // and the test would prove nothing.
  await vi.waitFor(() => expect(host.querySelector('.tap-locked')).toBeNull())
  tap('.van-overlay')
  expect(useUser().invitecodeRes.getBonusCount).toBe(2)
  runBackHandler()
  expect(useUser().invitecodeRes).toEqual({})
  app.unmount()
})
