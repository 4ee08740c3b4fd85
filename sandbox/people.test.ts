// @vitest-environment node
import { beforeEach, expect, it, vi } from 'vitest'
import type { TalkRecords } from '../src/records'
import { accountOf, createPlayer } from './accounts'
import { routes } from './areas'
import { signin } from './areas/signin'
import { setClockSpeed, skipTime } from './clock'
import { admit, clubOf, createClubWithApplicants } from './families'
import { offerPrize } from './prizes'
import { lobby } from './rooms'
import { outbox } from './sms'
import { push } from './sockets'
import { isTeenTimeUp } from './teenTime'
import { type Player, Refusal } from './world'

// Only `push` is replaced, so that tests can count notices; the rest of the module stays real.
vi.mock('./sockets', async (original) => ({ ...(await original<object>()), push: vi.fn() }))

const idOf = ({ record }: Player) => record.userBase.tolvaneId

/** Calls a route and returns its reply. If the route refuses, returns the text of the refusal. */
const ask = <Reply = unknown>(player: Player, path: string, params: object = {}): Reply => {
  // Values become strings, as in a real request: the array [3, 4] arrives as "3,4".
  const texts = Object.entries(params).map(([name, value]) => [name, String(value)])
  try {
    return (routes as Record<string, (call: object) => unknown>)[path]({
      player,
      params: Object.fromEntries(texts),
    }) as Reply
  } catch (error) {
    // A refusal is an expected reply that tests compare as text. Other errors must still fail the
    // test.
    if (error instanceof Refusal) return error.text as Reply
    throw error
  }
}

let [one, other]: Player[] = []
beforeEach(() => {
  ;[one, other] = ['甲', '乙'].map((nickName) => {
    const player = createPlayer({ nickName, coins: 5000 })
    player.signedIn = true
    return player
  })
  // The mock is shared by the tests, so calls left from an earlier one would be counted as
  // notices.
  vi.mocked(push).mockClear()
})

// Each row has a name, the expected refusal (undefined if the gift succeeds), a step that prepares
// the case, and optionally the `gId` to send instead of the room's.
it.each([
  [
    'has left the room',
    '对方已离开房间',
    (gId: number) => ask(other, 'g/submitaction', { gId, actionType: 'leave' }),
  ],
  ['is in the same room', undefined, () => {}],
  [
    'has blocked the sender, outside of rooms',
    '对方暂时无法收到你的礼物',
    () => accountOf(other).blocked.add(one),
    0,
  ],
  [
    'has blocked the sender, but is in the same room',
    undefined,
    () => accountOf(other).blocked.add(one),
  ],
  [
    'gets it from a player in teen mode',
    '青少年模式下无法使用充值送礼功能',
    () => (accountOf(one).youngPass = 'x'),
  ],
])('a gift to a player who %s: %s', (_, refusal, before, place?: number) => {
  const room = lobby.open()
  for (const player of [one, other]) lobby.enter(player, room, 'join')
  const { gId } = room.table
  // This runs once both players are in the room, so leaving or blocking changes an existing
  // situation.
  before(gId)
  const gift = { uId: one.uId, yUId: idOf(other), giftId: 1, giftCount: 1, giftType: 1 }
  // `??` keeps a `place` of 0, which stands for a gift outside of rooms; `||` would replace it
  // with the room's game.
  const giftArr = JSON.stringify([{ ...gift, gId: place ?? gId }])
  expect(ask(one, 'g/sgift', { giftArr })).toEqual(
    refusal ?? expect.objectContaining({ coinNum: 4999 }),
  )
  // A refused gift must cost nothing: the balance stays at 5000 instead of dropping to 4999.
  expect(one.record.userAsset.coinNum).toBe(refusal ? 5000 : 4999)
})

it.each([
  ['gets', 2, false],
  ['who has blocked the sender gets no', 0, true],
])('a player %s notices about a new follower and an invitation', (_, count, isBlocked) => {
  if (isBlocked) accountOf(other).blocked.add(one)
  const room = lobby.open()
  lobby.enter(one, room, 'join')
  const follow = { actionType: 'add', yUId: idOf(other) }
  ask(one, 'fl/flaction', follow)
  // Following again changes nothing and must not send a second notice: one for the follow and one
  // for the invitation make 2.
  ask(one, 'fl/flaction', follow)
  const invitation = { receiver_id: idOf(other), talk_type: 1, game_id: room.table.gId }
  const refusal = isBlocked ? '对方暂时无法收到你的邀请' : undefined
  expect(ask(one, 'api/v1/talk/message/invite', invitation)).toBe(refusal)
  // `push` carries other events too, so only notices are kept. Comparing the recipients then
  // checks both their number and that none went to the sender.
  const notices = vi.mocked(push).mock.calls.filter(([, { event }]) => event === 'PushNotice')
  expect(notices.map(([player]) => player)).toEqual(Array(count).fill(other))
})

it("puts a claimed prize into the shop's bag only once", () => {
  const { id } = offerPrize(one, '新人注册', 2)
  const claim = () => ask(one, 'u/receivebonus', { id })
  // The second claim finds no prize under the id, so the bag below holds 2 cards, not 4.
  expect([claim(), claim()]).toEqual([undefined, '奖品已领取'])
  const { bagList } = ask<{ bagList: object[] }>(one, 'u/userbag')
  expect(bagList).toEqual([expect.objectContaining({ name: '加时卡', nums: 2 })])
})

it.each([
  ['a robot in a room invites the player to it', true, 12],
  ['a robot without a room only replies', false, 1],
])('when a player asks for a game, %s', async (_, sits, type) => {
  const robot = createPlayer({ isBot: true })
  const room = lobby.open()
  // The robot stays in the room because a real player is there.
  if (sits) for (const player of [one, robot]) lobby.enter(player, room, 'join')
  ask(one, 'api/v1/talk/message/text', { receiver_id: idOf(robot), talk_type: 1, text: '开局吗' })
  // The robot answers after a delay on the sandbox clock. Skipping ahead avoids a real wait, but
  // the reply may still arrive asynchronously, hence `waitFor`.
  skipTime(2000)
  const records = () =>
    ask<TalkRecords>(one, 'api/v1/talk/records', { receiver_id: idOf(robot), talk_type: 1 })
  await vi.waitFor(() => expect(records().rows).toHaveLength(2))
  // Records come newest first, so the first row is the robot's reply and the second is the
  // player's question.
  const [{ msg_type, zroom_id }] = records().rows
  expect([msg_type, zroom_id]).toEqual([type, sits ? room.zId : undefined])
})

it('allows one hour a day in teen mode', () => {
  // The app sends a heartbeat every 6 seconds: at 300 times the speed, that is half an hour.
  setClockSpeed(300)
  // Three heartbeats stand for 3 × 6 s × 300, or 90 minutes.
  const beats = () => [1, 2, 3].map(() => isTeenTimeUp(one))
  expect(beats()).toEqual([false, false, false])
  accountOf(one).youngPass = 'x'
  // The third beat passes the hour. The beats before teen mode must not count, or the first one
  // here would already be too late.
  expect(beats()).toEqual([false, false, true])
  // A day later the date differs, which clears the daily counts, so the allowance starts again.
  skipTime(24 * 3600_000)
  expect(beats()).toEqual([false, false, true])
  // The clock is shared, so later tests would otherwise run at 300 times the speed.
  setClockSpeed(1)
})

/** Founds a family to which these players apply, in this order. */
const family = (...applicants: readonly Player[]) => {
  createClubWithApplicants(one, '家', '', '')
  const club = clubOf(one)!
  for (const player of applicants) ask(player, 'family/join', { family_id: club.id })
  // The keys keep the order of application, so `ids[0]` belongs to the first applicant.
  const ids = [...club.applications.keys()]
  // Status 1 accepts and 2 rejects; several ids can be decided in one call.
  const decide = (examine_status: 1 | 2, ...examine_ids: number[]) =>
    ask(one, 'family/examine', { examine_status, examine_ids })
  return { club, ids, decide }
}

it('takes gold diamonds for a family pack once the player repeats the purchase', () => {
  const { club } = family()
  // `Object.assign` returns the player's own asset object, so later reads of `asset` show what the
  // purchase took.
  const asset = Object.assign(one.record.userAsset, { coinNum: 145, goldCoinNum: 50 })
  const buy = () => ask(one, 'family/refuel', { family_id: club.id, count: 1 })
  // The array is evaluated from left to right, so the balance is read after the purchase. The
  // first attempt only asks for consent and leaves 50; the repeat takes 36 and leaves 14.
  expect([buy(), asset.goldCoinNum]).toEqual(['钻石不足，可使用金钻混合支付', 50])
  expect([buy(), asset.goldCoinNum]).toEqual([undefined, 14])
})

it('decides only on open applications, and keeps them while the family is full', () => {
  const [late, last] = [createPlayer(), createPlayer()]
  const { club, ids, decide } = family(other, late, last)
  decide(2, ids[0])
  // One id is already rejected and the other is open. The reply reports this, yet the open
  // application is still accepted.
  expect(decide(1, ids[0], ids[1])).toBe('部分申请已被处理')
  expect([club.members.has(other), club.members.has(late)]).toEqual([false, true])

  // The family has the leader and `late`, so 58 new members fill it to 60.
  while (club.members.size < 60) club.members.add(createPlayer())
  expect(decide(1, ids[2])).toBe('家族人数已满')
  // The failed acceptance must not use up the application, so that it can be decided once there is
  // room.
  expect([...club.applications.keys()]).toEqual([ids[2]])
})

it('members may leave a family, only managers may remove others, and the leader must stay', () => {
  const late = createPlayer()
  const { club } = family()
  for (const player of [other, late]) admit(club, player)
  const remove = (player: Player, gone: Player) =>
    ask(player, 'family/detachment', { family_id: club.id, user_ids: idOf(gone) })
  // `ask` hands refusals back as text, so a refused removal doesn't end the test; the final member
  // list is what counts.
  remove(other, late)
  remove(late, late)
  remove(one, one)
  expect([...club.members]).toEqual([one, other])
})

it('removes a deleted account from family, room and followers, but keeps its chats', async () => {
  const telNum = '13900000099'
  // The stored number starts with the country code, while the requests below send `telNum` without
  // it.
  accountOf(one).phone = `86${telNum}`
  const vice = createPlayer()
  const { club } = family(other, vice)
  for (const player of [other, vice]) admit(club, player)
  // `other` was admitted first, so the later check on the leader shows that the office decides the
  // succession, not the order of joining.
  ask(one, 'family/commission', { family_id: club.id, yUId: idOf(vice) })
  // Following in both directions lets the test check that `other` loses both a follower and a
  // followed player.
  for (const [from, to] of [
    [one, other],
    [other, one],
  ])
    ask(from, 'fl/flaction', { actionType: 'add', yUId: idOf(to) })
  const talk = { receiver_id: idOf(one), talk_type: 1 }
  ask(other, 'api/v1/talk/message/text', { ...talk, text: '在吗' })
  const room = lobby.open()
  for (const player of [one, other]) lobby.enter(player, room, 'join')

  await signin['sys/vcode']!({ params: { telNum, areaCode: '+86' }, player: one })
  // The newest text message comes first in the outbox, so this reads the code just requested.
  const verifyCode = /\d{4}/.exec(outbox[0].text)![0]
  const reason = '我不想再玩这个游戏了'
  expect(ask(one, 'sys/loginoff', { telNum, verifyCode, reason })).toBeUndefined()

  expect([club.leader, club.members.has(one), room.host]).toEqual([vice, false, other])
  expect(other.record.userFollow).toMatchObject({ followNum: 0, fansNum: 0 })
  // Writing to the deleted account is still recorded, but with `send_status` 0, while the message
  // from before keeps 1.
  ask(other, 'api/v1/talk/message/text', { ...talk, text: '再见' })
  const { rows } = ask<TalkRecords>(other, 'api/v1/talk/records', talk)
  expect(rows!.map(({ content, send_status }) => [content, send_status])).toEqual([
    ['再见', 0],
    ['在吗', 1],
  ])
})
