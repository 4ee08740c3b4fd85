/*
 * Runs whole sessions against fake sockets, a fake HTTP function and a fake clock, to check what a
 * player sees when connections break, accounts change or replies come late. `signIn` takes the
 * app's own path: it ends the old session, stores the account and connects. Each connection then
 * lands in `sockets`, where a test plays the server by calling the socket's handlers or `push`.
 * Storage and stores are real, so tests can also act as another tab by changing storage directly.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import { syncStatus } from '@/account/accountStatus'
import { $API } from '@/api'
import { getChatList } from '@/chat/chatList'
import { type SocketTask, type VoiceEngine, storage } from '@/kit'
import { setForeground } from '@/kit/pages'
import type { MedalNoticeItem } from '@/records'
import { useDialogue, useGame, useUser } from '@/store'
import { startPoll } from '@/server/poll'
import { connections } from '@/server/webSocket'
import { endPreviousSession, startSession } from './session'
import { deleteAccount, endSession, forgetAccount } from './signOut'

/**
 * `vi.mock` is moved above the imports, so the functions that its factory uses must be created
 * with `vi.hoisted` to exist by then.
 */
const kit = vi.hoisted(() => ({
  networkType: vi.fn(),
  openSocket: vi.fn(),
  pageStack: vi.fn((): string[] => []),
  reLaunch: vi.fn(),
  restartApp: vi.fn(),
  showWaiting: vi.fn(),
  toast: vi.fn(),
  setTabBadge: vi.fn(),
}))
const http = vi.hoisted(() => vi.fn())
// Everything else in the kit stays real, including `storage`, which the tests share with the code
// they run.
vi.mock('@/kit', async (original) => ({ ...(await original<object>()), ...kit, http }))

/**
 * The handlers `onOpen`, `onMessage` and `onError` are not set here: the code that opens the
 * socket assigns them, and the tests call them.
 */
interface FakeSocket extends SocketTask {
  readonly url: string
  readonly sent: string[]
  isOpen: boolean
}

let sockets: FakeSocket[]

/**
 * A socket counts as open from its creation until the app closes it, even if `onOpen` has not been
 * called.
 */
const openSockets = () => sockets.filter((socket) => socket.isOpen)
/**
 * Goes to the newest socket even if that one is closed, so a test can deliver a push that arrives
 * late.
 */
const push = (frame: object) => sockets.at(-1)!.onMessage?.(JSON.stringify(frame))
/**
 * The order matters: `endPreviousSession` forgets the account that is in storage, so it would
 * erase the new one if it ran later. The profile is stored before connecting, so that pushes are
 * applied at once instead of being queued. Watchers of the profile still run only at the next
 * tick, which is why some tests await `nextTick`.
 */
const signIn = (uid: string, tolvaneId = 5) => {
  endPreviousSession()
  storage.set('uid', uid)
  storage.set('userInfo', { userBase: { tolvaneId } } as never)
  storage.set('deviceId', 'phone')
  startSession()
}

beforeEach(() => {
  vi.useFakeTimers()
  setActivePinia(createPinia())
  storage.clear()
  sockets = []
  kit.openSocket.mockImplementation((url: string) => {
    const socket: FakeSocket = {
      url,
      sent: [],
      isOpen: true,
      send: (text) => void socket.sent.push(text),
      close: () => void (socket.isOpen = false),
    }
    sockets.push(socket)
    return socket
  })
  http.mockResolvedValue({ status: 200, headers: {}, body: { code: 200, data: [] } })
})

// The session lives in modules and would outlast the test. End it while the fake clock that holds
// its timers is still installed.
afterEach(() => {
  endSession()
  vi.useRealTimers()
  vi.clearAllMocks()
})

it('sends heartbeats, and does not mistake another push for the reply to one', () => {
  signIn('me')
  expect(sockets[0].url).toMatch(/\?uId=me&appSource=1$/)
  sockets[0].onOpen?.()
  vi.advanceTimersByTime(6000)
  expect(JSON.parse(sockets[0].sent[0])).toEqual({
    type: 'heart',
    msg: '心跳检测',
    event: 'heartbeat',
    content: 'ping',
    deviceId: 'phone',
  })
  // The first heartbeat went out at 6 s and its reply comes at 11 s. The next one is due 6 s after
  // the reply, at 17 s, so at 16.999 s still only one has been sent.
  vi.advanceTimersByTime(5000)
  push({ event: 'heartbeat', code: 200 })
  vi.advanceTimersByTime(5999)
  expect(sockets[0].sent).toHaveLength(1)
  vi.advanceTimersByTime(1)
  // This push arrives while the second heartbeat waits for its reply. If it counted as the reply,
  // the socket would still be open at 23 s.
  push({ event: 'LoginNotice', code: 200, content: [] })
  vi.advanceTimersByTime(6000)
  expect(openSockets()).toEqual([])
})

it('replaces a connection that was lost without an error, and one that never opened', () => {
  signIn('me')
  sockets[0].onOpen?.()
  // The heartbeat sent at 6 s gets no reply, so the socket is closed by 12 s. Its replacement
  // comes 2 s later: at 13.999 s no socket is open, at 14 s the second one is.
  vi.advanceTimersByTime(12_000 + 1999)
  expect(openSockets()).toEqual([])
  vi.advanceTimersByTime(1)
  for (const attempt of [2, 3, 4]) {
    expect(sockets).toHaveLength(attempt)
    expect(openSockets()).toEqual([sockets.at(-1)])
    // Sockets 2, 3 and 4 fail in turn, and 8 s is enough for each successor to open. The loop
    // therefore ends with a fifth socket, which the next step leaves hanging until a sixth
    // replaces it.
    sockets.at(-1)!.onError?.()
    vi.advanceTimersByTime(8000)
  }
  // The network drops the handshake: the socket neither opens nor fails.
  vi.advanceTimersByTime(15_000 + 2000)
  expect(sockets).toHaveLength(6)
})

it('replaces a connection of the last day when the player returns, to get the new notices', async () => {
  const comeBack = async (time: string) => {
    await setForeground(false)
    // This moves the date without firing timers, so no heartbeat runs out meanwhile and a new
    // socket can only come from the player's return.
    vi.setSystemTime(time)
    await setForeground(true)
    return sockets.length
  }
  vi.setSystemTime('2027-01-02T12:00:00Z')
  signIn('me')
  sockets[0].onOpen?.()
  // The day changes at 16:00 UTC, which is midnight in UTC+8. One second earlier, the old
  // connection is kept.
  expect(await comeBack('2027-01-02T15:59:59Z')).toBe(1)
  expect(await comeBack('2027-01-02T16:00:00Z')).toBe(2)
})

it.each([
  ['what would have been pushed if other requests succeed', 200, 1, ['list', 'gameList']],
  ['only the first list if that fails, too', 500, 0, ['list']],
])('without a WebSocket, loads %s', async (_, status, isCounted, asked) => {
  signIn('me')
  useGame().setGameChatPlayerList([{ receiver_id: 6, talk_type: 1, name: '', unread_num: 0 }])
  http.mockResolvedValue({ status, body: { code: 200, data: [] } })
  // The counter belongs to a module and keeps its value between tests, so compare the difference.
  const before = connections.value
  sockets[0].onError?.()
  await vi.advanceTimersByTimeAsync(6000)
  // `loadWithoutWebSocket` counts as a connection only if the chat list has loaded. With status
  // 500 it returns before that, so the counter stays the same and the second list is never
  // requested.
  expect(connections.value - before).toBe(isCounted)
  expect(http.mock.calls.map(([{ url }]) => url.split('/').at(-1))).toEqual(asked)
})

it('stops requesting a missing picture without a WebSocket, until the player is back', async () => {
  const picture = document.createElement('img')
  picture.setAttribute('src', 'missing.png')
  picture.setAttribute('data-missing', '')
  const isComplete = vi.spyOn(picture, 'complete', 'get').mockReturnValue(true)
  // Spied on only after the attributes above were set, so that each counted call is a new request
  // for the picture.
  const request = vi.spyOn(picture, 'setAttribute')
  document.body.append(picture)
  signIn('me')
  const failToConnect = async (times: number) => {
    for (let i = 0; i < times; i++) {
      sockets.at(-1)!.onError?.()
      await vi.advanceTimersByTimeAsync(8000)
    }
    return request.mock.calls.length
  }
  // A picture that is still loading is not requested again, so this failed attempt adds nothing.
  isComplete.mockReturnValue(false)
  expect(await failToConnect(1)).toBe(0)
  isComplete.mockReturnValue(true)
  // Five failed attempts lead to only three requests. The player's return allows three more, which
  // makes six, and the connection that opens at the end adds the seventh.
  expect(await failToConnect(5)).toBe(3)
  await setForeground(false)
  await setForeground(true)
  expect(await failToConnect(5)).toBe(6)
  sockets.at(-1)!.onOpen?.()
  expect(request).toHaveBeenCalledTimes(7)
  picture.remove()
})

it('a sign-in while the connection is being replaced opens only one connection', () => {
  signIn('me')
  sockets[0].onError?.()
  // The replacement for the failed socket is still pending at 7 s. The sign-in must cancel it:
  // otherwise it would open a third socket during the next 5 s.
  vi.advanceTimersByTime(7000)
  signIn('you')
  sockets[1].onOpen?.()
  vi.advanceTimersByTime(5000)
  expect(sockets).toHaveLength(2)
  expect(openSockets()[0].url).toContain('uId=you')
})

it('signs out when the account is used on another phone', async () => {
  signIn('me')
  push({ event: 'loginout' })
  expect(kit.toast).toHaveBeenCalledWith('您的账号已经在别的设备上登录')
  expect(openSockets()).toEqual([])
  // The message and the closed connection come at once, but the sign-in page only opens after 1.5
  // s, so that the message can be read.
  await vi.advanceTimersByTimeAsync(1500)
  expect(kit.reLaunch).toHaveBeenCalledWith('/pages/users/login/index')

  // The next session gets a connection even if its first attempt fails.
  signIn('you')
  sockets[1].onError?.()
  vi.advanceTimersByTime(8000)
  expect(openSockets()[0].url).toContain('uId=you')
})

it('shows no message if the same player signs in again, which ends the old session', async () => {
  signIn('me')
  // The player is already on a sign-in page when the push arrives, so neither a message nor a move
  // to that page is wanted. The value holds for one call only.
  kit.pageStack.mockReturnValueOnce(['pages/users/login/authCode'])
  push({ event: 'loginout' })
  signIn('me again')
  await vi.advanceTimersByTimeAsync(1500)
  expect(kit.toast).not.toHaveBeenCalled()
  expect(kit.reLaunch).not.toHaveBeenCalled()
  expect(openSockets()[0].url).toContain('uId=me%20again')
})

it('a sign-out does not remove an account that has signed in in another tab', async () => {
  signIn('me')
  push({ event: 'loginout' })
  // The other tab signs in during the 1.5 s before the account is removed. The removal must notice
  // the changed key and leave the new data alone, while this tab still goes to the sign-in page.
  storage.set('uid', 'you')
  await vi.advanceTimersByTimeAsync(1500)
  expect(kit.reLaunch).toHaveBeenCalledTimes(1)
  expect([storage.get('uid'), !!storage.get('userInfo')]).toEqual(['you', true])
})

// The columns are the account this tab shows, the one in storage when it comes back, and the
// number of restarts. Only two different accounts, neither of them empty, lead to a restart.
it.each([
  ['shows the player who is signed in', 'me', 'me', 0],
  ['has been signed out', 'me', '', 0],
  ['asks to sign in', '', 'you', 0],
  ['shows another player', 'me', 'you', 1],
])('a tab that comes back and %s (%j, %j) restarts %i times', async (_, shown, uid, times) => {
  signIn(shown)
  await setForeground(false)
  storage.set('uid', uid)
  // The connection breaks. The app reconnects with the account that is signed in now.
  sockets[0]?.onError?.()
  vi.advanceTimersByTime(8000)
  kit.networkType.mockResolvedValue('none')
  // On the next day, the servers send new notices with the first connection. If it were opened
  // before the restart, they would be lost.
  vi.advanceTimersByTime(24 * 3600_000)
  await setForeground(true)
  expect(openSockets().filter(({ url }) => url.includes('you'))).toEqual([])
  // The restart asks for the network type every second and waits as long as it is "none". After
  // the change to "wifi", one more second is enough.
  await vi.advanceTimersByTimeAsync(3000)
  expect(kit.restartApp).not.toHaveBeenCalled()
  kit.networkType.mockResolvedValue('wifi')
  await vi.advanceTimersByTimeAsync(1000)
  expect(kit.restartApp).toHaveBeenCalledTimes(times)
})

it('a window that was always visible restarts when the player uses it again', async () => {
  signIn('me')
  storage.set('uid', 'you')
  kit.networkType.mockResolvedValue('wifi')
  dispatchEvent(new Event('focus'))
  // The second event must find the restart already under way. `restartForNewAccount` clears
  // `shownAccount` before its first `await`, so this call returns early.
  dispatchEvent(new Event('focus'))
  await vi.advanceTimersByTimeAsync(0)
  expect(kit.restartApp).toHaveBeenCalledOnce()
})

it('keeps a prize for its player after a restart, and after a sign-in on another phone', async () => {
  const win = (id: number) => push({ event: 'BonusNotice', code: 200, content: [{ id }] })
  const waiting = () => useUser().winningPrizesList.map(({ id }) => id)
  // A new Pinia loses all that the stores held, so prizes that show up afterwards must come from
  // storage.
  const restart = () => {
    setActivePinia(createPinia())
    startSession()
  }
  signIn('me')
  win(1)
  restart()
  expect(waiting()).toEqual([1])
  push({ event: 'loginout' })
  await vi.advanceTimersByTimeAsync(1500)
  storage.set('uid', 'again')
  startSession()
  // The key "again" has no profile yet, so it is unknown whose prizes to show. Once the profile
  // with `tolvaneId` 5 is stored, prize 1 returns: prizes belong to that id, not to the account
  // key.
  expect(waiting()).toEqual([])
  storage.set('userInfo', { userBase: { tolvaneId: 5 } } as never)
  await nextTick()
  expect(waiting()).toEqual([1])

  // In another tab, this player signs out and another one signs in.
  storage.set('uid', 'you')
  storage.set('userInfo', { userBase: { tolvaneId: 6 } } as never)
  // The socket still belongs to "again" while storage holds "you", so `receive` drops the prize.
  // The checks below make sure that it was neither shown nor stored for player 6.
  win(2)
  signIn('you', 6)
  expect(waiting()).toEqual([])
  restart()
  expect(waiting()).toEqual([])
})

it('the next session starts without the minimised room, chats and prizes of the last one', async () => {
  const game = useGame()
  const user = useUser()
  const leaveChannel = vi.fn()
  const hide = vi.fn()
  signIn('me')
  game.bindEngine({ leaveChannel } as Partial<VoiceEngine> as VoiceEngine)
  game.setHangingRoom({ gId: 7, zId: 8 })
  game.setMyInitLevitatedSphere({ hide })
  // The lobby has loaded the player's running game.
  game.setgId(7)
  game.setVideo(true)
  user.setBieJoinGroup_show(true)
  user.pushWinningPrizesList({ id: 1, bonus_title: '', bonus_list: [] })
  useDialogue().UPDATE_DIALOGUE([{ talk_type: 1, receiver_id: 6, name: '', unread_num: 1 }])
  const ask = vi.fn(async () => {})
  // A poll that is running when the session ends. It would ask every 2 s, so 20 s without a call
  // prove that it has stopped.
  startPoll({ every: 2000, subject: () => 7, ask, take() {} })

  endSession()
  await vi.advanceTimersByTimeAsync(20_000)
  expect(ask).not.toHaveBeenCalled()
  // No second socket within 20 s: the closed connection is not mistaken for a lost one and
  // replaced.
  expect(sockets).toHaveLength(1)
  expect(openSockets()).toEqual([])
  expect(leaveChannel).toHaveBeenCalled()
  expect(hide).toHaveBeenCalled()
  expect([game.hangingRoom, game.myInitLevitatedSphere]).toEqual([{}, null])
  expect([game.gId, game.isVideo]).toEqual(['', false])
  expect([user.bieJoinGroup_show, user.winningPrizesList]).toEqual([false, []])
  expect(useDialogue().records).toEqual([])
})

it('the next account does not get the notices, medals and teen mode lock of the last one', async () => {
  signIn('me')
  // Lets the profile watcher call `keepMedalsOf(5)` first, so that the medals below are kept for
  // this player.
  await nextTick()
  const medal = (id: number) => ({ id }) as MedalNoticeItem
  push({ event: 'PushNotice', code: 200, content: { type: 4, user_id: 5, content: '晚上见' } })
  push({ event: 'MedalNotice', content: [medal(1), medal(2)] })
  push({ event: 'heartbeat', young_limit: 0 })
  const game = useGame()
  game.showNextMedal()

  endSession()
  forgetAccount()
  expect(useUser().PushNoticeConetnt).toBeNull()
  expect(useDialogue()).toMatchObject({ young: true, chenmiShow: false })
  expect(game.shownMedal).toBeNull()
  signIn('me')
  await nextTick()
  // Medal 1 was shown before the sign-out, so it is in the list of shown ids, as a string. Medal 2
  // still waits. Both lists return with their player, but stay empty for player 6.
  expect([game.waitMedalArr, game.overMedalArr]).toEqual([[medal(2)], ['1']])
  signIn('you', 6)
  await nextTick()
  expect([game.waitMedalArr, game.overMedalArr]).toEqual([[], []])

  push({ event: 'MedalNotice', content: [medal(3)] })
  http.mockResolvedValue({ status: 200, headers: {}, body: { error: { errno: 200 } } })
  const gone = deleteAccount({ telNum: '', verifyCode: '', reason: '' })
  // Long enough for the 1.5 s that a deletion waits before it removes the data.
  await vi.advanceTimersByTimeAsync(2000)
  await gone
  signIn('next', 7)
  await nextTick()
  expect(game.waitMedalArr).toEqual([])
})

it('pushes that arrive before the profile only reach their own account', async () => {
  const prize = (id: number) => ({ event: 'BonusNotice', code: 200, content: [{ id }] })
  // Signs in without a profile, so `applyOrQueue` queues the prize instead of applying it.
  const come = (uid: string, id: number) => {
    storage.set('uid', uid)
    startSession()
    push(prize(id))
  }
  come('me', 1)
  endSession()
  forgetAccount()
  come('you', 2)
  expect(useUser().winningPrizesList).toEqual([])
  storage.set('userInfo', { userBase: { tolvaneId: 6 } } as never)
  await nextTick()
  // Both prizes were still queued when this profile arrived. Prize 1 carries the key "me", which
  // is no longer the stored one, so it is discarded.
  expect(useUser().winningPrizesList).toMatchObject([{ id: 2 }])
})

it('drops a reply whose account has signed out', async () => {
  signIn('me')
  let answer: (reply: object) => void = () => {}
  // All three requests wait for this one promise, so a single `answer` settles them after the
  // accounts have changed.
  http.mockReturnValue(new Promise((resolve) => (answer = resolve)))
  const late = [syncStatus(), $API.user.reportBouns(1), getChatList()]
  endSession()
  forgetAccount()
  signIn('you')
  const data = [{ unread_num: 3 }]
  // One body that would be a success for each of the three requests, so only the change of account
  // can be why nothing is stored.
  answer({ status: 200, body: { error: { errno: 200 }, youngStatus: 1, code: 200, data } })
  const ends = await Promise.allSettled(late)
  // The chat list is the exception: its promise is fulfilled, but the records must stay empty all
  // the same.
  expect(ends.map(({ status }) => status)).toEqual(['rejected', 'rejected', 'fulfilled'])
  expect(storage.get('youngStatus')).toBe('')
  expect(useDialogue().records).toEqual([])
})
