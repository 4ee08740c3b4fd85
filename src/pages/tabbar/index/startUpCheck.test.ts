/*
 * Tests `useStartUpCheck`, which decides what the lobby does when it appears: open the sign-in
 * page, reopen a running game, follow a link to a room, or show the bubble of a minimised room.
 * `openPage` mounts a page that runs the composable with the replaced `actions`; `appear` and
 * `showAgain` first set the server's status and then open the page or hide and show it. What
 * happened is read from the calls of `actions` and `kit` and from the game store. Time is faked,
 * because the composable repeats its check until it succeeds.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { $API } from '@/api'
import { storage } from '@/kit'
import type { ApiReply, SyncStatus } from '@/records'
import { endLink, restoreLink } from '@/room/session/roomLink'
import { closeMinimisedRoom, minimiseRoom } from '@/room/session/minimisedRoom'
import { useGame } from '@/store'
import { mountPage } from '../../../../tests/mountPage'
import { useStartUpCheck } from './useStartUpCheck'

const kit = vi.hoisted(() => ({
  reLaunch: vi.fn(),
  navigationsEnd: vi.fn(async () => {}),
  networkType: vi.fn(async () => 'none'),
  modal: vi.fn(async () => true),
  floatingBubble: vi.fn(() => ({ hide: vi.fn() })),
}))
vi.mock('@/kit', async (original) => ({ ...(await original<object>()), ...kit }))

const actions = {
  canGoGame: vi.fn(async () => true),
  joinRoom: vi.fn(async () => {}),
  // Like the real function, deletes the link to room 55 as soon as the server has replied.
  searchRoom: vi.fn(async () => endLink(55)),
  roomListInit: vi.fn(async () => true),
}

/**
 * The two rooms differ in their types: a running `tolvane` game is reopened, while a `party` may
 * also wait as a bubble.
 */
const tolvane = { gId: 7, zId: 8264, zroomZtype: 0, zroomGametype: 1 }
const party = { gId: 8, zId: 12, zroomZtype: 2, zroomGametype: 4 }
const host = { userBase: { portraitUrl: '/a.png', nickName: '阿瑟' } }

const error = { errno: 200, errmsg: '', usermsg: '' }
const answer = (status: object) => ({ error, ...status }) as ApiReply<SyncStatus>
const sync = vi.spyOn($API.game, 'checkStartGame')

let game: ReturnType<typeof useGame>
let check: ReturnType<typeof useStartUpCheck>
let page: ReturnType<typeof mountPage> | undefined
const openPage = () => {
  page = mountPage({
    setup() {
      check = useStartUpCheck(actions)
      return () => null
    },
  })
  return page
}

beforeEach(() => {
  vi.useFakeTimers()
  vi.clearAllMocks()
  setActivePinia(createPinia())
  // The profile normally comes from storage, so a failing request does no harm unless a test
  // removes the stored one.
  vi.spyOn($API.user, 'getUserInfo').mockRejectedValue({})
  storage.clear()
  storage.set('uid', 'me')
  storage.set('userInfo', host as never)
  game = useGame()
  page = undefined
})

/**
 * Advancing by 0 ms runs pending promises and timers that are already due, but no repeated check.
 */
const settle = () => vi.advanceTimersByTimeAsync(0)
const appear = async (status: object) => {
  sync.mockResolvedValue(answer(status))
  openPage()
  await settle()
}
const showAgain = async (status: object) => {
  sync.mockResolvedValue(answer(status))
  // The first call in a test opens the page. Later ones hide and show it, as when the player
  // returns to the lobby.
  if (!page) openPage()
  else {
    page.hide()
    page.show()
  }
  await settle()
}

it('reopens a running game once, although two checks run at the start', async () => {
  restoreLink(55)
  await appear(tolvane)
  expect(sync).toHaveBeenCalledTimes(2)
  // Two checks find the same game but open it once. The running game also goes before the link to
  // room 55, which isn't followed.
  expect(actions.joinRoom.mock.calls).toEqual([[{ gId: 7, zId: 8264, zType: 0, gameType: 1 }]])
  expect(game).toMatchObject({ gId: 7, isVideo: true })
  expect(actions.searchRoom).not.toHaveBeenCalled()

  await showAgain(tolvane)
  // The limit holds for one appearance only: a return to the lobby opens the game again.
  expect(actions.joinRoom).toHaveBeenCalledTimes(2)
})

it('opens only one sign-in page if nobody is signed in', async () => {
  storage.clear()
  await appear({})
  expect(kit.reLaunch.mock.calls).toEqual([['/pages/users/login/index']])
})

it.each([
  ['the player is leaving the game', () => game.setExiting(true)],
  ['the entry check fails', () => actions.canGoGame.mockResolvedValueOnce(false)],
])('stays in the lobby when %s', async (_, prepare) => {
  prepare()
  await appear(tolvane)
  expect(actions.joinRoom).not.toHaveBeenCalled()
})

it('opens the room of a link once, as soon as the player may enter', async () => {
  restoreLink(55)
  // The entry check refuses once, so the link has to wait and must not be lost.
  actions.canGoGame.mockResolvedValueOnce(false)
  await appear({ gId: 0 })
  expect(actions.searchRoom).not.toHaveBeenCalled()
  check.afterRealNameCheck()
  await settle()
  // The link ended when its room was looked up, so another appearance doesn't follow it a second
  // time.
  await showAgain({ gId: 0 })
  expect(actions.searchRoom.mock.calls).toEqual([[55]])
  expect(actions.roomListInit).toHaveBeenCalled()
})

it("follows a link again if its room couldn't be looked up", async () => {
  restoreLink(55)
  // Leaves the link in place, as a lookup without a reply does. The next attempt runs the default,
  // which ends the link, so 30 s bring just one more call.
  actions.searchRoom.mockImplementationOnce(async () => {})
  await appear({ gId: 0 })
  await vi.advanceTimersByTimeAsync(30_000)
  expect(actions.searchRoom.mock.calls).toEqual([[55], [55]])
})

it('shows no bubble if the player enters another room before the reply arrives', async () => {
  game.setLoadBool(false)
  let answerLate: (status: ApiReply<SyncStatus>) => void = () => {}
  sync.mockReturnValue(new Promise((resolve) => (answerLate = resolve)))
  // The page is hidden while its check is still waiting, and the player then enters game 3. The
  // late status must not overwrite that.
  openPage().hide()
  game.setgId(3)
  answerLate(answer({ ...party, user: host }))
  await settle()
  expect(kit.floatingBubble).not.toHaveBeenCalled()
  expect(game.gId).toBe(3)
})

it('shows the bubble of a minimised party, unless the app was restarted', async () => {
  await appear({ ...party, user: host })
  expect(actions.joinRoom).toHaveBeenCalledTimes(1)
  // In a fresh store the party was reopened with `joinRoom`. With this flag off, it is shown as a
  // bubble instead.
  game.setLoadBool(false)
  game.setExiting(true)
  await showAgain({ ...party, user: host })
  expect(kit.floatingBubble).not.toHaveBeenCalled()
  game.setExiting(false)
  await showAgain({ ...party, user: host })
  expect(game.hangingRoom).toEqual({ logo: '/a.png', title: '阿瑟', gId: 8, zId: 12 })
  expect(kit.floatingBubble).toHaveBeenCalledTimes(1)
  // Still the one call from the start: the bubble didn't open the party.
  expect(actions.joinRoom).toHaveBeenCalledTimes(1)
})

it("keeps a spectator's bubble, although the server names no game", async () => {
  const room = { logo: '', title: '老周', gId: 9, zId: 13 }
  game.setBolSpectator(true)
  game.setHangingRoom(room)
  // Several rounds make sure that the bubble isn't merely kept once.
  for (let shows = 0; shows < 3; shows++) {
    await showAgain({ gId: 0 })
    expect(game.hangingRoom).toEqual(room)
    expect(game.myInitLevitatedSphere).toBeTruthy()
  }
})

it.each([
  ['checks whether the player is still in the minimised room', false, 1],
  ["doesn't check a minimised room that the player only watches", true, 0],
])('%s, if the server names no room', async (_, watches, times) => {
  const askStatus = vi.fn(async () => ({ code: 200, message: '', data: 'ping' }))
  await appear({ gId: 0 })
  game.setBolSpectator(watches)
  minimiseRoom(askStatus)
  await showAgain({ gId: 0 })
  expect(askStatus).toHaveBeenCalledTimes(times)
  // A player who took part loses the bubble after the question about the room; a spectator keeps
  // it and isn't asked about.
  expect(!!game.myInitLevitatedSphere).toBe(watches)
  // The minimised room is kept in a module and not in the store, so it would reach the next test.
  closeMinimisedRoom()
})

it('checks again where the player is after the bubble was closed', async () => {
  game.setLoadBool(false)
  await showAgain({ ...party, user: host })
  // The bubble's second argument holds its callbacks. The test calls the one for closing directly,
  // because no real bubble is drawn.
  const [, { jieshuClick }] = kit.floatingBubble.mock.lastCall as never as [
    object,
    { jieshuClick(): void },
  ]
  // The inner `error` replaces the successful one in `answer`, so the request to leave the room is
  // refused.
  vi.spyOn($API.game, 'submitAction').mockResolvedValue(answer({ error: { ...error, errno: 500 } }))
  sync.mockClear()
  jieshuClick()
  await settle()
  // One new check, and a second bubble because the server still names the party.
  expect([sync.mock.calls.length, kit.floatingBubble.mock.calls.length]).toEqual([1, 2])
})

it.each([
  ['reopens a game that began before the player left', tolvane, tolvane, [1, 0]],
  ['reopens a game that began while the player was leaving', { gId: 0 }, tolvane, [1, 0]],
  ["shows only the bubble of a party that the player couldn't leave", party, party, [0, 1]],
])('%s', async (_, before, after, [joined, bubbles]) => {
  // While the player is leaving, the first status must have no effect. The check is repeated
  // within 3 s, and what counts is the status that it finds then.
  game.setExiting(true)
  await appear(before)
  game.setExiting(false)
  sync.mockResolvedValue(answer(after))
  await vi.advanceTimersByTimeAsync(3000)
  expect(actions.joinRoom).toHaveBeenCalledTimes(joined)
  expect(kit.floatingBubble).toHaveBeenCalledTimes(bubbles)
})

it('tries again until the running game opens', async () => {
  await appear(tolvane)
  // Hiding the page stands for the game having opened. The first `joinRoom` left the lobby
  // visible, so a second attempt follows; after that, the hidden page makes no more within 30 s.
  actions.joinRoom.mockImplementationOnce(async () => page!.hide())
  await vi.advanceTimersByTimeAsync(30_000)
  expect(actions.joinRoom).toHaveBeenCalledTimes(2)
})

it('tries only once to open a running game while the player watches another room', async () => {
  game.setBolSpectator(true)
  game.setHangingRoom({ logo: '', title: '老周', gId: 9, zId: 13 })
  await showAgain(tolvane)
  // A repeated attempt would keep pulling the player out of the room that they are watching.
  await vi.advanceTimersByTimeAsync(30_000)
  expect(actions.joinRoom).toHaveBeenCalledTimes(1)
})

it('checks again until the server replies, and shows if there is no network', async () => {
  sync.mockRejectedValue({ errMsg: 'request:fail' })
  openPage()
  await settle()
  // The lost request alone doesn't say why it failed; the network type 'none' does.
  expect(check.offline.value).toBe(true)
  sync.mockResolvedValue(answer(tolvane))
  await vi.advanceTimersByTimeAsync(3000)
  expect(check.offline.value).toBe(false)
  expect(actions.joinRoom).toHaveBeenCalledTimes(1)
})

it('checks again until the profile has loaded', async () => {
  storage.remove('userInfo')
  await appear({ gId: 0 })
  // The server has replied, but without a profile the check isn't finished.
  expect(check.retrying.value).toBe(true)
  const userList = { user: [host] }
  vi.mocked($API.user.getUserInfo).mockResolvedValue({ error, userList } as never)
  await vi.advanceTimersByTimeAsync(3000)
  expect([check.retrying.value, check.profile.value?.userBase.nickName]).toEqual([false, '阿瑟'])
})

it('opens the sign-in page instead of checking if nobody is signed in', async () => {
  // The stored profile stays, so it is the `uid` alone that decides whether somebody is signed in.
  storage.remove('uid')
  await appear({})
  expect(kit.reLaunch).toHaveBeenCalledWith('/pages/users/login/index')
  expect(sync).not.toHaveBeenCalled()
  expect(check.isLogin.value).toBe(false)
})

it('tries again until the sign-in page opens', async () => {
  storage.remove('uid')
  // False means that the page didn't open. The second attempt succeeds and ends the series, even
  // though 30 s pass.
  kit.reLaunch.mockResolvedValueOnce(false).mockResolvedValueOnce(true)
  await appear({})
  await vi.advanceTimersByTimeAsync(30_000)
  expect(kit.reLaunch).toHaveBeenCalledTimes(2)
})

it('if the sign-in page fails to open, lets another page open first', async () => {
  storage.remove('uid')
  kit.reLaunch.mockResolvedValueOnce(false)
  // Another navigation takes 9 s. The next attempt has to wait for its end, and by then the lobby
  // is hidden, so the sign-in page isn't opened over the new page.
  kit.navigationsEnd.mockReturnValueOnce(new Promise((resolve) => setTimeout(resolve, 9000)))
  await appear({})
  setTimeout(() => page!.hide(), 9000)
  await vi.advanceTimersByTimeAsync(30_000)
  expect(kit.reLaunch).toHaveBeenCalledTimes(1)
})
