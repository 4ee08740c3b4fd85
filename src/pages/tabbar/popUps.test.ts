/*
 * Checks which pop-ups the lobby and the chat tab show, and when a chat ignores taps. Tests feed
 * the stores, either directly or through `applyPush` as a server message would, then mount a
 * component and read the result from the DOM. `beforeEach` gives each test empty storage, a new
 * Pinia and API spies that accept. The helpers work on the shared `host`, so a page has to be
 * mounted before they are called.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { $API } from '@/api'
import { applyPush } from '@/app/pushes'
import { forgetAccount } from '@/app/signOut'
import { storage } from '@/kit'
import { type InviteReward, LoginNoticeType, type TalkItem } from '@/records'
import { useDialogue, useUser } from '@/store'
import { mountPage } from '../../../tests/mountPage'
import Chat from './chat/chat.vue'
import LobbyPopUps from './index/components/LobbyPopUps.vue'

// Replaces one function; the rest of the kit stays real, so the tests write to the same `storage`
// that the app reads.
vi.mock('@/kit', async (original) => ({
  ...(await original<object>()),
  notificationsEnabled: async () => true,
}))

let host: HTMLElement
/**
 * Lists the open dialogs by label in DOM order, so a card that lies above another comes later in
 * the array.
 */
const shown = () =>
  [...host.querySelectorAll<HTMLElement>('[role=dialog]')].map((card) =>
    card.getAttribute('aria-label'),
  )
const tap = (text: string) =>
  [...host.querySelectorAll('button')].find((one) => one.textContent?.trim() === text)!.click()

beforeEach(() => {
  storage.clear()
  setActivePinia(createPinia())
  const error = { errno: 200, errmsg: '', usermsg: '' }
  vi.spyOn($API.statistics, 'submit').mockResolvedValue({ error })
  vi.spyOn($API.activity, 'getSignin').mockResolvedValue({ error })
})

const openLobby = () => {
  const props = { realname: false, day: false, tutorial: false, canGoGame: async () => true }
  host = mountPage(LobbyPopUps, props).host
}

test('a successful check-in is shown at once, above the check-in card', async () => {
  const reward = { getBonusCount: 2, surplusBonusCount: 5, signinList: {} }
  useUser().setInvitecodeRes(reward as InviteReward)
  openLobby()
  await nextTick()
  tap('签到')
  // The second label appears only after the mocked `getSignin` has replied, hence the wait.
  await vi.waitFor(() => expect(shown()).toEqual(['签到奖励', '签到成功']))
  tap('确定')
  await vi.waitFor(() => expect(shown()).toEqual(['签到奖励']))
})

const signInAs = (tolvaneId: number) =>
  storage.set('userInfo', { userBase: { tolvaneId } } as never)
/** Restarts the app: only stored data is left. */
const restart = () => {
  // A new Pinia drops what the stores held in memory, while `storage` is left alone. A card that
  // is still there afterwards must have come from storage.
  setActivePinia(createPinia())
  document.querySelector('#frame')?.remove()
  openLobby()
}
const close = () => host.querySelector<HTMLElement>('[aria-label=关闭]')!.click()
/**
 * Waits for the success dialog, so that the restart can't overtake the reply to the check-in.
 */
const sign = async () => {
  tap('签到')
  await vi.waitFor(() => expect(shown()).toContain('签到成功'))
}

// Each row has a title, the number of cards expected after the restart, and what happens between
// the push and the restart. `close` and `sign` can tap right after `openLobby`, because the push
// came before mounting and the card is in the first render.
test.each<[string, number, () => unknown]>([
  ["comes back if it wasn't seen", 1, () => {}],
  ['comes back if it was open', 1, openLobby],
  ['stays away if the player has closed it', 0, () => (openLobby(), close())],
  ['stays away after the check-in', 0, () => (openLobby(), sign())],
  ['stays away if it is from yesterday', 0, () => vi.setSystemTime(Date.now() + 24 * 3600_000)],
  [
    'comes back if only the phone has another date',
    1,
    () => vi.setSystemTime('2027-01-02T11:00+08:00'),
  ],
  ['stays away if it belongs to another player', 0, () => signInAs(2)],
  ['comes back if its player signs out and in again', 1, () => (forgetAccount(), signInAs(1))],
])('after a restart, the check-in card %s', async (_, cards, happens) => {
  vi.stubEnv('TZ', 'UTC')
  // In UTC this is 17:00 on January 1, but in China already January 2. Ten hours later the phone's
  // date has become January 2 too, while China's is unchanged, so the card must return. A full day
  // later China has January 3, and it must not. Faking `Date` alone leaves timers running.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.parse('2027-01-02T01:00+08:00') })
  // Must precede the push, since the card belongs to the player who is signed in when it arrives.
  signInAs(1)
  const notice_data = { getBonusCount: 2, surplusBonusCount: 5, signinList: {} }
  const content = [{ notice_type: LoginNoticeType.signInReward, notice_data }]
  applyPush({ event: 'LoginNotice', code: 200, content } as never, {} as never)
  await happens()
  restart()
  await nextTick()
  expect(shown()).toHaveLength(cards)
  vi.useRealTimers()
  vi.unstubAllEnvs()
})

test("an offer shows its rewards even if they aren't a list, and keeps them when another offer arrives", async () => {
  const push = (notice_type: string, notice_data: object) => {
    const content = [{ notice_type, notice_data }]
    applyPush({ event: 'LoginNotice', code: 200, content }, {} as never)
    return nextTick()
  }
  const item = { itemId: 1, priceStr: '6元' }
  // An object keyed by id instead of an array. Its `coin_nums` of 60 must appear as 钻石*60.
  const charge_bonus_list = { 1: { id: 1, name: '第一天', coin_nums: 60 } }
  openLobby()
  await push('2', { item, show_data_tag: 1, charge_bonus_list, buy_status: 0 })
  // This second offer has no data. It must neither replace the first one nor empty its rewards;
  // closing the first then reveals it.
  await push('3', {})
  expect(host.textContent).toContain('钻石*60')
  tap('取消')
  await vi.waitFor(() => expect(shown()).toEqual(['进群领钻石']))
})

test('if the player closes an offer during the request for its reward, no second one is sent', async () => {
  const claim = vi.spyOn($API.activity, 'getFirstchargereceive')
  // Never settles, so the request is still running when the player taps 取消.
  claim.mockReturnValue(new Promise(() => {}))
  const charge_bonus_list = [{ id: 1, name: '第一天', coin_nums: 60 }]
  const item = { itemId: 1, priceStr: '6元' }
  const notice_data = { item, show_data_tag: 1, charge_bonus_list, buy_status: 1 }
  openLobby()
  useUser().setLoginNoticeConetntTwo([{ notice_type: LoginNoticeType.firstTopUp, notice_data }])
  await nextTick()
  // Both taps happen without a tick between them, so the card hasn't been rendered again when it
  // is closed.
  tap('领取奖励')
  tap('取消')
  expect(claim).toHaveBeenCalledOnce()
})

test('the chat tab shows notices, too', async () => {
  host = mountPage(Chat).host
  useUser().setPushNoticeConetnt({
    type: 4,
    user_id: 5,
    nick_name: '小满',
    portrait: '',
    sex: 2,
    content: '来一局？',
  })
  await nextTick()
  expect(host.textContent).toContain('来一局？')
})

test('chats that change places ignore taps for a moment; those below a deleted chat don’t', async () => {
  host = mountPage(Chat).host
  const ignoresTaps = async (...ids: number[]) => {
    const talks = ids.map((receiver_id) => ({ receiver_id, talk_type: 1, name: '', unread_num: 0 }))
    useDialogue().UPDATE_DIALOGUE(talks as TalkItem[])
    await nextTick()
    return !!host.querySelector('.card.tap-locked')
  }
  // The calls run in order on one list, each compared with the one before: 2 is deleted and 3
  // moves up, then 4 is added at the end. Neither may lock the cards.
  expect([
    await ignoresTaps(1, 2, 3),
    await ignoresTaps(1, 3),
    await ignoresTaps(1, 3, 4),
  ]).not.toContain(true)
  // Here 3 and 4 swap places, so a tap could hit the wrong chat.
  expect(await ignoresTaps(1, 4, 3)).toBe(true)
})
