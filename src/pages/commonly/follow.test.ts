/*
 * Checks the follow buttons of the list page and of the profile page. One mock, `ask`, replaces
 * both the request for users and the request for changes, so its queued replies are used up in
 * call order, whichever function the page calls.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { $API } from '@/api'
import { mountPage } from '../../../tests/mountPage'
import FocusOn from './focusOn/focusOn.vue'
import OthersPage from './othersPage/othersPage.vue'

const ask = vi.hoisted(() => vi.fn())
vi.mock('@/server/requestOrToast', () => ({ changeOrToast: ask, fetchUsersOrToast: ask }))

const accepted = { errno: 200, errmsg: '', usermsg: '' }
const player = (tolvaneId: number) => ({
  userBase: { tolvaneId, yUId: `key ${tolvaneId}`, nickName: `player ${tolvaneId}` },
  userOutcome: { expLevelNum: 1 },
  userAsset: {},
  userFollow: { hasFollow: 0, hasFollowed: 0 },
  userMedal: { achievedMedal: [] },
})

let host: HTMLElement
const button = (text: string) =>
  [...host.querySelectorAll('button')].filter((one) => one.textContent?.includes(text))

beforeEach(() => {
  setActivePinia(createPinia())
  ask.mockReset()
  vi.spyOn($API.statistics, 'submit').mockResolvedValue({ error: accepted })
})

test('the player can follow two players quickly one after the other', async () => {
  ask.mockResolvedValueOnce({
    error: accepted,
    userList: { user: [player(1), player(2)], hasMore: 0, pageValue: 0 },
  })
  host = mountPage(FocusOn).host
  await vi.waitFor(() => expect(button('关注')).toHaveLength(2))
  // These requests never settle, so the second player has to be followed while the first request
  // is still pending.
  ask.mockReset().mockReturnValue(new Promise(() => {}))
  // The clicks run without a pause, so Vue can't render in between and index 1 is player 2 both
  // times. The repeated click must not send a third request.
  for (const one of [0, 1, 1]) button('关注')[one].click()
  expect(ask.mock.calls.map(([, { yUId }]) => yUId)).toEqual(['key 1', 'key 2'])
})

test("after following a player, the chat button appears even if the profile doesn't reload", async () => {
  vi.spyOn($API.game, 'flaction').mockResolvedValue({ error: accepted })
  // Only the first request gets a profile. Later calls of `ask` return undefined, so the chat
  // button can't come from a reloaded profile.
  ask.mockResolvedValueOnce({ error: accepted, userList: { user: player(1) } })
  host = mountPage(OthersPage, {}, { tolvaneId: '1', myid: '9' }).host
  await vi.waitFor(() => expect(button('关 注')).toHaveLength(1))
  button('关 注')[0].click()
  await vi.waitFor(() => expect(button('聊天')).toHaveLength(1))
})
