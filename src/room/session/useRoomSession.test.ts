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
import { linkedRoom, restoreLink } from '@/room/entry/roomLink'
import { lancelot } from '@/room/teamVote/lancelot/variant'
import { flagship } from '@/room/teamVote/variant'
import { useGame, useUser } from '@/store'
import { hideTab } from '../../../tests/hiddenTab'
import { mountPage } from '../../../tests/mountPage'
import {
  checkMinimisedRoom,
  closeMinimisedRoom,
  leaveMinimisedRoom,
  stopMinimisedRoom,
} from './minimisedRoom'
import { newStatus } from './newStatus'
import { handleResultOnce, registerNextGame } from './nextGame'
import type { RoomSpec } from './roomSpec'
import { useRoomSession } from './useRoomSession'

const page = vi.hoisted(() => ({ toast: vi.fn() }))
const kit = vi.hoisted(() => ({
  switchTab: vi.fn(async () => true),
  redirectTo: vi.fn(async () => true),
  keepAwake: vi.fn(),
  setQuery: vi.fn(),
}))
vi.mock('@/kit', async (original) => ({
  ...(await original<object>()),
  ...kit,
  toast: page.toast,
  useSetPageQuery: () => kit.setQuery,
}))

const outcome = (errno: number) => ({ error: { errno, errmsg: '', usermsg: '' } })

const closeMicrophone = vi.fn()
const voice = {
  join: vi.fn(),
  close: vi.fn(),
  mute: vi.fn(),
  renew: vi.fn(),
  hasWord: ref(false),
  keepChannel: vi.fn(() => closeMicrophone),
}
const submit = vi.spyOn($API.game, 'submitAction')
const askStatus = vi.fn(async () => ({ code: 200, message: '', data: 'ping' as const }))
const statusOf = (game: object = {}, zroom: object = {}, others: object = {}) => {
  const data = { game: { gId: 7, serverTime: 0, ...game }, zroom, ...others }
  return { code: 200, message: '', data } as never
}
const someStatus = statusOf()
const askMessages = vi.fn(async () => ({ code: 200, message: '', data: 'ping' as const }))

const result = (gId: number, gameResult = 1) =>
  ({
    gameResult,
    user: { userGame: { gId } },
    medalCompleteList: [{ id: gId }],
  }) as unknown as GameOverRes

let opened: ReturnType<typeof mountPage>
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
  opened = mountPage({ setup }, {}, { gId: '7', zId: '6001' })
  return room
}
const closePage = () => opened.close()
const watchMinimised = (room: ReturnType<typeof openRoom>) => {
  useGame().setBolSpectator(true)
  room.minimise()
  closePage()
}
const refuseNextGame = () => {
  submit.mockResolvedValue(outcome(500))
  useGame().setNewGameId(8)
}
const moves = () => submit.mock.calls.map(([{ actionType }]) => actionType)

beforeEach(() => {
  vi.useFakeTimers()
  vi.clearAllMocks()
  askStatus.mockReset()
  setActivePinia(createPinia())
  submit.mockResolvedValue(outcome(200))
  vi.spyOn($API.user, 'getCoinNum').mockResolvedValue({ ...outcome(500) } as never)
  vi.spyOn($API.game, 'gameBSpell').mockResolvedValue(outcome(200))
})
afterEach(() => {
  closePage()
  stopMinimisedRoom()
  vi.useRealTimers()
})

it('asks for voice and wallet once the first status is there, or the server is slow', async () => {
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
])('an invitation to room %i outlives the way into 6001: %s', async (zroom_id, stays) => {
  const user = useUser()
  const invite = () => user.setPushNoticeConetnt({ type: 2, zroom_id } as PushNotice)
  invite()
  openRoom()
  expect(!!user.PushNoticeConetnt).toBe(stays)
  invite()
  await nextTick()
  expect(!!user.PushNoticeConetnt).toBe(stays)
  // It leads back into the room that has just removed him.
  useGame().setBolKickOut(1)
  invite()
  await nextTick()
  expect(!!user.PushNoticeConetnt).toBe(true)
})

it('asks at once for the messages of before: what is written from then on is news', () => {
  openRoom()
  expect(askMessages).toHaveBeenCalledOnce()
})

it('a line from the last moment of a game flies though the next one is there', async () => {
  const game = useGame()
  const told = (...ids: number[]) => {
    const msg = ids.reverse().map((mId) => ({ mId, mType: 4, content: 'gg' }))
    return { code: 200, message: '', data: { msgList: { msgNum: msg.length, msg }, lastMId: 9 } }
  }
  askMessages.mockResolvedValueOnce(told() as never)
  openRoom()
  await vi.advanceTimersByTimeAsync(100)
  askMessages.mockResolvedValueOnce(told(10) as never)
  game.setLastGameId(7)
  game.setNewGameId(8)
  await vi.advanceTimersByTimeAsync(100)
  expect(game.gameId).toBe(8)
  expect(game.waitDanMuList.map(({ mId }) => mId)).toEqual([10])
})

it('a minimised room keeps seat, voice and state without its page, until the server removes him', async () => {
  const game = useGame()
  openRoom({ arrow: 'minimise', restsHidden: true }).onBack()
  closePage()
  expect(moves()).toEqual([])
  expect([voice.join, voice.keepChannel].map(({ mock }) => mock.calls.length)).toEqual([1, 1])
  expect(game.gameId).toBe('7')

  const leaveChannel = vi.fn()
  game.bindEngine({ leaveChannel } as never)
  askStatus.mockClear()
  askMessages.mockClear()
  await vi.advanceTimersByTimeAsync(4000)
  expect([askStatus.mock.calls.length, askMessages.mock.calls.length]).toEqual([2, 0])

  askStatus.mockResolvedValueOnce({ code: 440, message: '', data: 'ping' })
  await vi.advanceTimersByTimeAsync(10_000)
  expect(page.toast).toHaveBeenCalledWith('您已被踢出房间')
  expect(askStatus).toHaveBeenCalledTimes(3)
  expect([game.hangRoomBool, leaveChannel.mock.calls.length]).toEqual([false, 1])
})

it.each([
  ['outside his turn', false, 1],
  ['in his own turn', true, 0],
])('during a game the arrow closes the microphone %s: %s', async (_, hasWord, times) => {
  const room = openRoom()
  useGame().setGameStatus(3000)
  voice.hasWord.value = hasWord
  room.onBack()
  voice.hasWord.value = false
  expect([voice.close, voice.mute].map(({ mock }) => mock.calls.length)).toEqual([times, 0])
  expect(kit.switchTab).not.toHaveBeenCalled()
})

it.each([
  ['has removed him between two games', 440, '您已被踢出房间'],
  ['does not know him, nor does the lobby', 200, '您已离开房间'],
])('nobody is heard from the bubble in a room that %s', async (_, code, reason) => {
  const game = useGame()
  openRoom().minimise()
  closePage()
  game.setNewGameId(8)
  askStatus.mockImplementation((async ({ gameId }: { gameId: number }) =>
    gameId === 8 ? { code, message: '', data: 'ping' } : someStatus) as never)
  await (code === 200 ? checkMinimisedRoom() : vi.advanceTimersByTimeAsync(2000))
  await nextTick()
  expect(page.toast.mock.calls).toEqual([[reason]])
  expect([game.inGame, closeMicrophone.mock.calls.length]).toEqual([false, 1])
})

it('is there for the next game of a minimised room in a tab that nobody sees', async () => {
  hideTab()
  openRoom().minimise()
  closePage()
  await vi.advanceTimersByTimeAsync(10_000)
  askStatus.mockClear()
  useGame().setNewGameId(8)
  await vi.advanceTimersByTimeAsync(60_000)
  vi.unstubAllGlobals()
  const asked = askStatus.mock.calls as unknown as [{ gameId: number }][]
  expect(asked.filter(([{ gameId }]) => gameId === 8).length).toBeGreaterThan(20)
})

it.each([
  ['is lost', () => Promise.reject('lost')],
  ['is an error', async () => ({ code: 500, message: '', data: {} })],
  ['knows him', async () => someStatus],
])('a minimised room goes on when its answer %s', async (_, answer) => {
  openRoom().minimise()
  closePage()
  askStatus.mockImplementation(answer as never)
  await checkMinimisedRoom()
  expect([useGame().inGame, closeMicrophone.mock.calls.length]).toEqual([true, 0])
})

it.each([
  ['has let him go', { code: 200, message: '', data: 'ping' } as const, true],
  ['holds him still', someStatus, false],
])('who closes the bubble without an answer is out when the room %s', async (_, status, isOut) => {
  openRoom().minimise()
  closePage()
  submit.mockRejectedValueOnce('lost')
  askStatus.mockResolvedValue(status)
  expect(await leaveMinimisedRoom()).toBe(isOut)
  expect([useGame().inGame, closeMicrophone.mock.calls.length]).toEqual([!isOut, Number(isOut)])
})

it('shows how a game ended while its room was minimised, unless the next one runs', async () => {
  const game = useGame()
  const comeBack = async (phase: number) => {
    openRoom().minimise()
    closePage()
    game.setGameOverRes(result(7))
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

it('a result that comes on the way back into the room shows as well', async () => {
  const game = useGame()
  openRoom().minimise()
  closePage()
  askStatus.mockImplementationOnce(async () => {
    game.setGameOverRes(result(7))
    return someStatus
  })
  openRoom()
  await vi.advanceTimersByTimeAsync(100)
  expect(game.gameOverRes).toEqual(result(7))
})

it('the screen stays on for a minimised room, and links and updates wait, until it is closed', async () => {
  const game = useGame()
  openRoom().minimise()
  closePage()
  game.setHangingRoom({ gId: 7 })
  expect([game.inGame, kit.keepAwake.mock.lastCall]).toEqual([true, [true]])
  expect(closeMicrophone).not.toHaveBeenCalled()
  await leaveMinimisedRoom()
  expect(closeMicrophone).toHaveBeenCalledOnce()
  expect([game.inGame, kit.keepAwake.mock.lastCall]).toEqual([false, [false]])
})

it.each([
  ['an open', false],
  ['a minimised', true],
])('%s room silences who is away for long, also when his phone sleeps', async (_, isMinimised) => {
  const room = openRoom({ closeMicrophoneAfter: 15_000 })
  if (isMinimised) {
    room.minimise()
    closePage()
  }
  await vi.advanceTimersByTimeAsync(60_000)
  const away = async (pass: () => unknown) => {
    void setForeground(false)
    await nextTick()
    await pass()
    void setForeground(true)
    await vi.advanceTimersByTimeAsync(60_000)
    return voice.close.mock.calls.length
  }
  const runs = (ms: number) => () => vi.advanceTimersByTimeAsync(ms)
  const sleeps = (ms: number) => () => vi.setSystemTime(Date.now() + ms)
  expect(await away(runs(14_000))).toBe(0)
  expect(await away(runs(15_000))).toBe(1)
  expect(await away(sleeps(14_000))).toBe(1)
  expect(await away(sleeps(15_000))).toBe(2)
})

it('who speaks from the bubble goes on with another microphone when his headset goes', async () => {
  const lose: (() => void)[] = []
  useGame().bindEngine({
    addListener: (name: string, listener: () => void) => {
      if (name === 'MicrophoneLost') lose.push(listener)
      return () => lose.splice(0)
    },
    leaveChannel() {},
  } as never)
  openRoom().minimise()
  closePage()
  voice.renew.mockClear()
  lose.forEach((listener) => listener())
  expect(voice.renew).toHaveBeenCalledOnce()
  closeMinimisedRoom()
  expect(lose).toEqual([])
})

it.each([
  ['came', async () => outcome(200)],
  ['was lost', () => Promise.reject('lost')],
])('a room page that opened before the answer to the bubble %s goes on', async (_, answer) => {
  openRoom().minimise()
  closePage()
  submit.mockImplementationOnce(answer)
  askStatus.mockResolvedValue({ code: 200, message: '', data: 'ping' })
  const left = leaveMinimisedRoom()
  openRoom()
  await left
  askStatus.mockClear()
  await vi.advanceTimersByTimeAsync(2000)
  expect([useGame().inGame, askStatus.mock.calls.length]).toEqual([true, 1])
  expect(page.toast).not.toHaveBeenCalled()
})

it.each([
  ['minimises a party, in silence, for who sits there', true, false, false, true],
  ['closes it for a spectator', true, false, true, false],
  ['closes it for who has just come to watch', true, true, undefined, false],
  ['closes another waiting room', false, false, false, false],
])('the back key %s', (_, keepsSeat, cameToWatch, watches, isMinimised) => {
  const game = useGame()
  game.setBolSpectator(cameToWatch)
  openRoom({ keepsSeat })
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
])('who %s minimises no room', (_, go) => {
  const room = openRoom()
  submit.mockReturnValueOnce(new Promise(() => {}))
  go(room)
  room.minimise()
  expect(useGame().hangRoomBool).toBe(false)
})

it.each([
  ['its next game', 0, 8, ['leave', 'join'], 0],
  ['another kind', 3, '', ['leave'], 1],
])('who is leaving follows into %s only when refused', async (_, zType, nextGId, steps, pages) => {
  const room = openRoom({ arrow: 'leave', typePages: { 3: '/cards' } })
  let answer: (reply: ApiReply) => void = () => {}
  submit.mockReset().mockReturnValueOnce(new Promise((resolve) => (answer = resolve)))
  submit.mockResolvedValue(outcome(200))
  room.onBack()
  askStatus.mockResolvedValue(statusOf({ status: 1000 }, { zType }))
  void room.refreshStatus()
  useGame().setNewGameId(nextGId)
  await vi.advanceTimersByTimeAsync(100)
  expect([moves(), kit.redirectTo.mock.calls]).toEqual([['leave'], []])
  answer(outcome(451))
  await vi.advanceTimersByTimeAsync(100)
  expect([moves(), kit.redirectTo.mock.calls.length]).toEqual([steps, pages])
})

it.each([
  ['was lost', () => Promise.reject('lost'), 100],
  ['is still on its way', () => new Promise<never>(() => {}), 2000],
])('who has left goes home with the next status, though the answer %s', async (_, answer, wait) => {
  const room = openRoom({ arrow: 'leave' })
  await vi.advanceTimersByTimeAsync(2000)
  expect(kit.switchTab).not.toHaveBeenCalled()
  submit.mockReset().mockImplementation(answer)
  room.onBack()
  await vi.advanceTimersByTimeAsync(wait)
  expect(kit.switchTab).toHaveBeenCalledOnce()
})

it.each([
  ['who was let go', 200, 1],
  ['who was refused', 451, 2],
])('a page that closes leaves the room, but not once more for %s', async (_, errno, times) => {
  const room = openRoom({ arrow: 'leave' })
  submit.mockResolvedValueOnce(outcome(errno))
  room.onBack()
  await vi.advanceTimersByTimeAsync(100)
  closePage()
  expect(moves()).toEqual(Array(times).fill('leave'))
})

it.each([
  ['is of another kind now', () => useGame().setZType(3), kit.redirectTo],
  ['has removed him', () => useGame().setBolKickOut(1), kit.switchTab],
])('a room that %s waits for who is elsewhere, and keeps his seat', async (_, change, open) => {
  askStatus.mockResolvedValueOnce(someStatus)
  openRoom({ typePages: { 3: '/cards' } })
  await vi.advanceTimersByTimeAsync(0)
  void setForeground(false)
  change()
  await vi.advanceTimersByTimeAsync(10_000)
  expect(open).not.toHaveBeenCalled()
  expect(askStatus.mock.calls.length).toBeGreaterThan(4)
  void setForeground(true)
  await vi.advanceTimersByTimeAsync(1500)
  expect(open).toHaveBeenCalledOnce()
})

const otherKind = (gId: number, status = 1000) => statusOf({ gId, status }, { zType: 3 })

it.each([
  ['once he has read how the last one ended', 1000],
  ['at once when that begins', 3000],
])('follows a room of another kind into its next game, %s', async (_, phase) => {
  const game = useGame()
  openRoom({ typePages: { 3: '/cards' } })
  // All that he missed comes at once.
  let join: (reply: ApiReply) => void = () => {}
  submit.mockReturnValueOnce(new Promise((resolve) => (join = resolve)))
  game.setZType(3)
  game.setNewGameId(8)
  await vi.advanceTimersByTimeAsync(4000)
  expect(kit.redirectTo).not.toHaveBeenCalled()
  game.setGameOverRes(result(7))
  askStatus.mockResolvedValue(otherKind(8, phase))
  join(outcome(200))
  await vi.advanceTimersByTimeAsync(2000)
  expect(kit.redirectTo).toHaveBeenCalledTimes(phase === 1000 ? 0 : 1)
  game.setGameOverRes(null)
  await nextTick()
  expect(kit.redirectTo.mock.calls).toEqual([['/cards?gId=8&zId=6001']])
})

it.each([
  [0, 'join'],
  [1, 'spectate'],
])('a missed game of another kind leads to the next: %i, %s', async (bolSpectator, action) => {
  const game = useGame()
  const ended = { nextGId: 8, bolSpectator }
  askStatus.mockResolvedValue(statusOf({ status: 8000 }, { zType: 0 }, ended))
  openRoom({ typePages: { 3: '/cards' }, overPhase: 19_000 })
  await vi.advanceTimersByTimeAsync(100)
  expect([game.gameId, moves()]).toEqual([8, [action]])
})

it.each([
  ['Tolvane', flagship.session, 2, 'gameC/gameC'],
  ['Lancelot', lancelot.session, 0, 'game/game'],
  ['Lancelot', lancelot.session, 2, 'gameC/gameC'],
  ['Ostravel', autoStorytellerRoom, 0, 'game/game'],
])(
  'whoever still reads in %s follows a room that is turned twice',
  async (_, room, zType, path) => {
    const game = useGame()
    openRoom({ typePages: room.typePages })
    game.setGameOverRes(result(7))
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
  ['draws nothing of a game of another kind', { status: 2000 }, 0],
  ['still tells how its own game ended', { status: 19_000 }, 8],
])('the page of a room that was turned while he slept %s', async (_, now, nextGId) => {
  const applyStatus = vi.fn()
  askStatus.mockResolvedValue(statusOf(now, { zType: 3 }, { nextGId }))
  openRoom({ typePages: { 3: '/cards' }, overPhase: 19_000, applyStatus })
  await vi.advanceTimersByTimeAsync(100)
  expect(applyStatus).toHaveBeenCalledTimes(nextGId ? 1 : 0)
  expect(kit.redirectTo).toHaveBeenCalledTimes(nextGId ? 0 : 1)
})

it('reads how his game ended before he follows, also after one of another kind that he missed', async () => {
  const game = useGame()
  const applyStatus = () => {
    game.setZType(3)
    game.setGameOverRes(result(8))
  }
  openRoom({ typePages: { 3: '/cards' }, overPhase: 19_000, applyStatus })
  void setForeground(false)
  const missed = [
    statusOf({ status: 2000 }, { zType: 3 }),
    statusOf({ status: 8000 }, { zType: 0 }, { nextGId: 8 }),
  ]
  for (const status of missed) {
    askStatus.mockResolvedValue(status)
    await vi.advanceTimersByTimeAsync(2000)
  }
  void setForeground(true)
  askStatus.mockResolvedValue(statusOf({ gId: 8, status: 19_000 }, { zType: 3 }, { nextGId: 9 }))
  await vi.advanceTimersByTimeAsync(2000)
  expect(kit.redirectTo).not.toHaveBeenCalled()
  game.setGameOverRes(null)
  await nextTick()
  expect(kit.redirectTo).toHaveBeenCalledOnce()
})

it('opens the page of the new kind once, though the room is turned again while that loads', async () => {
  openRoom({ typePages: { 3: '/cards' } })
  kit.redirectTo.mockReturnValueOnce(new Promise(() => {}))
  for (const zType of [3, 0, 3]) {
    useGame().setZType(zType)
    await nextTick()
  }
  expect(kit.redirectTo).toHaveBeenCalledOnce()
})

it('a running game goes on where the servers send "0" for the next one', async () => {
  askStatus.mockResolvedValue(statusOf({ status: 3000 }, { zType: 0 }, { nextGId: '0' }))
  openRoom({ overPhase: 19_000 })
  await vi.advanceTimersByTimeAsync(100)
  expect([useGame().gameId, moves()]).toEqual(['7', []])
})

it('stays where he is when the room is turned back before he has followed', async () => {
  const game = useGame()
  openRoom({ typePages: { 3: '/cards' } })
  game.setGameOverRes(result(7))
  game.setZType(3)
  askStatus.mockResolvedValue(statusOf({}, { zType: 0 }))
  await vi.advanceTimersByTimeAsync(2000)
  game.setGameOverRes(null)
  await vi.advanceTimersByTimeAsync(2000)
  expect(kit.redirectTo).not.toHaveBeenCalled()
})

it.each([
  ['the server says', 0, '游戏已经开始，无法加入'],
  ['he was removed', 2, '因长时间离线，您已离开房间'],
] as const)('reads his result before he hears why he is out: %s', async (_, kick, reason) => {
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
  await vi.advanceTimersByTimeAsync(20_000)
  expect([page.toast.mock.calls, kit.switchTab.mock.calls]).toEqual([[], []])
  game.setGameOverRes(null)
  await vi.advanceTimersByTimeAsync(1500)
  expect([page.toast.mock.calls, kit.switchTab.mock.calls.length]).toEqual([[[reason]], 1])
})

it.each(['minimise', 'leave', 'home'] as const)(
  'who is out need not wait for his result: the arrow that would %s takes him home',
  async (arrow) => {
    const game = useGame()
    askStatus.mockResolvedValueOnce(someStatus)
    const room = openRoom({ arrow })
    await vi.advanceTimersByTimeAsync(0)
    game.setAwaitedResult(7)
    submit.mockResolvedValue(outcome(500))
    game.setNewGameId(8)
    await vi.advanceTimersByTimeAsync(10_000)
    submit.mockReturnValue(new Promise(() => {}))
    room.onBack()
    await nextTick()
    expect([kit.switchTab.mock.calls.length, game.hangRoomBool]).toEqual([1, false])
    expect(page.toast.mock.calls).toEqual([['游戏链接异常，请重新连接']])
  },
)

it('whose seat was given up is let into the next game all the same', async () => {
  const game = useGame()
  openRoom()
  submit.mockRejectedValueOnce('lost')
  game.setNewGameId(8)
  await nextTick()
  game.setBolKickOut(2)
  await vi.advanceTimersByTimeAsync(5000)
  expect([game.bolKickOut, page.toast.mock.calls]).toEqual([0, []])
})

it.each([
  ['a running game keeps him', 451, false],
  ['the server no longer knows him', 500, true],
])('%s when he leaves: %i', async (_, errno, isOut) => {
  submit.mockResolvedValue(outcome(errno))
  askStatus.mockResolvedValue(someStatus)
  const room = openRoom({ arrow: 'leave' })
  room.onBack()
  await vi.advanceTimersByTimeAsync(100)
  expect(kit.switchTab).toHaveBeenCalledTimes(Number(isOut))
  closePage()
  openRoom().minimise()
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
  expect(moves()[0]).toBe(action)
})

it('polls rest while the page is hidden, for as long as the room says', async () => {
  openRoom({ restsHidden: 3000 })
  opened.hide()
  askStatus.mockClear()
  await vi.advanceTimersByTimeAsync(2999)
  expect(askStatus).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1)
  expect(askStatus).toHaveBeenCalledOnce()
})

it.each([
  ['a stranger, whom a copied address led here, is taken home', () => {}, 1],
  [
    'who has seen the room stays, whatever comes next',
    () => askStatus.mockResolvedValueOnce(someStatus),
    0,
  ],
  [
    'a server that fails sends nobody home',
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
  ['the automatic storyteller forgets', autoStorytellerRoom, 60_000, 1],
  ['he forgets, with a clock that was set back,', autoStorytellerRoom, -600_000, 1],
  ['others may only have no news for', flagship.session, 60_000, 0],
])('empty replies after a long sleep: %s a player', async (_, room, clock, timesHome) => {
  askStatus.mockResolvedValueOnce(someStatus)
  openRoom({ emptyRepliesMeanOut: room.emptyRepliesMeanOut })
  await vi.advanceTimersByTimeAsync(50_000)
  expect(kit.switchTab).not.toHaveBeenCalled()
  vi.setSystemTime(Date.now() + clock)
  await vi.advanceTimersByTimeAsync(20_000)
  const told = ['因长时间离线，您已离开房间'].slice(0, timesHome)
  expect(page.toast.mock.calls.flat()).toEqual(told)
  expect(kit.switchTab).toHaveBeenCalledTimes(timesHome)
})

it.each([
  ['is done once he is seen there', 6001, someStatus, () => {}, ''],
  ['to another room waits', 6002, someStatus, () => {}, 6002],
  ['leads back who has lost his seat', 6001, undefined, () => {}, 6001],
  ['leads back whom the next game refuses', 6001, someStatus, refuseNextGame, 6001],
  ['leads back who was removed', 6001, someStatus, () => useGame().setBolKickOut(2), 6001],
  ['leads in who watches from the bubble', 6001, someStatus, watchMinimised, 6001],
])('a link that comes while a room is open %s', async (_, link, status, prepare, left) => {
  const room = openRoom()
  await vi.advanceTimersByTimeAsync(100)
  prepare(room)
  restoreLink(link)
  if (status) askStatus.mockResolvedValue(status)
  await vi.advanceTimersByTimeAsync(2000)
  expect(linkedRoom()).toBe(left)
})

it('follows the room into its next game through a dead line; only refusals end the way', async () => {
  const game = useGame()
  askStatus.mockResolvedValueOnce(someStatus)
  openRoom({ join: { actionType: 'ostraveljoin' } })
  await vi.advanceTimersByTimeAsync(0)
  game.setNewGameId(8)
  await vi.advanceTimersByTimeAsync(0)
  expect(kit.setQuery.mock.calls).toEqual([[{ gId: '8' }]])
  kit.setQuery.mockClear()
  submit.mockRejectedValue({ errMsg: 'request:fail' })
  game.setNewGameId(9)
  await vi.advanceTimersByTimeAsync(20_000)
  expect(new Set(moves())).toEqual(new Set(['ostraveljoin']))
  // A reload comes back to a game that he is in.
  expect(kit.setQuery).not.toHaveBeenCalled()
  expect(kit.switchTab).not.toHaveBeenCalled()

  submit.mockClear()
  submit.mockResolvedValue(outcome(500))
  await vi.advanceTimersByTimeAsync(20_000)
  expect(moves()).toHaveLength(4)
  expect(page.toast).toHaveBeenCalledWith('游戏链接异常，请重新连接')
  expect(kit.switchTab).toHaveBeenCalledOnce()
})

it('asks for a result until it comes, and shows it once, and in its own room only', async () => {
  const game = useGame()
  game.setGameId(7)
  const ask = vi.fn(async () => ({ code: 200, message: '', data: result(7) }))
  ask.mockRejectedValueOnce('lost').mockRejectedValueOnce('lost')
  registerNextGame(8, ask, handleResultOnce)
  game.setGameId(8)
  await vi.advanceTimersByTimeAsync(10_000)
  expect(ask).toHaveBeenCalledTimes(3)
  expect(game.gameOverRes?.gameResult).toBe(1)

  game.setGameOverRes(null)
  handleResultOnce(result(7))
  handleResultOnce(result(5))
  expect(game.gameOverRes).toBeNull()
  expect(game.waitMedalArr.map(({ id }) => id)).toEqual([7, 5])
})

it('closes the last result for everybody when the next game begins', async () => {
  const game = useGame()
  openRoom()
  game.setGameOverRes(result(7))
  game.setGameStatus(1000)
  await nextTick()
  expect(game.gameOverRes).not.toBeNull()
  game.setGameStatus(1500)
  await nextTick()
  expect(game.gameOverRes).toBeNull()
})

it('a result stays while a room that shows each phase late goes into its next game', async () => {
  const game = useGame()
  openRoom({ overPhase: 19_000 })
  game.setStart(true)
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
])('a result that comes while the next game %s is not shown over it', async (_, phase, isStart) => {
  const game = useGame()
  openRoom()
  game.setLastGameId(6)
  game.setGameStatus(phase)
  game.setStart(isStart)
  await nextTick()
  const shown = async (gId: number) => {
    handleResultOnce(result(gId))
    await nextTick()
    return !!game.gameOverRes
  }
  expect([await shown(7), await shown(6)]).toEqual([true, false])
})
