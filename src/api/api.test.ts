import { beforeEach, expect, test, vi } from 'vitest'
import { sig } from '@/config'
import { storage } from '@/kit'
import { $API } from '.'

const http = vi.hoisted(() => vi.fn())
vi.mock('@/kit', async (original) => ({ ...(await original<object>()), http }))

/** What the last call sent. */
const sent = () => http.mock.lastCall?.[0].query ?? http.mock.lastCall?.[0].form

beforeEach(() => {
  http.mockClear().mockResolvedValue({ status: 200, body: { error: { errno: 200 } } })
  storage.set('uid', 'me')
})

test('a call goes out in the name of the player, or of the account that its caller names', () => {
  void $API.game.getSpectateList(7)
  expect(sent()).toEqual({ sig, uId: 'me', gId: 7 })
  void $API.user.getUserInfo({ actionType: 'profile', yUId: 'you', uId: 'you' })
  expect(sent()).toEqual({ sig, uId: 'you', yUId: 'you', actionType: 'profile' })
})

test('what everybody may ask for never tells who asks', () => {
  for (const ask of [$API.game.getDownloadData, $API.myCommon.getSysFile, $API.user.getVersion]) {
    void ask()
    expect(sent()).not.toHaveProperty('uId')
  }
})

test.each([
  ['vote', () => $API.game.tSubmit({ gId: 7, actionType: 'tmvote', vote: 1 }), 2500],
  ['end of a speech', () => $API.game.submitAction({ gId: 7, actionType: 'vover' }), 2500],
  [
    'end of a speech by day',
    () => $API.gameC.submitAction({ gId: 7, actionType: 'ostravelvover' }),
    2500,
  ],
  ['end of a talk face to face', () => $API.gameF.overteamdis({ gId: 7 }), 2500],
  ['state of a room', () => $API.gameC.getOstravelStatus({ gId: 7, lastMId: 0 }), 10_000],
  ['knife that may be paid', () => $API.game.attack({ gId: 7, seqId: 1 }), 10_000],
  ['way into a room', () => $API.game.submitAction({ gId: 7, actionType: 'join' }), 10_000],
  ['way out', () => $API.game.submitAction({ gId: 7, actionType: 'leave' }), 10_000],
])(
  'on a slow line each try waits as long as its moment lasts: %s',
  async (_, call, replyTimeout) => {
    vi.useFakeTimers()
    http.mockImplementation(async () => {
      await vi.advanceTimersByTimeAsync(2500)
      throw new Error('timeout')
    })
    for (let tries = 0; tries < 2; tries++) await expect(call()).rejects.toThrow()
    expect(http.mock.calls.map(([{ timeout }]) => timeout)).toEqual([replyTimeout, replyTimeout])
    vi.useRealTimers()
  },
)

const phone = { telNum: '13900000001', verifyCode: '1234', deviceId: '', deviceOs: '' }
test.each([
  ['invite code', () => $API.user.bindInviteCode({ inviteCode: 'ABC' })],
  ['SMS code', () => $API.user.getAuthCode({ telNum: phone.telNum, areaCode: 86 })],
  ['sign-in by SMS', () => $API.user.sendCode({ ...phone, type: 4, areaCode: 86 })],
  ['binding of a number', () => $API.user.wehcatBindPhone({ ...phone, type: 1, code: 'wx-1' })],
  ['sex', () => $API.user.updateSex({ sex: 2 })],
  ['teen mode', () => $API.user.setJuvenile({ pass: '1234', rePass: '1234', young_status: 1 })],
  ['end of an account', () => $API.user.loginoff({ ...phone, reason: '' })],
  ['prize', () => $API.user.reportRegBouns(7)],
  ['day of the sign-in card', () => $API.activity.getSignin()],
  ['day of the pass', () => $API.activity.getSignwarorder({ bonus_id: 7 })],
  ['task', () => $API.activity.getTaskreceivereward({ taskId: 7 })],
  ['party room', () => $API.leisure.Createamuse({ roomName: '', roomTag: '', roomPic: '' })],
  ["family's sign-in", () => $API.jiazu.signin({ family_id: 7 })],
])('who tries again after a lost answer hears what was done: %s', async (_, ask) => {
  vi.useFakeTimers()
  const answered = http.getMockImplementation()!
  http.mockRejectedValue(new Error('lost'))
  await Promise.all([expect(ask()).rejects.toThrow(), vi.runAllTimersAsync()])
  http.mockImplementation(answered)
  await ask()
  await ask()
  vi.useRealTimers()
  const ids = http.mock.calls.map(([{ query, form }]) => (query ?? form).requestId)
  const next = ids.pop()
  expect(new Set(ids).size).toBe(1)
  expect(next).not.toBe(ids[0])
})
