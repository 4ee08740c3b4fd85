/*
 * Tests the notice banner on mounted pages, and the function that turns a notice into texts.
 * Notices reach the banner through the user store, which is created anew for each test. Fake
 * timers let a test step through the display time without waiting for it.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import { noteFollow } from '@/account/follow'
import type { PushNotice } from '@/records'
import { useUser } from '@/store'
import { mountPage } from '../../../tests/mountPage'
import NoticeConetnt from './NoticeConetnt.vue'
import { viewOf } from './noticeView'

const message = (content: string, user_id = 5): PushNotice => ({
  type: 4,
  user_id,
  nick_name: '小满',
  portrait: '',
  sex: 2,
  content,
})

const openPage = () => {
  const { host, show } = mountPage(NoticeConetnt)
  // A notice that is just leaving is still in the document, so its leave class excludes it here.
  const notice = () => host.querySelector('.notice:not(.notice-leave-active) p')?.textContent
  return { notice, show }
}

beforeEach(() => {
  vi.useFakeTimers()
  setActivePinia(createPinia())
})
afterEach(() => void vi.useRealTimers())

it('shows each notice for eight seconds on the page that is on top', async () => {
  const user = useUser()
  // The page that is mounted last is on top, so the notice belongs to the home page until
  // `leisure.show()`.
  const [leisure, home] = [openPage(), openPage()]
  user.setPushNoticeConetnt(message('first'))
  await nextTick()
  expect([home.notice(), leisure.notice()]).toEqual(['first', undefined])
  await vi.advanceTimersByTimeAsync(7000)
  // A notice about another player ignores taps at first: they may be meant for the previous notice.
  const takesTaps = async (next: PushNotice) => {
    user.setPushNoticeConetnt(next)
    await nextTick()
    return !document.querySelector('.notice .tap-locked')
  }
  // This notice is about the same player as the one before, so a tap can't hit the wrong person
  // and is accepted at once.
  expect(await takesTaps(message('more'))).toBe(true)
  expect(await takesTaps(message('second', 6))).toBe(false)
  // A new notice starts its own eight seconds: 'second' arrives after 7 s, so it is still shown at
  // 14.9 s and gone at 15.1 s, although the other page takes over in between.
  await vi.advanceTimersByTimeAsync(7900)
  expect(home.notice()).toBe('second')
  leisure.show()
  await nextTick()
  expect(leisure.notice()).toBe('second')
  await vi.advanceTimersByTimeAsync(200)
  expect(user.PushNoticeConetnt).toBeNull()
  expect([home.notice(), leisure.notice()]).toEqual([undefined, undefined])
})

it.each([
  [['甲', '乙'], 3, '乙邀请你参加奖金赛'],
  [[], 3, '邀请你参加奖金赛'],
])('with the participants %j and turn %i, the banner says "%s"', (names, turn, text) => {
  const join_user_list = names.map((nick_name) => ({ nick_name, portrait: '', sex: 1 }))
  const notice = {
    type: 3,
    activity_name: '奖金赛',
    activity_link_url: '',
    join_user_list,
  } as const
  // Turn 3 of two participants selects index 3 % 2 = 1, thus '乙'. Without participants, 3 % 0 is
  // NaN, which finds nobody, and the name is left out.
  expect(viewOf(notice, turn)?.text).toBe(text)
})

it('the follow button shows whether the player has followed the new follower since the notice arrived', () => {
  const notice = {
    type: 1,
    friend_user_id: 5,
    friend_user_nick_name: '小满',
    friend_user_portrait: '',
    friend_user_sex: 2,
    has_follow: 0,
  } as const
  useUser().setPushNoticeConetnt(notice)
  // The steps run in order on the same notice: following player 6 changes nothing, and the text id
  // '5' must match the number 5.
  const texts = [() => {}, () => noteFollow(6, true), () => noteFollow('5', true)].map((follow) => {
    follow()
    return viewOf(notice, 0)?.followText
  })
  expect(texts).toEqual(['关注Ta', '关注Ta', '已关注'])
})
