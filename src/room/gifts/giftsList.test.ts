/*
 * Mounts the gift panel, opens it, taps the send button and then decides when the server's answer
 * comes. `give` returns while the request is still open, so each test can unmount, close or reopen
 * the panel before it calls `sendReply`. Delays run on fake timers, so nothing delayed happens
 * until a test advances them.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { $API } from '@/api'
import { storage } from '@/kit'
import type { ApiReply, BalanceReply, GiftCatalogItem, TakenSeat } from '@/records'
import { mountPanel } from '@/room/testPanel'
import { useDialogue, useGame } from '@/store'
import GiftsList from './giftsList.vue'

vi.mock('@/kit', async (kit) => ({ ...(await kit<object>()), onShow() {} }))

const paid = { error: { errno: 200, errmsg: '', usermsg: '' }, coinNum: 1, goldCoinNum: 0 }
const onChatSend = vi.fn()
/**
 * Each `sendGift` call replaces this function, so it answers only the newest request. Before the
 * first call it does nothing.
 */
let sendReply = () => {}

const give = async (props: object = { isChat: true, chatId: 5, onChatSend }) => {
  const mounted = mountPanel(GiftsList, props)
  const panel = mounted.panel as Record<'changeAllShow' | 'close', () => void>
  panel.changeAllShow()
  await vi.advanceTimersByTimeAsync(500)
  mounted.page.querySelector<HTMLElement>('.send')!.click()
  await vi.advanceTimersByTimeAsync(500)
  return { ...mounted, panel }
}

beforeEach(() => {
  vi.useFakeTimers()
  setActivePinia(createPinia())
  useDialogue().setGiftLists([{ gift_id: 3, name: '花', pic_thumb: 'a.png' } as GiftCatalogItem])
  vi.spyOn($API.statistics, 'submit').mockResolvedValue(undefined)
  // The profile, catalogue and bag requests all fail, so the gift stored above is what the panel
  // can offer.
  vi.spyOn($API.user, 'getUserInfo').mockRejectedValue(undefined)
  vi.spyOn($API.game, 'getGiftList').mockRejectedValue(undefined)
  vi.spyOn($API.game, 'userGiftBag').mockRejectedValue(undefined)
  vi.spyOn($API.game, 'sendGift').mockImplementation(
    () => new Promise<ApiReply<BalanceReply>>((resolve) => (sendReply = () => resolve(paid))),
  )
  onChatSend.mockClear()
})
afterEach(() => void vi.useRealTimers())

it('reports a paid gift to the chat even if the player has left it', async () => {
  const { unmount } = await give()
  unmount()
  sendReply()
  await vi.advanceTimersByTimeAsync(0)
  expect(onChatSend.mock.calls).toEqual([[{ gift_id: 3, gift_count: 1 }]])
})

it('closes in a chat when the gift is paid, unless the player has opened it again', async () => {
  const { page, panel, unmount } = await give()
  const isOpen = () => !!page.querySelector('.sheet')
  // The reply below belongs to the first opening. A panel that was opened again since then has to
  // stay.
  panel.close()
  panel.changeAllShow()
  sendReply()
  await vi.advanceTimersByTimeAsync(500)
  expect(isOpen()).toBe(true)
  // Nothing reopens the panel after this second request, so its reply does close the sheet.
  page.querySelector<HTMLElement>('.send')!.click()
  await vi.advanceTimersByTimeAsync(500)
  sendReply()
  await vi.advanceTimersByTimeAsync(500)
  expect(isOpen()).toBe(false)
  unmount()
})

it('shows the banner of a gift to a spectator, even if the panel closed before the reply', async () => {
  const game = useGame()
  storage.set('userInfo', { userBase: { tolvaneId: 1, nickName: '小明' } } as never)
  game.setBolSpectator(true)
  game.setCurrentGiftsUser({
    isEmpty: 0,
    userBase: { tolvaneId: 9, nickName: '小红' },
  } as TakenSeat)
  // Passing `{}` replaces the default chat props, so this gift has no `onChatSend` to report to.
  const { panel, unmount } = await give({})
  panel.close()
  await vi.advanceTimersByTimeAsync(500)
  sendReply()
  await vi.advanceTimersByTimeAsync(0)
  expect(game.waitGiftList).toMatchObject([{ fromUser: '[观众]小明', toUser: '[观众]小红' }])
  unmount()
})
