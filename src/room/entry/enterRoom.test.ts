/*
 * Checks which request, page, toast, link state and usage event follow when a player enters a
 * room. The API methods are spies and navigation and toasts are mocks, while the store, the link
 * handling and the storage are real. A test sets the server's replies, calls a function that
 * enterRoom returns, and then reads the recorded calls or the link that still waits. The store is
 * new for each test, but the flag for a pending entry belongs to the module and outlives it, so a
 * test has to await its entries.
 */
import { createPinia, setActivePinia } from 'pinia'
import { type MockInstance, beforeEach, describe, expect, it, vi } from 'vitest'
import { $API } from '@/api'
import { loadLaunchArguments, storage } from '@/kit'
import type { ApiReply, Zroom } from '@/records'
import { linkedRoom, readLink } from '@/room/session/roomLink'
import { useGame } from '@/store'
import { framePainted } from '@/utils/timers'
import { enterRoom } from './enterRoom'
import { roomPageLetter } from './roomKinds'

/**
 * Hoisted because vi.mock moves above the imports: its factory would otherwise read kit before it
 * is initialised.
 */
const kit = vi.hoisted(() => ({ navigateTo: vi.fn(async () => true), toast: vi.fn() }))
// The mocks are spread last so that they replace the real functions of the same name; the rest of
// the kit stays real.
vi.mock('@/kit', async (original) => ({ ...(await original<object>()), ...kit }))

const error = (errno: number, errmsg = '', usermsg = '') => ({ errno, errmsg, usermsg })
const askToSwitch = vi.fn()
const day = 24 * 60 * 60 * 1000

/**
 * With a gId, joining sends "join" and that gId. Without one, the request names the zId instead.
 */
const room = (changes: Partial<Zroom> = {}): Zroom => ({
  zId: 8264,
  gId: 31,
  zType: 0,
  gameType: 1,
  type: 0,
  num: 3,
  lockSeats: [],
  name: '5-10人Tolvane房',
  isFull: 0,
  isStarted: 0,
  ...changes,
})
/**
 * The name makes canJoin look at the host and ignore isStarted, which is 1 here to prove it.
 */
const partyRoom = (hostUserId: number) =>
  room({ zType: 2, gameType: 4, name: '娱乐房', isStarted: 1, hostUserId })

/** Taps a link to a room. Returns the room that the app is going to open; "" if there is none. */
const tapLink = async (zId: number, stamp: number) => {
  // The stamp tells taps apart: repeating the same zId and stamp yields "" once the link is used
  // up, unless the same link was allowed again.
  history.replaceState(null, '', `?roomId=${zId}&t=${stamp}`)
  await loadLaunchArguments()
  readLink()
  return linkedRoom()
}

/**
 * Room 12 matches neither the zId nor the gId of the room under test, so entering has to stop and
 * ask.
 */
const minimiseAnotherRoom = () => {
  useGame().setMyInitLevitatedSphere({ hide() {} })
  useGame().setHangingRoom({ gId: 7, zId: 12 })
}

let submit: MockInstance<typeof $API.game.submitAction>
let search: MockInstance<typeof $API.game.roomAction>
let report: MockInstance<typeof $API.statistics.submit>

// Clearing removes recorded calls but keeps implementations, so the default reply to submit is set
// again here. The tolvaneId 5 makes partyRoom(5) the player's own, and gId 99 reaches the page's
// address only if the room has no gId itself.
beforeEach(() => {
  vi.clearAllMocks()
  setActivePinia(createPinia())
  storage.clear()
  storage.set('uid', 'me')
  storage.set('userInfo', { userBase: { tolvaneId: 5 } } as never)
  submit = vi.spyOn($API.game, 'submitAction').mockResolvedValue({ error: error(200), gId: 99 })
  search = vi.spyOn($API.game, 'roomAction')
  report = vi.spyOn($API.statistics, 'submit').mockResolvedValue({} as ApiReply)
})

// The rows give zType first, but roomPageLetter takes gameType first. Numeric strings must work
// like numbers.
it.each([
  [0, 1, ''],
  [0, 4, 'D'],
  ['2', '4', 'E'],
  [3, 1, 'H'],
  [5, 1, ''],
])('a room of type %s, %s has the page letter "%s"', (zType, gameType, letter) => {
  expect(roomPageLetter(gameType, zType)).toBe(letter)
})

describe('a search', () => {
  // The last two columns are the link that waits after the search and the result of tapping the
  // same link again. Any reply to the search ends the link, even a refusal; only a failure after
  // that, while entering, makes it tappable again.
  it.each([
    ['without a reply, the link keeps waiting', () => search.mockRejectedValue({}), 8264, 8264],
    [
      'after a reply, the link is used up',
      () => search.mockResolvedValue({ error: error(500), zroom: room() }),
      '',
      '',
    ],
    [
      'if entering gets no reply, the link can be tapped again',
      () => submit.mockRejectedValue({}),
      '',
      8264,
    ],
    [
      'if entering is refused, the link can be tapped again',
      () => submit.mockResolvedValue({ error: error(500) }),
      '',
      8264,
    ],
    [
      'if another room must be left first, the link can be tapped again',
      minimiseAnotherRoom,
      '',
      8264,
    ],
  ])('for a linked room: %s', async (_, prepare, waiting, tappedAgain) => {
    await tapLink(8264, 1)
    search.mockResolvedValue({ error: error(200), zroom: room() })
    // Runs after the default reply is set, so that a row can override it.
    prepare()
    await enterRoom('lobby', askToSwitch).searchRoom(8264)
    expect(linkedRoom()).toBe(waiting)
    expect(await tapLink(8264, 1)).toBe(tappedAgain)
  })

  it.each([
    ['keeps waiting if there is no reply', 1001, undefined, 1001, 1001],
    [
      'is dropped if the player gets in, but can be tapped again',
      1001,
      { error: error(200) },
      '',
      1001,
    ],
    [
      'is used up if it leads to the room that the player enters',
      8264,
      { error: error(200) },
      '',
      '',
    ],
  ])(
    'a newer link that is tapped while the player enters a room %s',
    async (_, newer, reply, waiting, tappedAgain) => {
      await tapLink(8264, 1)
      search.mockResolvedValue({ error: error(200), zroom: room() })
      // Tapping inside the request places the newer link after the search has ended the old one,
      // but before the entry succeeds. On success, endLink(8264) uses up a newer link to 8264,
      // whereas 1001 is merely dropped and can return. Without a reply neither step runs, so 1001
      // keeps waiting.
      submit.mockImplementation(async () => {
        await tapLink(newer, 2)
        return reply ?? Promise.reject({})
      })
      await enterRoom('lobby', askToSwitch).searchRoom(8264)
      expect(linkedRoom()).toBe(waiting)
      expect(await tapLink(newer, 2)).toBe(tappedAgain)
    },
  )

  it.each([
    ['lobby', 'a free room', room(), 'join'],
    ['lobby', 'a full room', room({ isFull: 1 }), 'spectate'],
    ['lobby', 'a running game', room({ isStarted: 1 }), 'spectate'],
    ['lobby', "the player's own party", partyRoom(5), 'ostraveljoin'],
    ['lobby', 'a party without a host', partyRoom(0), 'ostraveljoin'],
    ['lobby', "another player's party", partyRoom(6), 'spectate'],
    ['notice', 'a party without a host', partyRoom(0), 'spectate'],
  ] as const)('from the %s enters %s', async (from, _, zroom, actionType) => {
    search.mockResolvedValue({ error: error(200), zroom })
    let watches: boolean | undefined
    // Reads the spectator flag at the moment of navigation: a page that loads may already depend
    // on it, so setting it afterwards must fail here.
    kit.navigateTo.mockImplementationOnce(async () => {
      watches = useGame().bolSpectator
      return true
    })
    expect(await enterRoom(from, askToSwitch).searchRoom(8264)).toBe(true)
    expect(watches).toBe(actionType === 'spectate')
    expect(submit).toHaveBeenCalledWith(expect.objectContaining({ actionType, gId: 31 }), 8264)
    const letter = zroom.zType === 2 ? 'E' : ''
    // The room's own gId 31 wins over the 99 in the reply.
    expect(kit.navigateTo).toHaveBeenCalledWith(
      `/pages/affair/game${letter}/game${letter}?gId=31&zId=8264`,
    )
  })

  it('shows why it failed, and searches only for room numbers', async () => {
    const { searchRoom } = enterRoom('lobby', askToSwitch)
    // The reply carries a room as well, to show that the error code alone decides. Both error
    // texts are empty, so each entrance falls back to its own toast.
    search.mockResolvedValue({ error: error(500), zroom: room() })
    await searchRoom(1)
    expect(kit.toast).toHaveBeenLastCalledWith('房间不存在')
    await enterRoom('invitation', askToSwitch).searchRoom(1)
    expect(kit.toast).toHaveBeenLastCalledWith('该房间已关闭')
    // Anything but digits is turned down before the request, so the search count stays at the two
    // calls above.
    await searchRoom('1&actionType=create')
    expect(search).toHaveBeenCalledTimes(2)
    expect(submit).not.toHaveBeenCalled()
  })
})

it.each([
  ['lobby', 2, 1, 'ostraveljoin'],
  ['lobby', 2, 4, 'joinroom'],
  ['leisure', 2, 4, 'ostraveljoin'],
  ['lobby', 2, 2, 'joinroom'],
] as const)(
  'from the %s, joins a room of type %s, %s by its number',
  async (from, zType, gameType, action) => {
    // No gId is passed, so the action depends on the page letter and, for parties, on the
    // entrance: type 2, 4 gives "joinroom" from the lobby but "ostraveljoin" from leisure. The
    // page then gets gId 99 from the reply.
    await enterRoom(from, askToSwitch).joinRoom({ zId: 8264, zType, gameType })
    expect(submit).toHaveBeenCalledWith({ actionType: action, zId: 8264 }, 8264)
    expect(kit.navigateTo).toHaveBeenCalledWith(expect.stringContaining('?gId=99&zId=8264'))
  },
)

it('asks before the minimised room is left for another one, but not before returning to it', async () => {
  const game = useGame()
  const hide = vi.fn()
  game.setMyInitLevitatedSphere({ hide })
  // Only the gId can match here: gId 32 counts as another room and asks, while room() with gId 31
  // is the minimised one despite its different zId.
  game.setHangingRoom({ gId: 31, zId: 1 })
  const { joinRoom, spectateRoom } = enterRoom('lobby', askToSwitch)
  await joinRoom(room({ gId: 32 }))
  await spectateRoom(room({ gId: 32 }))
  expect(askToSwitch.mock.calls).toEqual([[8264], [8264]])
  expect(submit).not.toHaveBeenCalled()

  // A refused join shows usermsg, which is empty, so the fallback text appears rather than "full".
  submit.mockResolvedValueOnce({ error: error(500, 'full', '') })
  await joinRoom(room())
  expect(kit.toast).toHaveBeenCalledWith('加入房间失败')
  // The bubble must survive a refusal, or the player would lose the way back to the minimised
  // room.
  expect(hide).not.toHaveBeenCalled()
  await joinRoom(room())
  expect(hide).toHaveBeenCalled()
  expect(game.hangingRoom).toEqual({})

  // The minimised room has begun its next game: the same room has another `gId`.
  game.setMyInitLevitatedSphere({ hide })
  game.setHangingRoom({ gId: 31, zId: 8264 })
  await joinRoom(room({ gId: 32 }))
  // Still the two calls from the start: an equal zId is enough to enter without asking.
  expect(askToSwitch).toHaveBeenCalledTimes(2)
})

it.each([
  ['gets the seat back', { error: error(200) }, ['ostraveljoin']],
  ['watches if the seat is refused', { error: error(500) }, ['ostraveljoin', 'spectate']],
  ["doesn't watch if there is no reply", undefined, ['ostraveljoin']],
])('a player who taps the bubble of a minimised room %s', async (_, reply, actions) => {
  const game = useGame()
  search.mockResolvedValue({ error: error(200), zroom: partyRoom(6) })
  game.setHangingRoom({ gId: 31, zId: 8264 })
  // Only the first request gets this reply; a following "spectate" gets the default 200, so a
  // refused seat still resolves with true. A lost reply leaves open whether the seat is kept, so
  // no request to watch may follow.
  if (reply) submit.mockResolvedValueOnce(reply)
  else submit.mockRejectedValueOnce('lost')
  const { searchRoom } = enterRoom('lobby', askToSwitch)
  expect(await searchRoom(8264)).toBe(!!reply)
  expect(submit.mock.calls.map(([{ actionType }]) => actionType)).toEqual(actions)

  submit.mockClear()
  // A successful entry has removed the bubble, so it is set again. The player is now a spectator
  // without a seat to return to, which leads straight to watching.
  game.setHangingRoom({ gId: 31, zId: 8264 })
  game.setBolSpectator(true)
  await searchRoom(8264)
  expect(submit.mock.calls.map(([{ actionType }]) => actionType)).toEqual(['spectate'])
})

it('a tap on the minimised party in a list takes the player back to the seat', async () => {
  useGame().setHangingRoom({ gId: 31, zId: 8264 })
  await enterRoom('leisure', askToSwitch).spectateRoom(partyRoom(6))
  expect(submit.mock.calls.map(([{ actionType }]) => actionType)).toEqual(['ostraveljoin'])
})

it('opens one room for two taps, and a room can be entered again after a failure', async () => {
  const { joinRoom } = enterRoom('lobby', askToSwitch)
  submit.mockRejectedValueOnce({})
  await joinRoom(room())
  expect(kit.toast).toHaveBeenCalledWith('网络状况不佳，请检查后重试')
  // The first call sets the pending flag before it awaits the server, so the second one returns
  // without a request. With the failed attempt, that makes two submits but one page.
  await Promise.all([joinRoom(room()), joinRoom(room())])
  expect(submit).toHaveBeenCalledTimes(2)
  expect(kit.navigateTo).toHaveBeenCalledTimes(1)
})

it.each([
  ['lobby', 6.5, '新用户-观战-Morvanti'],
  ['lobby', 7.2, '首页-观战-Morvanti'],
  ['leisure', 6.5, '新用户-加入-Morvanti'],
  ['leisure', 7.2, undefined],
  ['notice', 6.5, undefined],
] as const)('entering from the %s after %s days reports %s', async (from, days, event) => {
  // Seven days is the limit: 6.5 days picks the newcomer event, 7.2 the later one. Leisure has no
  // later event for watching, and notice has none at all.
  storage.set('firstCidTime', Date.now() - days * day)
  await enterRoom(from, askToSwitch).spectateRoom(room({ zType: 3 }))
  await framePainted()
  // If nothing was reported, there is no first call and the optional chain gives undefined, as
  // those rows expect.
  expect(report.mock.calls[0]?.[0]).toBe(event)
})
