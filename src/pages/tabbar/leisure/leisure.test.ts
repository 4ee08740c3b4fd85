/*
 * Tests the party lists and the form for a new party against a mocked server. The lists run inside
 * a mounted page, because they react to the page being shown and hidden; the form needs only an
 * effect scope. Each test decides what the API returns, then checks the requests, the rows or the
 * toasts that follow.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { $API } from '@/api'
import type { RoomListItem, Zroom } from '@/records'
import { mountPage } from '../../../../tests/mountPage'
import { useNewParty } from './components/useNewParty'
import { useParties } from './useParties'

/**
 * Vitest moves `vi.mock` above the imports, so the spy that its factory uses must be created by
 * `vi.hoisted`.
 */
const page = vi.hoisted(() => ({ toast: vi.fn() }))
vi.mock('@/kit', async (original) => ({
  ...(await original<object>()),
  toast: page.toast,
}))

const outcome = (errno: number, errmsg = '') => ({ error: { errno, errmsg, usermsg: '' } })
const openParties = (isCreating: () => boolean) => {
  // Assigned in `setup`, which has run by the time the helper returns.
  let parties!: ReturnType<typeof useParties>
  const page = mountPage({
    setup() {
      parties = useParties(isCreating)
      return () => null
    },
  })
  return { ...page, parties }
}
/**
 * A timer fires after the promise callbacks that are already queued, so mocked replies have been
 * handled by then.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve))

beforeEach(() => {
  vi.clearAllMocks()
  setActivePinia(createPinia())
})

it('opens the popular parties, from the first page unless the player is creating a party', async () => {
  const asked: unknown[] = []
  vi.spyOn($API.leisure, 'Amuseroomlist').mockImplementation(async ({ page, firendStatus }) => {
    asked.push([firendStatus, page])
    // Page 1 is full with 10 rows, ids 100 to 109. Page 2 has 3, ids 200 to 202, which marks it as
    // the last.
    const zroomList = Array.from(
      { length: page === 1 ? 10 : 3 },
      (_, i) => ({ zroom_id: Number(page) * 100 + i }) as RoomListItem,
    )
    return { ...outcome(200), zroomList }
  })
  let isCreating = false
  const { parties, show, hide } = openParties(() => isCreating)
  const count = () => parties.list.value.rows.value.length
  await settle()
  await parties.list.value.loadMore()
  // The last page is already loaded, so this call sends no request and the count stays at 10 + 3 =
  // 13.
  await parties.list.value.loadMore()
  expect(count()).toBe(13)

  isCreating = true
  hide()
  show()
  await settle()
  expect(count()).toBe(13)
  isCreating = false
  parties.select(1)
  hide()
  show()
  // Checked without waiting for the reply: hiding has emptied the lists, and showing has gone back
  // to the first tab.
  expect([parties.tabsIndex.value, count()]).toEqual([0, 0])
  // In order: the first show, `loadMore`, the show that kept the rows and reloaded page 2, the
  // selected tab, and the show after clearing.
  expect(asked).toEqual([
    [2, 1],
    [2, 2],
    [2, 2],
    [1, 1],
    [2, 1],
  ])
})

it('ignores taps on parties that change places, but not on parties that have just appeared', async () => {
  const party = (zroom_id: number) => ({ zroom_id }) as RoomListItem
  const fetch = vi.spyOn($API.leisure, 'Amuseroomlist')
  const { parties, show } = openParties(() => false)
  for (const [zroomList, takesTaps] of [
    [[party(1), party(2)], true],
    [[party(2), party(1)], false],
  ] as const) {
    fetch.mockResolvedValue({ ...outcome(200), zroomList })
    show()
    await settle()
    // The first pass goes from no rows to "1,2", which doesn't lock taps. The second goes from
    // "1,2" to "2,1", which does.
    expect(!parties.guard.value.class).toBe(takesTaps)
  }
})

it('creates one party for two taps, and keeps the form after a refusal', async () => {
  const create = vi.spyOn($API.leisure, 'Createamuse')
  const onCreated = vi.fn()
  const party = effectScope().run(() => useNewParty(onCreated))!
  party.roomName.value = ''
  await party.create()
  expect(page.toast).toHaveBeenLastCalledWith('请输入房名!')
  expect(create).not.toHaveBeenCalled()

  party.roomName.value = ' '
  party.cover.value = { roomPic: 'https://pic', copy: 'blob:' }
  const zroom = { zId: 6 } as Zroom
  // The refusal carries a room too, so the errno alone must keep `onCreated` from being called.
  create.mockResolvedValueOnce({ ...outcome(500, '房名违规'), zroom })
  await party.create()
  expect(page.toast).toHaveBeenLastCalledWith('房名违规')
  expect(party.cover.value.roomPic).toBe('https://pic')
  create.mockResolvedValueOnce({ ...outcome(201, '今天还能开一次'), zroom })
  // Both calls start before the reply arrives, and the second must not create another room.
  await Promise.all([party.create(), party.create()])
  expect(page.toast).toHaveBeenLastCalledWith('今天还能开一次')
  expect(onCreated.mock.calls).toEqual([[zroom]])
  expect(create).toHaveBeenLastCalledWith({
    roomName: ' ',
    roomTag: '交友',
    roomPic: 'https://pic',
  })
  expect(party.cover.value.roomPic).toBe('')
})
