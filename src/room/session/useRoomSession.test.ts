/*
 * Mounts a page that runs `useRoomSession` and checks what the session does over time: polling,
 * joining, leaving, minimising, navigating and showing results. Requests, voice and navigation are
 * mocks; the tests change the store or the next reply, advance fake timers, and then read the
 * store and the recorded calls. The Pinia store, the mocks and `openedPage` are shared, so
 * `beforeEach` renews the store and clears the calls. A minimised room outlives its page, so
 * cleanup has to close the page and also stop the background work.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { nextTick, ref } from 'vue'
import { $API } from '@/api'
import {
  type ApiReply,
  type GameOverRes,
  type ImReply,
  type PushNotice,
  type RoomStatus,
  StorytellerPhase,
} from '@/records'
import { pressBack, setForeground } from '@/kit/pages'
import { autoStorytellerRoom } from '@/room/autoStoryteller/spec'
import { linkedRoom, restoreLink } from '@/room/session/roomLink'
import { lancelot } from '@/room/teamVote/lancelot/variant'
import { flagship } from '@/room/teamVote/variant'
import { useGame, useUser } from '@/store'
import { hideTab } from '../../../tests/hiddenTab'
import { mountPage } from '../../../tests/mountPage'
import {
  checkMinimisedRoom,
  closeMinimisedRoom,
  leaveMinimisedRoom,
  stopBackgroundWork,
} from './minimisedRoom'
import { newStatus } from './newStatus'
import { handleNextGameId, handleResultOnce } from './nextGame'
import type { RoomSpec } from './roomSpec'
import { useRoomSession } from './useRoomSession'

/**
 * Both objects are hoisted because the factory of `vi.mock` runs before the body of this module:
 * ordinary constants wouldn't be initialised yet.
 */
const page = vi.hoisted(() => ({ toast: vi.fn() }))
const kit = vi.hoisted(() => ({
  switchTab: vi.fn(async () => true),
  redirectTo: vi.fn(async () => true),
  keepAwake: vi.fn(),
  setQuery: vi.fn(),
}))
// Spreads the real module first, so only the functions named after it are replaced. Page
// visibility and the back button still run through the real code, which `setForeground` and
// `pressBack` drive.
vi.mock('@/kit', async (original) => ({
  ...(await original<object>()),
  ...kit,
  toast: page.toast,
  useSetPageQuery: () => kit.setQuery,
}))

/**
 * Builds a reply to an action. The tests use 200 for acceptance, and 451 or 500 for two different
 * refusals.
 */
const outcome = (errno: number) => ({ error: { errno, errmsg: '', usermsg: '' } })

const closeMicrophone = vi.fn()
/**
 * `keepChannel` hands out `closeMicrophone`, so a test can tell the closing of a channel that was
 * kept for a minimised room from a call of `voice.close` by the session.
 */
const voice = {
  join: vi.fn(),
  close: vi.fn(),
  mute: vi.fn(),
  renew: vi.fn(),
  isTurnToSpeak: ref(false),
  keepChannel: vi.fn(() => closeMicrophone),
}
const submit = vi.spyOn($API.game, 'submitAction')
const askStatus = vi.fn(async () => ({ code: 200, message: '', data: 'ping' as const }))
/**
 * Builds a reply with a status; without arguments it is about game 7. `others` lands beside `game`
 * and `zroom`: `statusOf({ status: 8000 }, { zType: 0 }, { nextGId: 8 })` has the data `{ game: {
 * gId: 7, serverTime: 0, status: 8000 }, zroom: { zType: 0 }, nextGId: 8 }`.
 */
const statusOf = (game: object = {}, zroom: object = {}, others: object = {}) => {
  const data = { game: { gId: 7, serverTime: 0, ...game }, zroom, ...others }
  return { code: 200, message: '', data } as never
}
const someStatus = statusOf()
const askMessages = vi.fn(async () => ({ code: 200, message: '', data: 'ping' as const }))

/**
 * The medal has the same id as the game, so a test can see in the list of waiting medals which
 * results were handled, even those that weren't shown.
 */
const result = (gId: number, gameResult = 1) =>
  ({
    gameResult,
    user: { userGame: { gId } },
    medalCompleteList: [{ id: gId }],
  }) as unknown as GameOverRes

let openedPage: ReturnType<typeof mountPage>
/**
 * Opens a page for game 7 in room 6001 and returns its session; `changes` override single fields
 * of the spec. The ids come from the page's query as texts, so the store holds '7' until another
 * game opens. A second call replaces `openedPage`, and `closePage` then closes only the newer
 * page.
 */
const openRoom = (changes: Partial<RoomSpec<ImReply<RoomStatus>>> = {}) => {
  const spec: RoomSpec<ImReply<RoomStatus>> = {
    askStatus,
    applyStatus: newStatus,
    askMessages,
    overPhase: StorytellerPhase.over,
    ...changes,
  }
  let room!: ReturnType<typeof useRoomSession>
  const setup = () => {
    room = useRoomSession(spec, voice as never)
    return () => null
  }
  openedPage = mountPage({ setup }, {}, { gId: '7', zId: '6001' })
  return room
}
const closePage = () => openedPage.close()
const spectateAndMinimise = (room: ReturnType<typeof openRoom>) => {
  useGame().setBolSpectator(true)
  room.minimise()
  closePage()
}
/**
 * The answer must be set before the new id: the change of `newGameId` is what makes the session
 * send its request to join.
 */
const refuseNextGame = () => {
  submit.mockResolvedValue(outcome(500))
  useGame().setNewGameId(8)
}
/**
 * Lists the actions sent to the server in the order of the requests, e.g. `['leave', 'join']`.
 */
const moves = () => submit.mock.calls.map(([{ actionType }]) => actionType)

beforeEach(() => {
  vi.useFakeTimers()
  vi.clearAllMocks()
  // Clearing the mocks only forgets their calls. The reset also removes answers that a test has
  // set for good, such as a status, which would otherwise reach the next test.
  askStatus.mockReset()
  setActivePinia(createPinia())
  submit.mockResolvedValue(outcome(200))
  vi.spyOn($API.user, 'getCoinNum').mockResolvedValue({ ...outcome(500) } as never)
  vi.spyOn($API.game, 'gameBSpell').mockResolvedValue(outcome(200))
})
afterEach(() => {
  // The page closes while the timers are still fake. Polls and timers of a minimised room don't
  // belong to the page, so they need the separate stop below.
  closePage()
  stopBackgroundWork()
  vi.useRealTimers()
})

it('loads voice and wallet after a second if no status has arrived by then', async () => {
  // The first request never settles, so only the timer can make the room ready. The steps of 999
  // ms and 1 ms pin the limit to exactly 1000 ms.
  askStatus.mockReturnValueOnce(new Promise(() => {}))
  const { isReady } = openRoom()
  await vi.advanceTimersByTimeAsync(999)
  expect([isReady.value, voice.join.mock.calls.length]).toEqual([false, 0])
  await vi.advanceTimersByTimeAsync(1)
  expect([isReady.value, voice.join.mock.calls.length]).toEqual([true, 1])
  expect($API.user.getCoinNum).toHaveBeenCalledOnce()
})

it.each([
  [6001, false],
  [6002, true],
])(
  'an invitation to room %i stays when the player enters room 6001: %s',
  async (zroom_id, stays) => {
    const user = useUser()
    // The notice has the room's id as a number, while the page was opened with the text '6001';
    // the two must still match. The test invites both before and after the room opens, since a
    // notice can already be stored when the player enters.
    const invite = () => user.setPushNoticeConetnt({ type: 2, zroom_id } as PushNotice)
    invite()
    openRoom()
    expect(!!user.PushNoticeConetnt).toBe(stays)
    invite()
    await nextTick()
    expect(!!user.PushNoticeConetnt).toBe(stays)
    // This invitation stays: the player was removed, and can use it to return.
    useGame().setBolKickOut(1)
    invite()
    await nextTick()
    expect(!!user.PushNoticeConetnt).toBe(true)
  },
)

it('requests the old messages at once, so that later ones count as new', () => {
  openRoom()
  // No timer has advanced yet, so the request must be sent during the setup of the page and not
  // after the first interval.
  expect(askMessages).toHaveBeenCalledOnce()
})

it('shows a bullet comment from the end of a game although the next game is open', async () => {
  const game = useGame()
  // Builds a reply with one message for each id, in reverse order. Without ids the list is empty,
  // which the first request needs: it stands for the old messages, before the comment with id 10
  // is sent.
  const told = (...ids: number[]) => {
    const msg = ids.reverse().map((mId) => ({ mId, mType: 4, content: 'gg' }))
    return { code: 200, message: '', data: { msgList: { msgNum: msg.length, msg }, lastMId: 9 } }
  }
  askMessages.mockResolvedValueOnce(told() as never)
  openRoom()
  await vi.advanceTimersByTimeAsync(100)
  askMessages.mockResolvedValueOnce(told(10) as never)
  // `showLastMessages` drops its reply unless `lastGameId` is the game it asked about, so 7 has to
  // be stored as the last game here.
  game.setLastGameId(7)
  game.setNewGameId(8)
  await vi.advanceTimersByTimeAsync(100)
  expect(game.gameId).toBe(8)
  expect(game.waitDanMuList.map(({ mId }) => mId)).toEqual([10])
})

it('a minimised room keeps seat, voice and polls without its page, until the player is removed', async () => {
  const game = useGame()
  // `pausesWhenHidden` would stop the polls of a hidden page. Minimising must lift that pause, or
  // the room would never learn that the player was removed.
  openRoom({ arrow: 'minimise', pausesWhenHidden: true }).onBack()
  closePage()
  expect(moves()).toEqual([])
  expect([voice.join, voice.keepChannel].map(({ mock }) => mock.calls.length)).toEqual([1, 1])
  expect(game.gameId).toBe('7')

  const leaveChannel = vi.fn()
  game.bindEngine({ leaveChannel } as never)
  askStatus.mockClear()
  askMessages.mockClear()
  // 4000 ms at one request per 2000 ms give two requests for the status. The messages aren't
  // polled without a page.
  await vi.advanceTimersByTimeAsync(4000)
  expect([askStatus.mock.calls.length, askMessages.mock.calls.length]).toEqual([2, 0])

  // Code 440 says that the player was removed. The request that gets it is the third and last: in
  // the 10 seconds that follow, no poll may run any more.
  askStatus.mockResolvedValueOnce({ code: 440, message: '', data: 'ping' })
  await vi.advanceTimersByTimeAsync(10_000)
  expect(page.toast).toHaveBeenCalledWith('您已被踢出房间')
  expect(askStatus).toHaveBeenCalledTimes(3)
  expect([game.hangRoomBool, leaveChannel.mock.calls.length]).toEqual([false, 1])
})

it.each([
  ['closes the microphone', false, 1],
  ["leaves the microphone open during the player's turn", true, 0],
])('during a game, the back arrow %s', async (_, isTurnToSpeak, times) => {
  const room = openRoom()
  useGame().setGameStatus(3000)
  voice.isTurnToSpeak.value = isTurnToSpeak
  room.onBack()
  // `voice` is shared by all tests, and clearing the mocks doesn't touch a ref: left at true, it
  // would change what later tests see.
  voice.isTurnToSpeak.value = false
  expect([voice.close, voice.mute].map(({ mock }) => mock.calls.length)).toEqual([times, 0])
  expect(kit.switchTab).not.toHaveBeenCalled()
})

it.each([
  ['the server has removed the player between two games', 440, '您已被踢出房间'],
  ['neither the room nor the lobby knows the player', 200, '您已离开房间'],
])('the microphone of a minimised room closes if %s', async (_, code, reason) => {
  const game = useGame()
  openRoom().minimise()
  closePage()
  game.setNewGameId(8)
  // Answers by game: the old game 7 still has a status, while the next game 8 has none. So the
  // room may only close because of a reply about game 8.
  askStatus.mockImplementation((async ({ gameId }: { gameId: number }) =>
    gameId === 8 ? { code, message: '', data: 'ping' } : someStatus) as never)
  // In the row with 440, the running poll finds out by itself within 2000 ms. In the row with 200,
  // the reply is merely empty, and the explicit check has to decide.
  await (code === 200 ? checkMinimisedRoom() : vi.advanceTimersByTimeAsync(2000))
  await nextTick()
  expect(page.toast.mock.calls).toEqual([[reason]])
  expect([game.inGame, closeMicrophone.mock.calls.length]).toEqual([false, 1])
})

it('polls the next game of a minimised room often enough in a hidden tab', async () => {
  hideTab()
  openRoom().minimise()
  closePage()
  await vi.advanceTimersByTimeAsync(10_000)
  askStatus.mockClear()
  useGame().setNewGameId(8)
  await vi.advanceTimersByTimeAsync(60_000)
  // Restores the globals before the assertions: if one of them failed first, the later tests would
  // run with the stubs.
  vi.unstubAllGlobals()
  const asked = askStatus.mock.calls as unknown as [{ gameId: number }][]
  // 60 seconds allow about 30 requests at one per 2000 ms. The lower bound of 20 leaves room for
  // the change of game, but fails if the polls are slowed down much.
  expect(asked.filter(([{ gameId }]) => gameId === 8).length).toBeGreaterThan(20)
})

it.each([
  ['is lost', () => Promise.reject('lost')],
  ['is an error', async () => ({ code: 500, message: '', data: {} })],
  ['has a status', async () => someStatus],
])('a room stays minimised if the reply to its check %s', async (_, answer) => {
  openRoom().minimise()
  closePage()
  // None of the three replies proves that the player is out, so the room has to survive each. Only
  // an empty reply, 'ping' with code 200, would count against the player.
  askStatus.mockImplementation(answer as never)
  await checkMinimisedRoom()
  expect([useGame().inGame, closeMicrophone.mock.calls.length]).toEqual([true, 0])
})

it.each([
  [
    "is out if the room's next reply has no status",
    { code: 200, message: '', data: 'ping' } as const,
    true,
  ],
  ["stays if the room's next reply has a status", someStatus, false],
])('a player who leaves a minimised room and gets no reply %s', async (_, status, isOut) => {
  openRoom().minimise()
  closePage()
  // Only the request to leave is lost. Whether the server has handled it can't be known from that,
  // so the following status decides: no status means that the player is out, a status means that
  // the seat is still there.
  submit.mockRejectedValueOnce('lost')
  askStatus.mockResolvedValue(status)
  expect(await leaveMinimisedRoom()).toBe(isOut)
  expect([useGame().inGame, closeMicrophone.mock.calls.length]).toEqual([!isOut, Number(isOut)])
})

it('shows the result of a game that ended in a minimised room, unless the next game runs', async () => {
  const game = useGame()
  const comeBack = async (phase: number) => {
    openRoom().minimise()
    closePage()
    game.setGameOverRes(result(7))
    // Sets the phase while the first request runs. On its return, the page therefore can't know at
    // once whether the next game is running, and must decide about the stored result after this
    // reply: 3000 drops it, 1000 keeps it.
    askStatus.mockImplementationOnce(async () => {
      game.setGameStatus(phase)
      return someStatus
    })
    openRoom()
    await vi.advanceTimersByTimeAsync(100)
    return game.gameOverRes
  }
  expect(await comeBack(3000)).toBeNull()
  expect(await comeBack(1000)).toEqual(result(7))
})

it('also shows a result that arrives while the player returns to the minimised room', async () => {
  const game = useGame()
  openRoom().minimise()
  closePage()
  askStatus.mockImplementationOnce(async () => {
    // The result is stored after the new page has opened but before its first status is applied,
    // so a decision made only on opening would miss it.
    game.setGameOverRes(result(7))
    return someStatus
  })
  openRoom()
  await vi.advanceTimersByTimeAsync(100)
  expect(game.gameOverRes).toEqual(result(7))
})

it('until a minimised room is closed, the screen stays on, and links and updates wait', async () => {
  const game = useGame()
  openRoom().minimise()
  closePage()
  game.setHangingRoom({ gId: 7 })
  // `lastCall` is the list of arguments of the latest call, so `[true]` means that the screen was
  // last told to stay on. `inGame` must stay true without a page, since other code can tell from
  // it that a room is still in use.
  expect([game.inGame, kit.keepAwake.mock.lastCall]).toEqual([true, [true]])
  expect(closeMicrophone).not.toHaveBeenCalled()
  await leaveMinimisedRoom()
  expect(closeMicrophone).toHaveBeenCalledOnce()
  expect([game.inGame, kit.keepAwake.mock.lastCall]).toEqual([false, [false]])
})

it.each([
  ['an open', false],
  ['a minimised', true],
])(
  '%s room closes the microphone if the player is away for long, even if the phone sleeps',
  async (_, isMinimised) => {
    const room = openRoom({ closeMicrophoneAfter: 15_000 })
    if (isMinimised) {
      room.minimise()
      closePage()
    }
    await vi.advanceTimersByTimeAsync(60_000)
    // Returns the calls of `voice.close` since the test began, not just those of this absence:
    // hence the expected 0, 1, 1, 2. The 60 seconds after the return would reveal a timer that was
    // left running: after 14 seconds away, it would fire one second later.
    const away = async (pass: () => unknown) => {
      void setForeground(false)
      await nextTick()
      await pass()
      void setForeground(true)
      await vi.advanceTimersByTimeAsync(60_000)
      return voice.close.mock.calls.length
    }
    const runs = (ms: number) => () => vi.advanceTimersByTimeAsync(ms)
    // Moves the clock without running any timer, as when a phone sleeps. The session can notice
    // such an absence only by comparing times on the return.
    const sleeps = (ms: number) => () => vi.setSystemTime(Date.now() + ms)
    expect(await away(runs(14_000))).toBe(0)
    expect(await away(runs(15_000))).toBe(1)
    expect(await away(sleeps(14_000))).toBe(1)
    expect(await away(sleeps(15_000))).toBe(2)
  },
)

it('in a minimised room, another microphone opens when the headset is unplugged', async () => {
  const lose: (() => void)[] = []
  useGame().bindEngine({
    addListener: (name: string, listener: () => void) => {
      // Keeps just the listeners for a lost microphone. The function that is returned empties the
      // list, so the list also shows at the end whether the session has removed its listener.
      if (name === 'MicrophoneLost') lose.push(listener)
      return () => lose.splice(0)
    },
    leaveChannel() {},
  } as never)
  openRoom().minimise()
  closePage()
  // Forgets calls from opening and minimising the room, so that the count below is only about the
  // lost microphone.
  voice.renew.mockClear()
  lose.forEach((listener) => listener())
  expect(voice.renew).toHaveBeenCalledOnce()
  closeMinimisedRoom()
  expect(lose).toEqual([])
})

it.each([
  ['arrives', async () => outcome(200)],
  ['is lost', () => Promise.reject('lost')],
])(
  'a room page that opens before the reply to leaving the minimised room %s stays open',
  async (_, answer) => {
    openRoom().minimise()
    closePage()
    submit.mockImplementationOnce(answer)
    askStatus.mockResolvedValue({ code: 200, message: '', data: 'ping' })
    const left = leaveMinimisedRoom()
    // The new page opens while the request to leave is still pending. Its reply, or the empty
    // status after it, is about the minimised room and must not close this page.
    openRoom()
    await left
    askStatus.mockClear()
    await vi.advanceTimersByTimeAsync(2000)
    // Exactly one request in 2000 ms also shows that a single poll is running: if the minimised
    // room still had its own, there would be two.
    expect([useGame().inGame, askStatus.mock.calls.length]).toEqual([true, 1])
    expect(page.toast).not.toHaveBeenCalled()
  },
)

it.each([
  [
    'minimises a party and closes the microphone if the player has a seat',
    true,
    false,
    false,
    true,
  ],
  ['closes a party for a spectator', true, false, true, false],
  ['closes a party for a spectator who has just entered', true, true, undefined, false],
  ['closes any other room that waits for players', false, false, false, false],
])('going back %s', (_, keepsSeat, enteredAsSpectator, watches, isMinimised) => {
  const game = useGame()
  game.setBolSpectator(enteredAsSpectator)
  openRoom({ keepsSeat })
  // If `watches` is undefined, no phase has been stored yet: the session can only go by the
  // spectator flag that was set before the page opened.
  if (watches !== undefined) {
    game.setGameStatus(1000)
    game.setBolSpectator(watches)
  }
  expect([pressBack('backbutton'), game.hangRoomBool]).toEqual([isMinimised, isMinimised])
  expect(voice.close).toHaveBeenCalledTimes(Number(isMinimised))
})

it.each([
  ['was removed', () => useGame().setBolKickOut(1)],
  ['is leaving', (room: ReturnType<typeof openRoom>) => void room.leave()],
])("a player who %s can't minimise the room", (_, go) => {
  const room = openRoom()
  // The reply never comes, so in the second row the player is still leaving when `minimise` is
  // called.
  submit.mockReturnValueOnce(new Promise(() => {}))
  go(room)
  room.minimise()
  expect(useGame().hangRoomBool).toBe(false)
})

it.each([
  ['its next game', 0, 8, ['leave', 'join'], 0],
  ['another room type', 3, '', ['leave'], 1],
])(
  'a player who is leaving follows the room into %s only if the server refuses',
  async (_, zType, nextGId, steps, pages) => {
    const room = openRoom({ arrow: 'leave', typePages: { 3: '/cards' } })
    let answer: (reply: ApiReply) => void = () => {}
    // Holds back the reply to leaving, so that the test can look at the state before and after it.
    // Later actions, such as joining, are accepted at once.
    submit.mockReset().mockReturnValueOnce(new Promise((resolve) => (answer = resolve)))
    submit.mockResolvedValue(outcome(200))
    room.onBack()
    askStatus.mockResolvedValue(statusOf({ status: 1000 }, { zType }))
    void room.refreshStatus()
    useGame().setNewGameId(nextGId)
    await vi.advanceTimersByTimeAsync(100)
    // The next game or the new type is already known, but only 'leave' was sent and no page was
    // opened: following the room now would undo the player's wish to leave.
    expect([moves(), kit.redirectTo.mock.calls]).toEqual([['leave'], []])
    // The refusal ends the leaving. The value that `useNextGame` watches changes to 8 at that
    // moment, so the request to join follows within 100 ms instead of after `retryDelay`.
    answer(outcome(451))
    await vi.advanceTimersByTimeAsync(100)
    expect([moves(), kit.redirectTo.mock.calls.length]).toEqual([steps, pages])
  },
)

it.each([
  ['is lost', () => Promise.reject('lost'), 100],
  ['is still pending', () => new Promise<never>(() => {}), 2000],
])(
  'opens the home tab with the next empty status, although the reply to leaving %s',
  async (_, answer, wait) => {
    const room = openRoom({ arrow: 'leave' })
    await vi.advanceTimersByTimeAsync(2000)
    expect(kit.switchTab).not.toHaveBeenCalled()
    submit.mockReset().mockImplementation(answer)
    room.onBack()
    // 100 ms are too short for the next regular poll, so after a lost reply the status must be
    // requested at once. While the reply is pending, the regular poll within 2000 ms has to do.
    await vi.advanceTimersByTimeAsync(wait)
    expect(kit.switchTab).toHaveBeenCalledOnce()
  },
)

it.each([
  ["doesn't ask to leave again if the server has agreed", 200, 1],
  ['asks to leave again if the server has refused', 451, 2],
])('a room page that closes %s', async (_, errno, times) => {
  const room = openRoom({ arrow: 'leave' })
  // Only the first request gets this answer; a second one would be accepted. After an agreement
  // there is no seat left to give up, so closing the page sends nothing more.
  submit.mockResolvedValueOnce(outcome(errno))
  room.onBack()
  await vi.advanceTimersByTimeAsync(100)
  closePage()
  expect(moves()).toEqual(Array(times).fill('leave'))
})

it.each([
  ['changes its type', () => useGame().setZType(3), kit.redirectTo],
  ['removes the player', () => useGame().setBolKickOut(1), kit.switchTab],
])(
  'if a room %s while the app is hidden, its page keeps polling, and navigates when it is shown again',
  async (_, change, open) => {
    // One status with the player in the room is needed first. Without it, the empty replies that
    // follow would open the home tab and spoil the second row.
    askStatus.mockResolvedValueOnce(someStatus)
    openRoom({ typePages: { 3: '/cards' } })
    await vi.advanceTimersByTimeAsync(0)
    void setForeground(false)
    change()
    await vi.advanceTimersByTimeAsync(10_000)
    expect(open).not.toHaveBeenCalled()
    // At one request per 2000 ms, a poll that goes on sends about five in this time. A pause would
    // leave only the first.
    expect(askStatus.mock.calls.length).toBeGreaterThan(4)
    void setForeground(true)
    await vi.advanceTimersByTimeAsync(1500)
    expect(open).toHaveBeenCalledOnce()
  },
)

/**
 * A status of a game in a room of type 3, the type for which the tests register the page '/cards'.
 */
const otherKind = (gId: number, status = 1000) => statusOf({ gId, status }, { zType: 3 })

it.each([
  ['when the last result is closed', 1000],
  ['at once if that game begins', 3000],
])('after a change of the room type, opens the page of the next game %s', async (_, phase) => {
  const game = useGame()
  openRoom({ typePages: { 3: '/cards' } })
  // The player was away, so the new room type and the next game arrive at the same time.
  let join: (reply: ApiReply) => void = () => {}
  // Holds back the reply to joining game 8. Until it arrives the player is between two games, and
  // the new type alone must not open the other page.
  submit.mockReturnValueOnce(new Promise((resolve) => (join = resolve)))
  game.setZType(3)
  game.setNewGameId(8)
  await vi.advanceTimersByTimeAsync(4000)
  expect(kit.redirectTo).not.toHaveBeenCalled()
  game.setGameOverRes(result(7))
  askStatus.mockResolvedValue(otherKind(8, phase))
  join(outcome(200))
  await vi.advanceTimersByTimeAsync(2000)
  // In phase 1000 the next game is still waiting for players, so the open result holds the page
  // back. In phase 3000 it has begun, and the page changes without waiting for the player.
  expect(kit.redirectTo).toHaveBeenCalledTimes(phase === 1000 ? 0 : 1)
  game.setGameOverRes(null)
  await nextTick()
  // The address has game 8, not the game 7 with which the page was opened: the page is chosen by
  // the type, but the id must be that of the game just joined.
  expect(kit.redirectTo.mock.calls).toEqual([['/cards?gId=8&zId=6001']])
})

it.each([
  [0, 'join'],
  [1, 'spectate'],
])(
  'after a missed game of another room type, enters the next game: bolSpectator %i, %s',
  async (bolSpectator, action) => {
    const game = useGame()
    // The flag comes in the same reply as the next id. It has to be in the store before the
    // request to join is sent, because `useNextGame` picks 'spectate' or its own action at that
    // moment.
    const ended = { nextGId: 8, bolSpectator }
    askStatus.mockResolvedValue(statusOf({ status: 8000 }, { zType: 0 }, ended))
    openRoom({ typePages: { 3: '/cards' }, overPhase: 19_000 })
    await vi.advanceTimersByTimeAsync(100)
    expect([game.gameId, moves()]).toEqual([8, [action]])
  },
)

it.each([
  ['Tolvane', flagship.session, 2, 'gameC/gameC'],
  ['Lancelot', lancelot.session, 0, 'game/game'],
  ['Lancelot', lancelot.session, 2, 'gameC/gameC'],
  ['Ostravel', autoStorytellerRoom, 0, 'game/game'],
])(
  'from an open result in %s, follows a room that changes its type twice',
  async (_, room, zType, path) => {
    const game = useGame()
    openRoom({ typePages: room.typePages })
    game.setGameOverRes(result(7))
    // The room passes through type 3 while the result is open. A redirect planned for type 3 must
    // not survive: closing the result opens only the page of the last type.
    for (const kind of [3, zType]) {
      askStatus.mockResolvedValue(statusOf({ status: 1000 }, { zType: kind }))
      await vi.advanceTimersByTimeAsync(2000)
    }
    game.setGameOverRes(null)
    await nextTick()
    expect(kit.redirectTo.mock.calls).toEqual([[`/pages/affair/${path}?gId=7&zId=6001`]])
  },
)

it.each([
  ["ignores the status of another type's game", { status: 2000 }, 0],
  ['still shows the result of its own game', { status: 19_000 }, 8],
])('if the room type changes while the phone sleeps, the page %s', async (_, now, nextGId) => {
  // Replaces the handler by a bare mock, so nothing but the session itself can react to the type
  // and the phase in the reply.
  const applyStatus = vi.fn()
  askStatus.mockResolvedValue(statusOf(now, { zType: 3 }, { nextGId }))
  openRoom({ typePages: { 3: '/cards' }, overPhase: 19_000, applyStatus })
  await vi.advanceTimersByTimeAsync(100)
  // `nextGId` also tells the rows apart: 0 is the row of the foreign game, whose status is skipped
  // and whose page opens at once. In the other row, phase 19 000 equals `overPhase`, so the status
  // is applied and the page stays for the result.
  expect(applyStatus).toHaveBeenCalledTimes(nextGId ? 1 : 0)
  expect(kit.redirectTo).toHaveBeenCalledTimes(nextGId ? 0 : 1)
})

it('shows the result before it follows the room type, even after a missed game of another type', async () => {
  const game = useGame()
  // Stores the type and the result of game 8 as soon as the session passes on a status. So the
  // result is there before the page could follow type 3.
  const applyStatus = () => {
    game.setZType(3)
    game.setGameOverRes(result(8))
  }
  openRoom({ typePages: { 3: '/cards' }, overPhase: 19_000, applyStatus })
  void setForeground(false)
  // While the app is hidden, a game of type 3 runs, and then one of type 0 that names game 8 as
  // the next. The session has to move on to game 8 without following type 3 in between.
  const missed = [
    statusOf({ status: 2000 }, { zType: 3 }),
    statusOf({ status: 8000 }, { zType: 0 }, { nextGId: 8 }),
  ]
  for (const status of missed) {
    askStatus.mockResolvedValue(status)
    await vi.advanceTimersByTimeAsync(2000)
  }
  void setForeground(true)
  // The room has type 3 again, but game 8 was over in phase 19 000, the `overPhase` of this page.
  // So its result still belongs here and has to be closed before the redirect.
  askStatus.mockResolvedValue(statusOf({ gId: 8, status: 19_000 }, { zType: 3 }, { nextGId: 9 }))
  await vi.advanceTimersByTimeAsync(2000)
  expect(kit.redirectTo).not.toHaveBeenCalled()
  game.setGameOverRes(null)
  await nextTick()
  expect(kit.redirectTo).toHaveBeenCalledOnce()
})

it('opens the page of the new room type once, even if the type changes again while it loads', async () => {
  openRoom({ typePages: { 3: '/cards' } })
  // The redirect never settles, so the session stays in the state of following. The second change
  // to type 3 must not start another one.
  kit.redirectTo.mockReturnValueOnce(new Promise(() => {}))
  for (const zType of [3, 0, 3]) {
    useGame().setZType(zType)
    // Vue runs watchers in batches. Without this wait, the changes 3, 0, 3 would reach them as a
    // single change to 3, and the test would prove nothing.
    await nextTick()
  }
  expect(kit.redirectTo).toHaveBeenCalledOnce()
})

it('a running game goes on if the server sends "0" as the id of the next one', async () => {
  // The text '0' is truthy in JavaScript, unlike the number 0. A plain check for a value would
  // take it for the id of a next game and leave the running one.
  askStatus.mockResolvedValue(statusOf({ status: 3000 }, { zType: 0 }, { nextGId: '0' }))
  openRoom({ overPhase: 19_000 })
  await vi.advanceTimersByTimeAsync(100)
  expect([useGame().gameId, moves()]).toEqual(['7', []])
})

it('keeps the page if the room type is changed back before the result is closed', async () => {
  const game = useGame()
  openRoom({ typePages: { 3: '/cards' } })
  game.setGameOverRes(result(7))
  game.setZType(3)
  // The next poll sets the type back to 0, which has no entry in `typePages`. When the result
  // closes, the type must be looked up again instead of using the one that was seen first.
  askStatus.mockResolvedValue(statusOf({}, { zType: 0 }))
  await vi.advanceTimersByTimeAsync(2000)
  game.setGameOverRes(null)
  await vi.advanceTimersByTimeAsync(2000)
  expect(kit.redirectTo).not.toHaveBeenCalled()
})

it.each([
  ['refused by the next game', 0, '游戏已经开始，无法加入'],
  ['removed from the room', 2, '因长时间离线，您已离开房间'],
] as const)(
  'shows the result before the reason why the player is out: %s',
  async (_, kick, reason) => {
    const game = useGame()
    askStatus.mockResolvedValueOnce(someStatus)
    openRoom()
    await vi.advanceTimersByTimeAsync(0)
    game.setGameOverRes(result(7))
    const error = { errno: 500, errmsg: '', usermsg: '游戏已经开始，无法加入' }
    submit.mockResolvedValue({ error })
    game.setNewGameId(8)
    await nextTick()
    game.setBolKickOut(kick)
    // Long enough for the refusals to run out: the fourth one ends the attempts, after three waits
    // of 2000 ms. The reason is then known but has to wait behind the open result.
    await vi.advanceTimersByTimeAsync(20_000)
    expect([page.toast.mock.calls, kit.switchTab.mock.calls]).toEqual([[], []])
    game.setGameOverRes(null)
    await vi.advanceTimersByTimeAsync(1500)
    // Just one reason is shown. In the row with `kick` 2, it is the one about the removal and not
    // the text of the refused request.
    expect([page.toast.mock.calls, kit.switchTab.mock.calls.length]).toEqual([[[reason]], 1])
  },
)

it.each(['minimise', 'leave', 'home'] as const)(
  'for a player who is out, the back arrow "%s" opens the home tab without the result',
  async (arrow) => {
    const game = useGame()
    askStatus.mockResolvedValueOnce(someStatus)
    const room = openRoom({ arrow })
    await vi.advanceTimersByTimeAsync(0)
    // The session now expects a result for game 7 that never arrives. Going back must not wait for
    // it.
    game.setAwaitedResult(7)
    submit.mockResolvedValue(outcome(500))
    game.setNewGameId(8)
    await vi.advanceTimersByTimeAsync(10_000)
    // From here on no request is answered, so the home tab must open without a reply to leaving.
    submit.mockReturnValue(new Promise(() => {}))
    room.onBack()
    await nextTick()
    expect([kit.switchTab.mock.calls.length, game.hangRoomBool]).toEqual([1, false])
    expect(page.toast.mock.calls).toEqual([['游戏链接异常，请重新连接']])
  },
)

it('a player who was removed between two games can still join the next one', async () => {
  const game = useGame()
  openRoom()
  // The first request to join is lost, so a retry is planned for 2000 ms later. The removal falls
  // into that gap. A lost reply is no refusal, so the retry still runs; once accepted, it sets
  // `bolKickOut` back to 0.
  submit.mockRejectedValueOnce('lost')
  game.setNewGameId(8)
  await nextTick()
  game.setBolKickOut(2)
  await vi.advanceTimersByTimeAsync(5000)
  expect([game.bolKickOut, page.toast.mock.calls]).toEqual([0, []])
})

it.each([
  ['stays if a game is running', 451, false],
  ['is out if the server no longer knows the player', 500, true],
])('a player who asks to leave %s: error %i', async (_, errno, isOut) => {
  submit.mockResolvedValue(outcome(errno))
  // The status shows the player in the room in both rows, so the number of the error alone must
  // make the difference.
  askStatus.mockResolvedValue(someStatus)
  const room = openRoom({ arrow: 'leave' })
  room.onBack()
  await vi.advanceTimersByTimeAsync(100)
  expect(kit.switchTab).toHaveBeenCalledTimes(Number(isOut))
  closePage()
  openRoom().minimise()
  // Repeats the check for a minimised room, which leaves through `leaveMinimisedRoom`: both ways
  // out have to read the same error alike.
  useGame().setHangingRoom({ gId: 7 })
  expect(await leaveMinimisedRoom()).toBe(isOut)
  expect(useGame().inGame).toBe(!isOut)
})

it.each([
  ['the player leaves', {}, 'leave'],
  ['the seat is kept', { keepsSeat: true }, undefined],
])('when the page closes, %s', (_, changes, action) => {
  openRoom(changes)
  closePage()
  // If nothing was sent, the list is empty and its first entry is undefined, which is what the row
  // with a kept seat expects.
  expect(moves()[0]).toBe(action)
})

it('polls pause while the page is hidden, at most for the time in `pausesWhenHidden`', async () => {
  openRoom({ pausesWhenHidden: 3000 })
  openedPage.hide()
  askStatus.mockClear()
  // Without the pause, a request would be sent after 2000 ms. One more millisecond reaches the
  // limit of 3000 ms, where `resumeTimer` restarts the polls and they ask at once.
  await vi.advanceTimersByTimeAsync(2999)
  expect(askStatus).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1)
  expect(askStatus).toHaveBeenCalledOnce()
})

it.each([
  ['the home tab opens for a player who was never in the room', () => {}, 1],
  [
    'a player whom a status has shown in the room stays, despite empty replies',
    () => askStatus.mockResolvedValueOnce(someStatus),
    0,
  ],
  [
    'a player stays if the server only returns errors',
    () => askStatus.mockResolvedValue({ code: 500, message: '' } as never),
    0,
  ],
])('%s', async (_, prepare, timesHome) => {
  prepare()
  openRoom()
  await vi.advanceTimersByTimeAsync(20_000)
  expect(kit.switchTab).toHaveBeenCalledTimes(timesHome)
})

it.each([
  ['take the player out of an automatic storyteller room', autoStorytellerRoom, 60_000, 1],
  ['take the player out even if the clock was set back', autoStorytellerRoom, -600_000, 1],
  ['mean nothing in other rooms', flagship.session, 60_000, 0],
])('empty replies for more than a minute %s', async (_, room, clock, timesHome) => {
  askStatus.mockResolvedValueOnce(someStatus)
  openRoom({ emptyRepliesMeanOut: room.emptyRepliesMeanOut })
  await vi.advanceTimersByTimeAsync(50_000)
  expect(kit.switchTab).not.toHaveBeenCalled()
  // Moves only the clock. Together, the timers run for 70 seconds, more than a minute, so the
  // second row needs a measure that doesn't shrink when the clock jumps back by ten minutes.
  vi.setSystemTime(Date.now() + clock)
  await vi.advanceTimersByTimeAsync(20_000)
  // Keeps the text if the home tab is expected and gives an empty list if not: `slice(0, 1)` or
  // `slice(0, 0)`.
  const told = ['因长时间离线，您已离开房间'].slice(0, timesHome)
  expect(page.toast.mock.calls.flat()).toEqual(told)
  expect(kit.switchTab).toHaveBeenCalledTimes(timesHome)
})

it.each([
  ['is dropped if it leads to this room', 6001, someStatus, () => {}, ''],
  ['stays if it leads to another room', 6002, someStatus, () => {}, 6002],
  ['stays if the player has lost the seat', 6001, undefined, () => {}, 6001],
  ['stays if the next game refuses the player', 6001, someStatus, refuseNextGame, 6001],
  ['stays if the player was removed', 6001, someStatus, () => useGame().setBolKickOut(2), 6001],
  ['stays if the player watches the minimised room', 6001, someStatus, spectateAndMinimise, 6001],
])('a link that is tapped while a room is open %s', async (_, link, status, prepare, left) => {
  const room = openRoom()
  await vi.advanceTimersByTimeAsync(100)
  prepare(room)
  restoreLink(link)
  // Set after the tap, so it is a status received later that confirms the seat and drops the link.
  // Without one, the link has to stay, since the player may need it to return.
  if (status) askStatus.mockResolvedValue(status)
  await vi.advanceTimersByTimeAsync(2000)
  expect(linkedRoom()).toBe(left)
})

it('keeps trying to join the next game without a connection; only refusals end that', async () => {
  const game = useGame()
  askStatus.mockResolvedValueOnce(someStatus)
  openRoom({ join: { actionType: 'ostraveljoin' } })
  await vi.advanceTimersByTimeAsync(0)
  game.setNewGameId(8)
  await vi.advanceTimersByTimeAsync(0)
  expect(kit.setQuery.mock.calls).toEqual([[{ gId: '8' }]])
  kit.setQuery.mockClear()
  // `join` turns the failed request into a missing reply, which doesn't raise the number of
  // refusals. So the attempts go on every 2000 ms for as long as the connection is gone.
  submit.mockRejectedValue({ errMsg: 'request:fail' })
  game.setNewGameId(9)
  await vi.advanceTimersByTimeAsync(20_000)
  expect(new Set(moves())).toEqual(new Set(['ostraveljoin']))
  // The address keeps the last game that was joined, so that a reload opens that game.
  expect(kit.setQuery).not.toHaveBeenCalled()
  expect(kit.switchTab).not.toHaveBeenCalled()

  submit.mockClear()
  submit.mockResolvedValue(outcome(500))
  await vi.advanceTimersByTimeAsync(20_000)
  // The count starts at 0, as lost replies added nothing. Refusals 1, 2 and 3 don't exceed
  // `maxRefusals`, so each plans a retry; the fourth does exceed it and ends the attempts.
  expect(moves()).toHaveLength(4)
  expect(page.toast).toHaveBeenCalledWith('游戏链接异常，请重新连接')
  expect(kit.switchTab).toHaveBeenCalledOnce()
})

it('requests a result until it arrives, and shows it once and only in its own room', async () => {
  const game = useGame()
  game.setGameId(7)
  const ask = vi.fn(async () => ({ code: 200, message: '', data: result(7) }))
  // Two lost replies and then the result make three requests. The store moves on to game 8
  // meanwhile, which must not stop the requests for the result of game 7.
  ask.mockRejectedValueOnce('lost').mockRejectedValueOnce('lost')
  handleNextGameId(8, ask, handleResultOnce)
  game.setGameId(8)
  await vi.advanceTimersByTimeAsync(10_000)
  expect(ask).toHaveBeenCalledTimes(3)
  expect(game.gameOverRes?.gameResult).toBe(1)

  game.setGameOverRes(null)
  handleResultOnce(result(7))
  handleResultOnce(result(5))
  expect(game.gameOverRes).toBeNull()
  // Game 7 was handled twice but its medal is listed once. The result of game 5 isn't shown, yet
  // its medal is kept.
  expect(game.waitMedalArr.map(({ id }) => id)).toEqual([7, 5])
})

it('closes the last result when the next game begins', async () => {
  const game = useGame()
  openRoom()
  game.setGameOverRes(result(7))
  // Phase 1000 still waits for players, so the result may stay open. The change to 1500 counts as
  // the beginning of the game and closes it.
  game.setGameStatus(1000)
  await nextTick()
  expect(game.gameOverRes).not.toBeNull()
  game.setGameStatus(1500)
  await nextTick()
  expect(game.gameOverRes).toBeNull()
})

it('a result stays open when the next game opens, although the old phase is still stored', async () => {
  const game = useGame()
  openRoom({ overPhase: 19_000 })
  game.setStart(true)
  // 18 000 lies below `overPhase`, so it looks like the phase of a running game. When the id
  // changes to 8, this leftover must not be taken for a next game that has begun, or the result
  // would close.
  game.setGameStatus(18_000)
  await nextTick()
  handleResultOnce(result(7))
  game.setStart(false)
  game.setNewGameId(8)
  await vi.advanceTimersByTimeAsync(500)
  expect([game.gameId, game.gameOverRes?.gameResult]).toEqual([8, 1])
})

it.each([
  ['runs', 7000, true],
  ['gets its roles', 3000, false],
])("a result that arrives while the next game %s isn't shown", async (_, phase, isStart) => {
  const game = useGame()
  openRoom()
  // Game 6 is now the last game and 7, with which the page was opened, the current one. Only a
  // result of game 6 comes too late.
  game.setLastGameId(6)
  game.setGameStatus(phase)
  game.setStart(isStart)
  await nextTick()
  const shown = async (gId: number) => {
    handleResultOnce(result(gId))
    await nextTick()
    return !!game.gameOverRes
  }
  // The calls run in this order. The result of the current game 7 is shown; after that of game 6,
  // no result is open any more.
  expect([await shown(7), await shown(6)]).toEqual([true, false])
})
