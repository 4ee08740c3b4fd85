/*
 * Tests `useRoomActions`, which creates rooms and finds existing ones. Before a room opens, the
 * action checks for a waiting update and for the player's real name and playing time; each test
 * lets one of these checks pass or stop it. The results are read from the API spies, the replaced
 * kit functions and the stores. By default the real name is confirmed and the server agrees to
 * create a room.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { $API } from '@/api'
import { updateFlow } from '@/app/update'
import { storage } from '@/kit'
import type { ApiReply, RoomReply, SyncStatus, Zroom } from '@/records'
import { useDialogue, useDownload, useGame } from '@/store'
import { useRoomActions } from './useRoomActions'

const kit = vi.hoisted(() => ({ navigateTo: vi.fn(async () => true), toast: vi.fn() }))
vi.mock('@/app/update', () => ({ updateFlow: vi.fn(async () => {}) }))
vi.mock('@/kit', async (original) => ({ ...(await original<object>()), ...kit }))

const reply = (errno: number) =>
  ({
    error: { errno, errmsg: '', usermsg: '' },
    zroom: { zId: 12, gId: 3, zType: 0, gameType: 2, name: '' } as Zroom,
  }) as ApiReply<RoomReply>
const create = vi.spyOn($API.user, 'createRoom')
const sync = vi.spyOn($API.game, 'checkStartGame')
const report = vi.spyOn($API.statistics, 'submit').mockResolvedValue({} as ApiReply)
vi.spyOn($API.game, 'submitAction').mockResolvedValue(reply(200))

const status = (realNameStatus: number, youngStatus: number) =>
  ({ ...reply(200), realNameStatus, youngStatus }) as unknown as ApiReply<SyncStatus>

const entered = vi.fn()
/**
 * The composable runs outside a component, so an effect scope takes the place of one and owns its
 * effects.
 */
const setUp = () => effectScope().run(() => useRoomActions({ entered }))!
const isNameAsked = () => useDialogue().entryPrompt?.about === 'realnameShow'

beforeEach(() => {
  // Clears only the recorded calls; the replies set at the top of the file stay in force.
  vi.clearAllMocks()
  setActivePinia(createPinia())
  storage.clear()
  storage.set('realNameStatus', '1')
  create.mockResolvedValue(reply(200))
})

it('creates one room for two taps, and opens it', async () => {
  const { createRoom } = setUp()
  // The second call starts while the first is still waiting, so both must share one request.
  await Promise.all([createRoom('F', 1), createRoom('F', 1)])
  expect(create).toHaveBeenCalledTimes(1)
  expect(create.mock.lastCall?.[0]).toMatchObject({ actionType: 'create', fastType: 2, source: 2 })
  expect(report).toHaveBeenCalledWith('首页-创建房间-Tolvane(见面版)')
  expect(kit.navigateTo).toHaveBeenCalledWith(expect.stringContaining('/gameF/gameF?'))
  expect(entered).toHaveBeenCalled()
})

it('shows a toast if the server refuses to create a room', async () => {
  create.mockResolvedValue(reply(500))
  await setUp().createRoom('E', 2)
  expect(kit.toast).toHaveBeenCalledWith('创建房间失败')
  expect(entered).not.toHaveBeenCalled()
})

it('offers a waiting update again instead of opening a room', async () => {
  // Despite the name of the setter, false means that an update is waiting.
  useDownload().setIsUpdate(false)
  await setUp().createRoom('E', 2)
  expect(create).not.toHaveBeenCalled()
  expect(updateFlow).toHaveBeenCalled()
})

it('reopens a minimised room even if an update is waiting', async () => {
  useDownload().setIsUpdate(false)
  // The player is already in a game, and going back to it must not be held up by the update.
  useGame().setInGame(true)
  vi.spyOn($API.game, 'roomAction').mockResolvedValueOnce(reply(200))
  await setUp().searchRoom(12)
  expect(updateFlow).not.toHaveBeenCalled()
  expect(kit.navigateTo).toHaveBeenCalled()
})

it("shows at once that the real name is missing and that it isn't playing time", async () => {
  // A Thursday evening at 20:30, local time. The clock is fixed because the result depends on the
  // day and the hour.
  vi.useFakeTimers({ now: new Date(2024, 0, 4, 20, 30) })
  storage.remove('realNameStatus')
  sync.mockResolvedValue(status(0, 1))
  const { createRoom } = setUp()
  await createRoom('E', 2)
  vi.useRealTimers()
  expect(create).not.toHaveBeenCalled()
  // Both notices must appear after one attempt, not one after the other.
  expect(isNameAsked()).toBe(true)
  expect(useDialogue().chenmiShow).toBe(true)
})

it('after a sign-in, opens rooms as soon as the server has confirmed the real name', async () => {
  storage.remove('realNameStatus')
  // The first check is lost and the second confirms the name. A lost check stops the room, but it
  // must not be taken for a missing name.
  sync.mockRejectedValueOnce({}).mockResolvedValue(status(1, 2))
  const { createRoom } = setUp()
  await createRoom('E', 2)
  expect(create).not.toHaveBeenCalled()
  expect(isNameAsked()).toBe(false)
  await createRoom('E', 2)
  expect(create).toHaveBeenCalled()
})
