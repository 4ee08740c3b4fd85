/*
 * Checks that starting a game sends the account key that is stored at that moment. The contest
 * page and a festival's task each start a game for two players in turn, and the test reads `uId`
 * from the recorded requests.
 */
import { createPinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { createApp } from 'vue'
import { useFestivalTasks } from '@/components/festive/useFestivalTasks'
import { http, storage } from '@/kit'
import type { FestivalTask } from '@/records'
import Contest from './clearBright/clearBright.vue'

const error = { errno: 500, errmsg: '', usermsg: '' }
vi.mock('@/kit', async (original) => ({
  ...(await original<object>()),
  http: vi.fn(async () => ({ status: 200, body: { error } })),
}))
vi.mock('@/room/entry/useRoomEntry', () => ({
  // `enter` runs the given function at once with an object whose `joinReply` does nothing, so no
  // room is opened.
  useRoomEntry: () => ({ enter: (way: (rooms: object) => unknown) => way({ joinReply() {} }) }),
}))

const attend = () => {
  const page = document.createElement('div')
  createApp(Contest).use(createPinia()).mount(page)
  page.querySelector<HTMLElement>('.attend')!.click()
}
const doTask = () =>
  useFestivalTasks({ tasks: () => [], reload: async () => {}, close() {} }).act({
    task_id: 58,
  } as FestivalTask)

it.each([
  ['the contest', attend],
  ["a festival's task", doTask],
])('%s starts a game with the account key of the signed-in player', async (_, play) => {
  // Both cases share the mocked `http`: without this, the second would count the first one's
  // requests.
  vi.mocked(http).mockClear()
  const keys = () =>
    vi
      .mocked(http)
      .mock.calls.filter(([{ url }]) => url.endsWith('z/zroomaction'))
      .map(([{ query }]) => query?.uId)
  for (const [index, key] of ['first', 'second'].entries()) {
    storage.set('uid', key)
    play()
    // A key remembered from the first player would fail here in the second round.
    await vi.waitFor(() => expect(keys()[index]).toBe(key))
    // Let the reply arrive before the next player signs in.
    await new Promise((resolve) => setTimeout(resolve))
  }
})
