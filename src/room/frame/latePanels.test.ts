/*
 * Checks that replies which arrive late, fail or never come don't spoil what the player does in a
 * panel meanwhile. `holdBack` keeps a reply until the test asks for it, and `open` mounts a panel
 * and returns the steps of a player. Each step then advances the faked time by 600 ms, so the
 * panel has settled before the next one.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { Component } from 'vue'
import { $API } from '@/api'
import { toast } from '@/kit'
import type { SeatUser } from '@/records'
import Bulletin from '@/room/bulletin/bulletin.vue'
import GameMenu from '@/room/storyteller/gameMenu.vue'
import { builtInRoles } from '@/room/storyteller/board/board'
import SetRole from '@/room/storyteller/board/setRole.vue'
import VoteModal from '@/room/storyteller/votes/voteModal.vue'
import { mountPanel } from '@/room/testPanel'
import ChangeRoom from '@/room/waiting/ChangeRoom.vue'
import PrivateModal from '@/room/waiting/privateModal.vue'
import SetRoomBg from '@/room/waiting/setRoomBg.vue'
import { useGame } from '@/store'

// Replaces only `toast`, so that its messages can be read. The rest of the kit stays real.
vi.mock('@/kit', async (kit) => ({ ...(await kit<object>()), toast: vi.fn() }))

const ok = { error: { errno: 200, errmsg: '', usermsg: '' } }
let unmount = () => {}

/** Delays the reply to the next request until the returned function is called. */
const holdBack = (request: { mockReturnValueOnce: (reply: never) => unknown }, reply: object) => {
  // The promise sets this at once, before `holdBack` returns, so the reply can be released at any
  // time.
  let answer = () => {}
  const late = new Promise((resolve) => (answer = () => resolve(reply)))
  request.mockReturnValueOnce(late as never)
  return () => {
    answer()
    // Gives the panel time to act on the reply, and a sheet that it closes wrongly time to
    // disappear.
    return vi.advanceTimersByTimeAsync(600)
  }
}

beforeEach(() => {
  vi.useFakeTimers()
  setActivePinia(createPinia())
  vi.spyOn($API.statistics, 'submit').mockResolvedValue(undefined)
  vi.spyOn($API.game, 'showBulletin').mockResolvedValue({ ...ok, bulletin: '欢迎' })
})
afterEach(() => {
  unmount()
  vi.useRealTimers()
  vi.restoreAllMocks()
})

const open = (component: Component, props = {}) => {
  const { page, panel, ...mounted } = mountPanel(component, props)
  unmount = mounted.unmount
  const { changeAllShow, close } = panel as Record<'changeAllShow' | 'close', () => void>
  const rest = () => vi.advanceTimersByTimeAsync(600)
  return {
    page,
    isOpen: () => !!page.querySelector('.sheet'),
    async open() {
      changeAllShow()
      await rest()
    },
    async close() {
      close()
      await rest()
    },
    async tap(name: string) {
      const buttons = [...page.querySelectorAll('button')]
      buttons.find((button) => button.textContent?.trim() === name)!.click()
      await rest()
    },
  }
}

// The spies are made by functions, inside each test. Made here, they would all be undone by
// `restoreAllMocks` after the first test.
it.each<[string, Component, object, readonly string[], () => Parameters<typeof holdBack>[0]]>([
  ['notice board', Bulletin, { canEdit: true }, ['确定'], () => vi.spyOn($API.game, 'bulletin')],
  ['privacy', PrivateModal, {}, ['确定'], () => vi.spyOn($API.game, 'changeRoomType')],
  ['room type', ChangeRoom, {}, ['确定'], () => vi.spyOn($API.gameH, 'changeroomztype')],
  ['background', SetRoomBg, {}, ['夜', '使用背景'], () => vi.spyOn($API.game, 'setRoomBg')],
  ['menu', GameMenu, {}, ['结束对局', '确定'], () => vi.spyOn($API.game, 'ostravelOver')],
  ['nomination', VoteModal, {}, ['确定'], () => vi.spyOn($API.game, 'ostravelLaunchVote')],
])(
  "a late reply doesn't close the %s panel, which was opened again since",
  async (_, component, props, taps, spy) => {
    const game = useGame()
    game.setStart(true)
    // The background panel needs a picture named 夜 that may be used, as the test taps on it.
    game.setRoomBgList([{ goods_index: 1, name: '夜', can_use: 1 } as never])
    const answer = holdBack(spy(), ok)
    const panel = open(component, props)
    await panel.open()
    // Picks a seat for the nomination. It is set after the panel has opened, and the other panels
    // get it too.
    game.setSelVotePlayer({ isEmpty: 0, userBase: {}, userGame: { seqId: 2 } } as SeatUser)
    await vi.advanceTimersByTimeAsync(0)
    // The last tap sends the request, whose reply is still held back while the panel is closed and
    // opened again.
    for (const name of taps) await panel.tap(name)
    await panel.close()
    await panel.open()
    await answer()
    expect(panel.isOpen()).toBe(true)
  },
)

it("a second tap on 确定 doesn't undo a change that a status has shown before the reply", async () => {
  // This reply never comes, so only the status set below can tell the panel that the room is
  // private now.
  const change = vi.spyOn($API.game, 'changeRoomType').mockReturnValue(new Promise(() => {}))
  const panel = open(PrivateModal)
  await panel.open()
  await panel.tap('确定')
  useGame().setIsPrivate(true)
  await panel.tap('确定')
  // Both taps ask for type 1. If the second worked out its type from the new status, it would turn
  // the change back.
  expect(change.mock.calls.map(([{ type }]) => type)).toEqual([1, 1])
})

it("a random role setup that arrives late doesn't replace a role that the host has picked since", async () => {
  const drawn = { ...ok, roleConfig: [1, 2] }
  const answer = holdBack(vi.spyOn($API.game, 'ostravelRoleRandom'), drawn)
  const panel = open(SetRole)
  await panel.open()
  // The names of the roles that are switched on, in the order in which the page shows them.
  const board = () =>
    [...panel.page.querySelectorAll('[aria-pressed=true]')].map((role) => role.textContent)
  const before = board()
  await panel.tap('随机配置')
  await panel.tap('厨师')
  const picked = board()
  // Makes sure that the tap has changed the board. Otherwise the last check couldn't tell a kept
  // pick from one that was never made.
  expect(picked).not.toEqual(before)
  await answer()
  expect(board()).toEqual(picked)
})

it('shows the host why there is no random role setup, and keeps the roles covered', async () => {
  const draw = vi.spyOn($API.game, 'ostravelRoleRandom')
  const panel = open(SetRole, { hidesDraw: true })
  await panel.open()
  // Throws if the roles are no longer covered, so each call also checks that the cover is still
  // there.
  const cover = () => panel.page.querySelector('.roles.hidden')!.lastElementChild!.textContent
  const refused = { error: { errno: 500, errmsg: '', usermsg: '人数不正确' } } as const
  // A lost request brings a general message about the network, while a refusal brings the server's
  // own words.
  for (const [reply, message] of [
    [Promise.reject(new Error('lost')), '网络状况不佳，请检查后重试'],
    [Promise.resolve(refused), '人数不正确'],
  ] as const) {
    draw.mockReturnValueOnce(reply)
    // Each round must count only its own message.
    vi.mocked(toast).mockClear()
    await panel.tap('随机配置')
    expect(vi.mocked(toast).mock.calls).toEqual([[message]])
    expect(cover()).not.toBe('已随机配置')
  }
  // Shows that the cover does change its text on success, so its absence above means something.
  draw.mockResolvedValueOnce({ ...ok, roleConfig: [1, 2] })
  await panel.tap('随机配置')
  expect(cover()).toBe('已随机配置')
})

it('in a covered role setup, also draws the role that the drunkard believes to have', async () => {
  const townsfolk = [10, 11, 12]
  // Seven roles, as many as `roleLimit` allows.
  const roleConfig = [...townsfolk, 6, 7, 2, 1]
  vi.spyOn($API.game, 'ostravelRoleRandom').mockResolvedValueOnce({ ...ok, roleConfig })
  const save = vi.spyOn($API.game, 'changeOstravelRoomRole').mockResolvedValueOnce(ok)
  const panel = open(SetRole, { hidesDraw: true, roleLimit: 7 })
  await panel.open()
  await panel.tap('随机配置')
  await panel.tap('确定')
  const { drunkardShowRoleId } = save.mock.lastCall![0]
  // The extra role must be of type 1 like the three townsfolk, yet none of them. An unknown id
  // fails here too, as its type is undefined.
  expect(builtInRoles.find(({ roleId }) => roleId === drunkardShowRoleId)?.type).toBe(1)
  expect(townsfolk).not.toContain(drunkardShowRoleId)
})
