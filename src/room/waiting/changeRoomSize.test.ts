/*
 * Runs `changeRoomSize` against four outcomes of the mocked `http` and checks the last toast and
 * the player limit. Each case gets a new store.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { useGame } from '@/store'
import { changeRoomSize } from './changeRoomSize'

const kit = vi.hoisted(() => ({ http: vi.fn(), toast: vi.fn() }))
vi.mock('@/kit', async (original) => ({ ...(await original<object>()), ...kit }))

/**
 * The HTTP status is 200 even for a refusal: only `errno` tells the two apart.
 */
const reply = (errno: number, usermsg = '') => ({
  status: 200,
  body: { error: { errno, usermsg } },
})

it.each([
  ['accepts', () => reply(200), '设置成功', 7],
  ['refuses', () => reply(500), '设置失败', 10],
  ['refuses with a message', () => reply(500, '游戏已开始'), '游戏已开始', 10],
  ['does not reply', () => Promise.reject({}), '网络状况不佳，请检查后重试', 10],
])('shows the host a toast when the server %s', async (_, answer, notice, limit) => {
  setActivePinia(createPinia())
  kit.http.mockImplementation(async () => answer())
  await changeRoomSize({ max: 7 })
  expect(kit.toast).toHaveBeenLastCalledWith(notice)
  // 10 is the limit that the new store starts with, so it shows that nothing was changed.
  expect(useGame().numberLimit).toBe(limit)
})
