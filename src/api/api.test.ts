/*
 * Checks what `$API` hands to `http`: the parameters, the timeout and the `requestId`. Only `http`
 * is replaced by a mock, so the request functions between `$API` and `http` run for real. Before
 * each test the mock forgets its calls and goes back to a successful reply, and the account key is
 * set to `me`.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { sig } from '@/config'
import { storage } from '@/kit'
import { $API } from '.'

/**
 * `vi.mock` is moved above the imports, so the mock that its factory uses must be created there
 * too, by `vi.hoisted`.
 */
const http = vi.hoisted(() => vi.fn())
vi.mock('@/kit', async (original) => ({ ...(await original<object>()), http }))

/** Parameters of the last request. */
const sent = () => http.mock.lastCall?.[0].query ?? http.mock.lastCall?.[0].form

beforeEach(() => {
  // `mockClear` drops only the recorded calls. Setting the reply again is what removes a failing
  // implementation left by the test before.
  http.mockClear().mockResolvedValue({ status: 200, body: { error: { errno: 200 } } })
  storage.set('uid', 'me')
})

test("a call sends the player's account key, unless the caller has set another one", () => {
  // The call isn't awaited: `sent()` works on the next line only because `http` is called before
  // anything asynchronous happens.
  void $API.game.getSpectateList(7)
  expect(sent()).toEqual({ sig, uId: 'me', gId: 7 })
  void $API.user.getUserInfo({ actionType: 'profile', yUId: 'you', uId: 'you' })
  expect(sent()).toEqual({ sig, uId: 'you', yUId: 'you', actionType: 'profile' })
})

test('requests that need no account never contain the account key', () => {
  for (const ask of [$API.game.getDownloadData, $API.myCommon.getSysFile, $API.user.getVersion]) {
    void ask()
    expect(sent()).not.toHaveProperty('uId')
  }
})

test.each([
  ['vote', () => $API.game.tSubmit({ gId: 7, actionType: 'tmvote', vote: 1 }), 2500],
  ['end of a speech', () => $API.game.submitAction({ gId: 7, actionType: 'vover' }), 2500],
  [
    'end of a speech in a storyteller game',
    () => $API.gameC.submitAction({ gId: 7, actionType: 'ostravelvover' }),
    2500,
  ],
  ['end of a discussion face to face', () => $API.gameF.overteamdis({ gId: 7 }), 2500],
  ['state of a room', () => $API.gameC.getOstravelStatus({ gId: 7, lastMId: 0 }), 10_000],
  ['assassination that may cost diamonds', () => $API.game.attack({ gId: 7, seqId: 1 }), 10_000],
  ['entering a room', () => $API.game.submitAction({ gId: 7, actionType: 'join' }), 10_000],
  ['leaving a room', () => $API.game.submitAction({ gId: 7, actionType: 'leave' }), 10_000],
])(
  'moves time out sooner than other requests, also when they are repeated: %s',
  async (_, call, replyTimeout) => {
    vi.useFakeTimers()
    // Each try fails after 2.5 seconds of simulated time.
    http.mockImplementation(async () => {
      await vi.advanceTimersByTimeAsync(2500)
      throw new Error('timeout')
    })
    for (let tries = 0; tries < 2; tries++) await expect(call()).rejects.toThrow()
    // Comparing the whole list also proves that each of the two tries sent exactly one request.
    expect(http.mock.calls.map(([{ timeout }]) => timeout)).toEqual([replyTimeout, replyTimeout])
    vi.useRealTimers()
  },
)

const phone = { telNum: '13900000001', verifyCode: '1234', deviceId: '', deviceOs: '' }
test.each([
  ['invite code', () => $API.user.bindInviteCode({ inviteCode: 'ABC' })],
  ['SMS code', () => $API.user.getAuthCode({ telNum: phone.telNum, areaCode: 86 })],
  ['sign-in by SMS', () => $API.user.sendCode({ ...phone, type: 4, areaCode: 86 })],
  ['linking a phone number', () => $API.user.wehcatBindPhone({ ...phone, type: 1, code: 'wx-1' })],
  ['sex', () => $API.user.updateSex({ sex: 2 })],
  ['teen mode', () => $API.user.setJuvenile({ pass: '1234', rePass: '1234', young_status: 1 })],
  ['deleting an account', () => $API.user.loginoff({ ...phone, reason: '' })],
  ['prize', () => $API.user.reportRegBouns(7)],
  ['daily check-in', () => $API.activity.getSignin()],
  ['check-in with a pass', () => $API.activity.getSignwarorder({ bonus_id: 7 })],
  ['task', () => $API.activity.getTaskreceivereward({ taskId: 7 })],
  ['party room', () => $API.leisure.Createamuse({ roomName: '', roomTag: '', roomPic: '' })],
  ['check-in of a family', () => $API.jiazu.signin({ family_id: 7 })],
])('a repeated request keeps its requestId until a reply has arrived: %s', async (_, ask) => {
  vi.useFakeTimers()
  const answered = http.getMockImplementation()!
  http.mockRejectedValue(new Error('lost'))
  // The timers must run while the call is pending: if it waits between tries, awaiting it alone
  // would never end.
  await Promise.all([expect(ask()).rejects.toThrow(), vi.runAllTimersAsync()])
  http.mockImplementation(answered)
  await ask()
  await ask()
  vi.useRealTimers()
  const ids = http.mock.calls.map(([{ query, form }]) => (query ?? form).requestId)
  // The last call follows an answered one, so it needs a new id. With one lost try the ids are a,
  // a, b: removing b leaves a single distinct id, and b differs from it.
  const next = ids.pop()
  expect(new Set(ids).size).toBe(1)
  expect(next).not.toBe(ids[0])
})
