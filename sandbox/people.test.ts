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

vi.mock('./sockets', async (original) => ({ ...(await original<object>()), push: vi.fn() }))

const idOf = ({ record }: Player) => record.userBase.tolvaneId

/** Calls a route; a refusal comes back as its text. */
const ask = <Reply = unknown>(player: Player, path: string, params: object = {}): Reply => {
  const texts = Object.entries(params).map(([name, value]) => [name, String(value)])
  try {
    return (routes as Record<string, (call: object) => unknown>)[path]({
      player,
      params: Object.fromEntries(texts),
    }) as Reply
  } catch (error) {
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
  vi.mocked(push).mockClear()
})

it.each([
  [
    'has left the room',
    '对方已离开房间',
    (gId: number) => ask(other, 'g/submitaction', { gId, actionType: 'leave' }),
  ],
  ['is there', undefined, () => {}],
  ['blocked the giver', '对方暂时无法收到你的礼物', () => accountOf(other).blocked.add(one), 0],
  ['blocked him, and sits in his room', undefined, () => accountOf(other).blocked.add(one)],
  [
    'gets it from a minor',
    '青少年模式下无法使用充值送礼功能',
    () => (accountOf(one).youngPass = 'x'),
  ],
])('a gift to somebody who %s: %s', (_, refusal, before, place?: number) => {
  const room = lobby.open()
  for (const player of [one, other]) lobby.enter(player, room, 'join')
  const { gId } = room.table
  before(gId)
  const gift = { uId: one.uId, yUId: idOf(other), giftId: 1, giftCount: 1, giftType: 1 }
  const giftArr = JSON.stringify([{ ...gift, gId: place ?? gId }])
  expect(ask(one, 'g/sgift', { giftArr })).toEqual(
    refusal ?? expect.objectContaining({ coinNum: 4999 }),
  )
  expect(one.record.userAsset.coinNum).toBe(refusal ? 5000 : 4999)
})

it.each([
  ['hears', 2, false],
  ['does not hear', 0, true],
])('a player %s who follows and invites him', (_, count, isBlocked) => {
  if (isBlocked) accountOf(other).blocked.add(one)
  const room = lobby.open()
  lobby.enter(one, room, 'join')
  const follow = { actionType: 'add', yUId: idOf(other) }
  ask(one, 'fl/flaction', follow)
  ask(one, 'fl/flaction', follow)
  const invitation = { receiver_id: idOf(other), talk_type: 1, game_id: room.table.gId }
  const refusal = isBlocked ? '对方暂时无法收到你的邀请' : undefined
  expect(ask(one, 'api/v1/talk/message/invite', invitation)).toBe(refusal)
  const notices = vi.mocked(push).mock.calls.filter(([, { event }]) => event === 'PushNotice')
  expect(notices.map(([player]) => player)).toEqual(Array(count).fill(other))
})

it('puts a prize into the bag of the shop, once', () => {
  const { id } = offerPrize(one, '新人注册', 2)
  const claim = () => ask(one, 'u/receivebonus', { id })
  expect([claim(), claim()]).toEqual([undefined, '奖品已领取'])
  const { bagList } = ask<{ bagList: object[] }>(one, 'u/userbag')
  expect(bagList).toEqual([expect.objectContaining({ name: '加时卡', nums: 2 })])
})

it.each([
  ['a robot who sits in a room invites there', true, 12],
  ['a robot who sits nowhere only answers', false, 1],
])('asked for a game, %s', async (_, sits, type) => {
  const robot = createPlayer({ isBot: true })
  const room = lobby.open()
  // Robots stay for a person.
  if (sits) for (const player of [one, robot]) lobby.enter(player, room, 'join')
  ask(one, 'api/v1/talk/message/text', { receiver_id: idOf(robot), talk_type: 1, text: '开局吗' })
  skipTime(2000)
  const records = () =>
    ask<TalkRecords>(one, 'api/v1/talk/records', { receiver_id: idOf(robot), talk_type: 1 })
  await vi.waitFor(() => expect(records().rows).toHaveLength(2))
  const [{ msg_type, zroom_id }] = records().rows
  expect([msg_type, zroom_id]).toEqual([type, sits ? room.zId : undefined])
})

it('gives an hour a day to a player in teen mode', () => {
  // Each heartbeat stands for half an hour.
  setClockSpeed(300)
  const beats = () => [1, 2, 3].map(() => isTeenTimeUp(one))
  expect(beats()).toEqual([false, false, false])
  accountOf(one).youngPass = 'x'
  expect(beats()).toEqual([false, false, true])
  skipTime(24 * 3600_000)
  expect(beats()).toEqual([false, false, true])
  setClockSpeed(1)
})

/** A family with applicants, who wait in this order. */
const family = (...applicants: readonly Player[]) => {
  createClubWithApplicants(one, '家', '', '')
  const club = clubOf(one)!
  for (const player of applicants) ask(player, 'family/join', { family_id: club.id })
  const ids = [...club.applications.keys()]
  const decide = (examine_status: 1 | 2, ...examine_ids: number[]) =>
    ask(one, 'family/examine', { examine_status, examine_ids })
  return { club, ids, decide }
}

it('sells packs for a family for gold diamonds to who asks again', () => {
  const { club } = family()
  const asset = Object.assign(one.record.userAsset, { coinNum: 145, goldCoinNum: 50 })
  const buy = () => ask(one, 'family/refuel', { family_id: club.id, count: 1 })
  expect([buy(), asset.goldCoinNum]).toEqual(['钻石不足，可使用金钻混合支付', 50])
  expect([buy(), asset.goldCoinNum]).toEqual([undefined, 14])
})

it('decides on those who still wait, and keeps an applicant whom a full family has no place for', () => {
  const [late, last] = [createPlayer(), createPlayer()]
  const { club, ids, decide } = family(other, late, last)
  decide(2, ids[0])
  expect(decide(1, ids[0], ids[1])).toBe('部分申请已被处理')
  expect([club.members.has(other), club.members.has(late)]).toEqual([false, true])

  while (club.members.size < 60) club.members.add(createPlayer())
  expect(decide(1, ids[2])).toBe('家族人数已满')
  expect([...club.applications.keys()]).toEqual([ids[2]])
})

it('lets a member go, whom only managers may send away, and keeps the leader', () => {
  const late = createPlayer()
  const { club } = family()
  for (const player of [other, late]) admit(club, player)
  const remove = (player: Player, gone: Player) =>
    ask(player, 'family/detachment', { family_id: club.id, user_ids: idOf(gone) })
  remove(other, late)
  remove(late, late)
  remove(one, one)
  expect([...club.members]).toEqual([one, other])
})

it('lets nobody hold on to a deleted account', async () => {
  const telNum = '13900000099'
  accountOf(one).phone = `86${telNum}`
  const vice = createPlayer()
  const { club } = family(other, vice)
  for (const player of [other, vice]) admit(club, player)
  ask(one, 'family/commission', { family_id: club.id, yUId: idOf(vice) })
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
  const verifyCode = /\d{4}/.exec(outbox[0].text)![0]
  const reason = '我不想再玩这个游戏了'
  expect(ask(one, 'sys/loginoff', { telNum, verifyCode, reason })).toBeUndefined()

  expect([club.leader, club.members.has(one), room.host]).toEqual([vice, false, other])
  expect(other.record.userFollow).toMatchObject({ followNum: 0, fansNum: 0 })
  ask(other, 'api/v1/talk/message/text', { ...talk, text: '再见' })
  const { rows } = ask<TalkRecords>(other, 'api/v1/talk/records', talk)
  expect(rows!.map(({ content, send_status }) => [content, send_status])).toEqual([
    ['再见', 0],
    ['在吗', 1],
  ])
})
