/*
 * Runs the app's API calls against the simulated servers in one process, and checks when a request
 * without a reply is sent again. The replaced `fetch` notes each request in `sent`, applies
 * `nextFault` to it and passes it to `serveCall`. Timers are simulated, so a test starts a request
 * first and then lets time go by with `pass` or `outcome`; merely awaiting a delayed reply would
 * hang.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { nextTick, ref } from 'vue'
import { $API, type RoomAction } from '@/api'
import { storage } from '@/kit'
import { isAccepted } from '@/records'
import { replyOrStatus } from '@/room/session/replyOrStatus'
import { useGame } from '@/store'
import { createPlayer } from '../sandbox/accounts'
import { control } from '../sandbox/control'
import { lobby } from '../sandbox/rooms'
import { serveCall } from '../sandbox/router'
import { signIn } from '../sandbox/signIn'
import { outbox, sendSms } from '../sandbox/sms'
import type { Player } from '../sandbox/world'

// `releases.ts` reads a key from a file, which fails in the browser environment of these tests.
vi.mock('../sandbox/releases', () => ({ version() {} }))
// Pauses made through this module end at once, so they don't add to the delays set here. Both ways
// to import it are covered.
vi.mock('node:timers/promises', () => {
  const timers = { setTimeout: async () => {} }
  return { ...timers, default: timers }
})

/** Fault of the next request: lost, 1.5 s late ('slow'), or delay of its reply in ms. */
let nextFault: 'lost' | 'slow' | number | undefined
/** Requests that the app has sent: their `actionType`, or the path of requests without one. */
const sent: string[] = []

type Served = Parameters<typeof serveCall>

/**
 * Calls the servers' router without a network. The promise resolves with what the router passes to
 * `end`.
 */
const serve = ({ pathname, search }: URL, method: string, body: string) =>
  new Promise<string>((end) => {
    const request = {
      url: pathname + search,
      method,
      async *[Symbol.asyncIterator]() {
        yield Buffer.from(body)
      },
    }
    const response = { setHeader() {}, end }
    void serveCall('api', request as unknown as Served[1], response as unknown as Served[2])
  })

const fetchFromServers = async (address: string, { method = 'GET', body = '' }) => {
  const url = new URL(address, 'http://phone.test')
  sent.push(url.searchParams.get('actionType') ?? url.pathname)
  const fault = nextFault
  // Cleared before the first wait, so the fault hits one request and its repetition gets through.
  nextFault = undefined
  // A lost request never reaches the servers, and a slow one reaches them after 1.5 s. A number
  // delays only the reply: the servers have already acted by then.
  if (fault === 'lost') return new Promise<never>(() => {})
  if (fault === 'slow') await new Promise((resolve) => setTimeout(resolve, 1500))
  const text = await serve(url, method, `${body}`)
  await new Promise((resolve) => setTimeout(resolve, typeof fault === 'number' ? fault : 20))
  return new Response(text)
}

const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms)
/** Waits longer than the app's timeout. Resolves with the reply; undefined if there is none. */
const outcome = async <T>(request: Promise<T>) => {
  // Catches the error before time passes. Otherwise, a request that fails during the 11 s would
  // count as an unhandled rejection.
  const end = request.catch(() => undefined)
  await pass(11_000)
  return end
}

const telNum = '13900000077'
let player: Player
let rooms: Record<string, ReturnType<typeof lobby.open>>

beforeEach(async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] })
  vi.stubGlobal('fetch', fetchFromServers)
  setActivePinia(createPinia())
  storage.clear()
  player = createPlayer({ nickName: '甲' })
  storage.set('uid', signIn(player, 'phone'))
  rooms = { a: lobby.open(), b: lobby.open() }
  // The sign-in case reads its four digits from `outbox[0]`, so a message must exist beforehand.
  sendSms('86', telNum)
  sent.length = 0
})
afterEach(() => {
  control.reset()
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

/** Sends an action for one of the two rooms, e.g. "join a". */
const sendRoomAction = (step: string, more: { yUId?: number } = {}) => {
  const [actionType, name] = step.split(' ') as [RoomAction, string]
  const { zId, table } = rooms[name]
  // "joinroom a" names the room by `zId`, while "join a" and "leave a" name its table by `gId`.
  const where = actionType === 'joinroom' ? { zId } : { gId: table.gId }
  return $API.game.submitAction({ actionType, ...where, ...more }, zId)
}
/** Sends a request whose reply tells the app whether the servers recognise repeated requests. */
const learnIfServersRecogniseRepeats = () => outcome($API.user.reportShare())

const changes: [string, () => Promise<object>][] = [
  ['SMS code', () => $API.user.getAuthCode({ telNum, areaCode: 86 })],
  [
    'sign-in',
    () => {
      const verifyCode = /\d{4}/.exec(outbox[0].text)![0]
      const device = { deviceId: 'phone', deviceOs: '' }
      return $API.user.sendCode({ type: 4, areaCode: 86, telNum, verifyCode, ...device })
    },
  ],
  ['reward', () => $API.activity.getSignin()],
  ['entering a room', () => sendRoomAction('join a')],
  ['leaving a room', () => sendRoomAction('leave a')],
]

test.each(changes)(
  'servers that would carry out a repetition get the request once, even if they are slow: %s',
  async (_, ask) => {
    control.servers({ forgets: '1' })
    await learnIfServersRecogniseRepeats()
    sent.length = 0
    // The servers act at once, but their reply takes 6 s, which is within the 11 s of `outcome`.
    // An impatient repetition would raise the count to 2.
    nextFault = 6000
    const reply = await outcome(ask())
    expect([isAccepted(reply as never), sent.length]).toEqual([true, 1])
  },
)

test.each(changes)(
  'servers that recognise a repetition get a lost request again: %s',
  async (_, ask) => {
    await learnIfServersRecogniseRepeats()
    sent.length = 0
    nextFault = 'lost'
    const reply = await outcome(ask())
    expect([isAccepted(reply as never), sent.length]).toEqual([true, 2])
  },
)

test('a lost search is repeated, whatever the servers do with repeated requests', async () => {
  control.servers({ forgets: '1' })
  await learnIfServersRecogniseRepeats()
  nextFault = 'lost'
  const reply = await outcome($API.game.roomAction({ actionType: 'search', zId: rooms.a.zId }))
  expect(isAccepted(reply)).toBe(true)
})

// Columns: steps before, the lost step, steps since, and the room where the player must sit at the
// end. In the third row, repeating "join a" after "join b" would seat the player in room a again.
test.each([
  ['has returned', ['join a'], 'leave a', ['join a'], 'a'],
  ['has returned by room number', ['join a'], 'leave a', ['joinroom a'], 'a'],
  ['has entered another room', [], 'join a', ['leave a', 'join b'], 'b'],
  ['has left and taken a seat again', ['join a'], 'spectatetree a', ['leave a', 'join a'], 'a'],
])('a lost action is not repeated if the player %s', async (_, before, lost, since, where) => {
  await learnIfServersRecogniseRepeats()
  for (const step of before) await outcome(sendRoomAction(step))
  nextFault = 'lost'
  // Not awaited, because the next steps must go out while this one is still unanswered.
  void sendRoomAction(lost).catch(() => {})
  for (const step of since) {
    void sendRoomAction(step)
    await pass(1000)
  }
  // Together with at least one step of 1 s, this makes the 11 s after which `outcome` expects a
  // result, so a repetition would have arrived.
  await pass(10_000)
  const seats = Object.keys(rooms).filter((name) => rooms[name].table.sitterOf(player))
  expect(seats).toEqual([where])
})

test('if a request to leave arrives late, a player who has returned keeps the seat', async () => {
  await outcome(sendRoomAction('join a'))
  nextFault = 'slow'
  void sendRoomAction('leave a')
  // The request to leave reaches the servers after 1.5 s, so joining after 0.5 s can overtake it.
  await pass(500)
  expect(isAccepted(await outcome(sendRoomAction('join a')))).toBe(true)
  expect(rooms.a.table.sitterOf(player)).toBeDefined()
})

test('a lost request to leave is repeated even if the player has entered another room', async () => {
  await learnIfServersRecogniseRepeats()
  sent.length = 0
  nextFault = 'lost'
  void sendRoomAction('leave a').catch(() => {})
  await outcome(sendRoomAction('join b'))
  // The second "leave" is the repetition, sent after the player has asked for room b.
  expect(sent).toEqual(['leave', 'join', 'leave'])
})

test('a lost request to remove a player is not repeated after the player has left', async () => {
  await learnIfServersRecogniseRepeats()
  const guest = createPlayer({ nickName: '乙' })
  await outcome(sendRoomAction('join a'))
  // Seats the guest directly on the servers, without a request that would use up the fault.
  lobby.enter(guest, rooms.a, 'join')
  useGame().setInGame(true)
  const isThere = ref(true)
  nextFault = 'lost'
  const kick = sendRoomAction('kickout a', { yUId: guest.record.userBase.tolvaneId })
  const done = replyOrStatus({ refreshStatus: async () => {} }, kick, () => !isThere.value)
  // Only the app's view changes: on the servers, the guest keeps the seat. A repeated "kickout"
  // would therefore remove the guest, which the last check would notice.
  isThere.value = false
  await nextTick()
  expect(isAccepted(await done)).toBe(true)
  await pass(10_000)
  expect(rooms.a.table.sitterOf(guest)).toBeDefined()
})
