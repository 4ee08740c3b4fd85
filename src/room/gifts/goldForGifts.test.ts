/*
 * Follows one purchase through a refusal, a closed dialog, a second offer and consent, against a
 * fake server that refuses the first request and accepts each later one. `asset` is the shared
 * balance: the fake server changes it and the profile request returns it. Real timers run, so the
 * waits between taps have to fit the server's 100 ms. The number of requests and the gold left
 * show whether a tap paid by mistake.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { $API } from '@/api'
import { storage } from '@/kit'
import type { ApiReply, BalanceReply, GiftCatalogItem } from '@/records'
import { giftSending } from './giftSending'

const gift = { gift_id: 1, name: '玫瑰', coin_num: 100, gold_coin_num: 0 } as GiftCatalogItem
const given = {
  gift,
  entry: { uId: 'secret', yUId: 7, gId: 3, giftId: 1, giftCount: 1, giftType: 1 } as const,
}
const wait = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))
const button = (name: string) => document.querySelector<HTMLElement>(`.mixed-payment ${name}`)!
const question = () => document.querySelector<HTMLElement>('.mixed-payment')!
/**
 * Reading `style` of a missing dialog throws, and `vi.waitFor` then tries again, so waiting for
 * the dialog needs no check that it exists.
 */
const isAsked = () => question().style.display !== 'none'
const takesTaps = () => !question().matches('.tap-locked')

beforeEach(() => {
  setActivePinia(createPinia())
  document.body.innerHTML = '<div id="frame"></div>'
})

test('only 确认 spends gold diamonds, although the server takes every repeated request for consent', async () => {
  storage.set('uid', 'secret')
  const asset = { coinNum: 45, goldCoinNum: 50 }
  const ok = { errno: 200, errmsg: '', usermsg: '' }
  vi.spyOn($API.user, 'getUserInfo').mockImplementation(async () => {
    // The copy keeps a profile that was already returned from changing when the server takes gold
    // later.
    const user = [{ userBase: {}, userAsset: { ...asset } }]
    return { error: ok, userList: { user } } as never
  })
  let isRepeat = false
  const server = vi.spyOn($API.game, 'sendGift').mockImplementation(async () => {
    await wait(100)
    // With 45 coins for a gift of 100, 55 are missing.
    const data = { surplusNormalCoin: 55, needTransGoldCoinNums: 6 }
    const refusal = { error: { ...ok, errno: 435, data } } as ApiReply<BalanceReply>
    if (!isRepeat) {
      isRepeat = true
      return refusal
    }
    Object.assign(asset, { coinNum: 5, goldCoinNum: asset.goldCoinNum - 6 })
    return { error: ok, ...asset }
  })
  const onSent = vi.fn()
  const { give } = effectScope().run(() => giftSending({ window: 20, onSent }))!

  // The first two taps make one purchase. The third tap follows before the server replies, the
  // fourth while a dialog offers to pay with gold diamonds: neither tap may count as consent.
  give(given)
  give(given)
  // 50 ms is past the 20 ms window but before the reply, so the next tap meets an open request.
  await wait(50)
  give(given)
  await wait(160)
  give(given)
  await vi.waitFor(() => expect(takesTaps()).toBe(true))
  expect([isAsked(), asset.goldCoinNum]).toEqual([true, 50])

  button('.van-popup__close-icon').click()
  await vi.waitFor(() => expect(isAsked()).toBe(false))
  // The stored offer must be found after a new sign-in, which changes the account key.
  expect(JSON.stringify(storage.get('goldOffers'))).not.toContain('secret')
  storage.set('uid', 'another key')
  // `gId` is now a string, so the stored offer has to match both 3 and '3'.
  const again = { gift, entry: { ...given.entry, uId: 'another key', gId: '3' } }
  give(again)
  give(again)
  await vi.waitFor(() => expect(isAsked()).toBe(true))
  // Still one request: the dialog came from the stored offer, without asking the server.
  expect([server.mock.calls.length, asset.goldCoinNum]).toEqual([1, 50])

  await vi.waitFor(() => expect(takesTaps()).toBe(true))
  button('button').click()
  button('button').click()
  await vi.waitFor(() => expect(onSent).toHaveBeenCalled())
  // Longer than the server's 100 ms, so a second payment would show: two would leave 38 gold
  // instead of 50 - 6 = 44.
  await wait(200)
  expect([server.mock.calls.length, asset.goldCoinNum]).toEqual([2, 44])
})
