// @vitest-environment node
import { createConnection } from 'node:net'
import sharp from 'sharp'
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest'
import { WebSocket } from 'ws'
import type { UserRecord } from '../src/records'
import { now, skipTime } from './clock'
import { countForTournament } from './events/tournament'
import { type Sandbox, startSandbox } from './server'
import { doneEver } from './progress'
import { outbox } from './sms'
import { charge } from './wallet'
import { byTolvaneId, players, Refusal } from './world'

type Params = Record<string, string | number>

/** A reply of the game server or the messaging server, with the fields that these tests read. */
interface Reply {
  /**
   * The game server puts its result into error.errno, while the messaging server uses code,
   * message and data. A real reply therefore has just some of these fields.
   */
  readonly error: { readonly errno: number; readonly data?: unknown }
  readonly code: number
  readonly data: never
  readonly uId: string
  readonly needReg: number
  readonly needBindPhone: number
  readonly userList: { readonly user: UserRecord[] }
}

/**
 * One server runs for the whole file. Players, balances and purchases outlive the test that made
 * them, so a test that depends on a balance sets it first.
 */
let sandbox: Sandbox

// Without options, the server takes a free port and serves no app, so an unknown first path
// segment gives 404.
beforeAll(async () => {
  sandbox = await startSandbox()
})
afterEach(() => sandbox.control.reset())
afterAll(() => sandbox.close())

/**
 * Gives the same encoding to GET queries and POST bodies, which the router parses alike. Numbers
 * become strings here.
 */
const form = (params: Params) =>
  new URLSearchParams(Object.entries(params).map(([name, value]) => [name, String(value)]))

const get = async (path: string, params: Params = {}): Promise<Reply> =>
  (await fetch(`${sandbox.url}${path}?${form(params)}`)).json() as Promise<Reply>

const post = async (path: string, params: Params = {}): Promise<Reply> =>
  (await fetch(sandbox.url + path, { method: 'POST', body: form(params) })).json() as Promise<Reply>

/**
 * Reads the code straight from the outbox array, because the servers run in the same process as
 * the tests. It relies on the newest message being at index 0, and returns an empty string if
 * there is no message.
 */
async function smsCode(telNum: string): Promise<string> {
  await post('api/sys/vcode', { telNum, areaCode: '+86' })
  return /\d{4}/.exec(outbox[0]?.text ?? '')?.[0] ?? ''
}

/**
 * Requests a fresh code for every sign-in, since a code works only once. The default device is the
 * same each time, so only a test that names another device simulates a second phone.
 */
const signIn = async (telNum: string, deviceId = 'phone'): Promise<Reply> =>
  post('api/sys/login', { telNum, verifyCode: await smsCode(telNum), deviceId })

/**
 * Resolves once the socket is open. The returned events array keeps growing afterwards, so tests
 * poll it with vi.waitFor.
 */
async function connect(uId: string) {
  const socket = new WebSocket(`${sandbox.url.replace('http', 'ws')}wss/default.io?uId=${uId}`)
  const events: string[] = []
  // Listen before waiting for the connection to open, so that a push sent right after opening
  // isn't missed.
  socket.on('message', (text) => events.push((JSON.parse(String(text)) as { event: string }).event))
  await new Promise((resolve) => socket.once('open', resolve))
  return { socket, events }
}

// The number belongs to none of the seeded players, so the first sign-in has to register it.
// Completing the profile then makes needReg 0 at the second sign-in.
test('a new number registers once, and a second device signs the first one out', async () => {
  const first = await signIn('13900000001', 'phone')
  expect(first).toMatchObject({ error: { errno: 200 }, needReg: 1 })
  await get('api/u/update', { uId: first.uId, nickName: '快乐的斑马', sex: 2, birthday: '' })
  const { socket, events } = await connect(first.uId)

  const second = await signIn('13900000001', 'tablet')
  expect(second.needReg).toBe(0)
  // Wait for the close before looking at the events: no message can arrive after it, so the list
  // is final.
  await vi.waitFor(() => expect(socket.readyState).toBe(WebSocket.CLOSED))
  expect(events).toContain('loginout')
  // Signing in again gives the same player a new uId. The old one is refused with 401, although
  // the account still exists.
  expect((await get('api/u/wallet', { uId: first.uId })).error.errno).toBe(401)
  expect((await get('api/u/wallet', { uId: second.uId })).error.errno).toBe(200)

  await post('api/sys/logout', { uId: second.uId })
  expect((await get('api/u/wallet', { uId: second.uId })).error.errno).toBe(401)
})

test('an SMS code is valid once, for one purpose', async () => {
  const { uId } = await signIn('13900000002')
  const reason = '我不想再玩这个游戏了'
  const telNum = '13900000002'
  const verifyCode = await smsCode(telNum)
  // Picks a code that surely differs from the real one, even if the real one happens to be 0000.
  const wrong = verifyCode === '0000' ? '1111' : '0000'
  expect((await post('api/sys/login', { telNum, verifyCode: wrong })).error.errno).toBe(500)
  // The code was first used for signing in, so it isn't valid for deleting the account.
  expect((await post('api/sys/loginoff', { uId, telNum, verifyCode, reason })).error.errno).toBe(
    500,
  )
  // Now the right code fails for its right purpose too, because the attempts above have used it
  // up.
  expect((await post('api/sys/login', { telNum, verifyCode })).error.errno).toBe(500)

  // This code is genuine and unused, but it was sent to a number that isn't the one of the
  // account.
  const strange = { telNum: '13900000003', verifyCode: await smsCode('13900000003') }
  expect((await post('api/sys/loginoff', { uId, ...strange, reason })).error.errno).toBe(500)
  const own = { telNum, verifyCode: await smsCode(telNum) }
  expect((await post('api/sys/loginoff', { uId, ...own, reason })).error.errno).toBe(200)
  // After the deletion the number is free again, so signing in starts a new registration.
  expect((await signIn(telNum)).needReg).toBe(1)
})

test('an identity from QQ can be bound to a phone number only on the device that signed in with it', async () => {
  const openId = 'qq-1234'
  const qq = { openId, accessToken: 'token', deviceId: 'phone' }
  // An unknown identity gets an empty uId, so nobody is signed in until a phone number is bound.
  expect(await get('api/sys/qlogin', qq)).toMatchObject({ uId: '', needBindPhone: 1 })
  // Each attempt gets its own SMS code. A refusal is thus due to the identity or the device, not
  // to a used code.
  const bind = async (deviceId: string, qqOpenId = openId): Promise<Reply> => {
    const telNum = '13900000004'
    const verifyCode = await smsCode(telNum)
    return get('api/sys/bindphone', { type: 3, qqOpenId, deviceId, telNum, verifyCode })
  }
  expect((await bind('phone', 'qq-never-seen')).error.errno).toBe(500)
  expect((await bind('tablet')).error.errno).toBe(500)
  const bound = await bind('phone')
  expect(bound).toMatchObject({ error: { errno: 200 }, needReg: 1 })
  const { tolvaneId } = players.get(bound.uId)!.record.userBase
  const again = await get('api/sys/qlogin', qq)
  // Compare the tolvaneId, which stays with the player, because the uId can change with each
  // sign-in.
  expect(players.get(again.uId)?.record.userBase.tolvaneId).toBe(tolvaneId)
})

test('a new player gets notices only after completing the profile, and then rewards but no offers', async () => {
  sandbox.control.notices({ on: '1' })
  // With binding switched off, the QQ sign-in returns a usable uId at once, without a phone
  // number.
  sandbox.control.bindphone({ on: '0' })
  const { uId } = await get('api/sys/qlogin', { openId: 'qq-new', accessToken: 'token' })
  // This connection exists before the profile is complete. Saving the profile closes it, and the
  // app has to connect again to get its notices.
  const early = await connect(uId)
  await get('api/u/update', { uId, nickName: '新来的' })
  await vi.waitFor(() => expect(early.socket.readyState).toBe(WebSocket.CLOSED))
  expect(early.events).toEqual([])
  const { events } = await connect(uId)
  await vi.waitFor(() =>
    expect(events).toEqual(expect.arrayContaining(['LoginNotice', 'MedalNotice'])),
  )
  // The check above ignores duplicates, so count the notices separately.
  expect(events.filter((event) => event === 'LoginNotice')).toHaveLength(1)
})

test('a request that the browser repeats is carried out once', async () => {
  const { uId } = await signIn('13800000008')
  const { userAsset } = players.get(uId)!.record
  // Fix both balances, since the amounts below are exact: one draw costs 10 diamonds.
  Object.assign(userAsset, { coinNum: 100, goldCoinNum: 100 })
  const draw = (raffle_nums: number, requestId: string) =>
    get('api/g/raffle', { uId, raffle_nums, requestId })
  const first = await draw(1, 'a')
  // The same requestId returns the stored reply and takes nothing: 100 - 10 = 90, not 80. A new id
  // below counts as a new draw.
  expect(await draw(1, 'a')).toEqual(first)
  expect(userAsset.coinNum).toBe(90)
  await draw(1, 'b')
  expect(userAsset.coinNum).toBe(80)
  // The player has too few diamonds, and hasn't agreed to pay the rest with gold diamonds.
  const refused = await draw(10, 'c')
  expect(refused.error.errno).toBe(435)
  // A repeated purchase normally accepts the offer to pay with gold diamonds. With the same
  // requestId it is only the browser's repetition, so it must return the same refusal and leave
  // both balances alone.
  expect(await draw(10, 'c')).toEqual(refused)
  expect(userAsset).toMatchObject({ coinNum: 80, goldCoinNum: 100 })
})

test('teen mode ends only with its password, and five wrong attempts block it', async () => {
  const { uId } = await signIn('13800000007')
  // Status 1 turns teen mode on and 2 turns it off. The password is sent twice, as if the player
  // had confirmed it correctly.
  const set = async (young_status: number, pass: string) =>
    (await get('api/sync/youngpass', { uId, young_status, pass, rePass: pass })).error.errno
  const status = () => get('api/sync/status', { uId })
  // The calls run one after the other: a password of two digits is refused, 1234 is accepted, and
  // a wrong password can't turn the mode off.
  expect([await set(1, '12'), await set(1, '1234'), await set(2, '9999')]).toEqual([500, 200, 500])
  expect(await status()).toMatchObject({ youngStatus: '1' })
  expect(await set(2, '1234')).toBe(200)
  expect(await status()).toMatchObject({ youngStatus: '2' })

  await set(1, '1234')
  for (let guess = 0; guess < 5; guess += 1) await set(2, '9999')
  // The password is right this time, so only the block after five wrong attempts can cause the
  // refusal.
  expect(await set(2, '1234')).toBe(500)
})

test('no reply contains the account key of another player', async () => {
  const { uId } = await signIn('13800000001')
  const { uId: other } = await signIn('13800000002')
  // Players are addressed by their tolvaneId, which others may see. The uId is the key that signs
  // requests in, so it must not leak.
  const tolvaneId = players.get(other)?.record.userBase.tolvaneId ?? 0
  const talk = { uId, receiver_id: tolvaneId, talk_type: 1 }
  // Send a message first, so that the list of talks and the records have something to say about
  // the other player.
  await post('im/api/v1/talk/message/text', { ...talk, text: '你好' })
  const replies = await Promise.all([
    get('api/u/userlistaction', { uId, actionType: 'search', tolvaneId }),
    get('api/u/userlistaction', { uId, actionType: 'follow' }),
    get('api/u/userlistaction', { uId, actionType: 'fan' }),
    get('im/api/v1/talk/list', { uId }),
    get('im/api/v1/talk/records', { ...talk, record_id: 0, limit: 15 }),
  ])
  const text = JSON.stringify(replies)
  // Shows that the replies have content. If they were all empty or errors, the search for keys
  // would prove nothing.
  expect(text).toContain('你好')
  // Searches for the keys of all players, including the one who asks.
  expect([...players.keys()].filter((key) => text.includes(key))).toEqual([])
})

test('a purchase takes diamonds, then offers gold diamonds for the missing ones, then is refused', async () => {
  const { uId } = await signIn('13800000003')
  const player = players.get(uId)!
  const draw = () => get('api/g/raffle', { uId, raffle_nums: 10 })
  // Ten draws cost 100 diamonds, so the first purchase leaves 145 - 100 = 45 and the second lacks
  // 55. One gold diamond replaces ten diamonds, and 55 / 10 is rounded up to 6.
  const asset = Object.assign(player.record.userAsset, { coinNum: 145, goldCoinNum: 7 })
  expect((await draw()).error.errno).toBe(200)
  expect(asset).toMatchObject({ coinNum: 45, goldCoinNum: 7 })
  expect((await draw()).error).toMatchObject({
    errno: 435,
    data: { surplusNormalCoin: 55, needTransGoldCoinNums: 6 },
  })
  expect(asset).toMatchObject({ coinNum: 45, goldCoinNum: 7 })
  // Repeating the purchase would accept the offer to pay with gold diamonds, but it has expired.
  skipTime(61_000)
  // The late repetition isn't taken as consent. It gets a new offer instead.
  expect((await draw()).error.errno).toBe(435)
  // A purchase of something else at the same price doesn't accept the offer, either.
  expect(() => charge(player, 'roses', 100)).toThrow(Refusal)
  // The attempt to buy roses has replaced the offer for the draws, so this call is a first request
  // again and the next one accepts.
  expect((await draw()).error.errno).toBe(435)
  expect((await draw()).error.errno).toBe(200)
  // Six gold diamonds became 60 diamonds: 45 + 60 - 100 = 5, and 7 - 6 = 1 gold diamond is left.
  expect(asset).toMatchObject({ coinNum: 5, goldCoinNum: 1 })
  // Now 95 diamonds are missing, which would take 10 gold diamonds. With only one left there is no
  // offer, but a final refusal.
  expect((await draw()).error.errno).toBe(433)
  expect(asset).toMatchObject({ coinNum: 5, goldCoinNum: 1 })
})

test('a player can buy a permanent item only once', async () => {
  const { uId } = await signIn('13800000008')
  const { record } = players.get(uId)!
  record.userAsset.coinNum = 10_000
  const buy = (time_type: number) =>
    get('api/mall/buy', { uId, goods_id: 1001, time_type, goods_count: 1 })
  expect((await buy(3)).error.errno).toBe(200)
  const { coinNum } = record.userAsset
  // The balance is read after the purchase has been answered, because array elements are evaluated
  // in order. A refused purchase must not cost anything.
  expect([(await buy(1)).error.errno, record.userAsset.coinNum]).toEqual([500, coinNum])

  // An avatar frame is taken off when its time is over.
  await get('api/mall/buy', { uId, goods_id: 1002, time_type: 1, goods_count: 1 })
  await get('api/u/userbagequip', { uId, goods_id: 1002, type: 1 })
  expect(record.userBase.equipAvatarFrame).toContain('rose')
  skipTime(8 * 24 * 3600_000)
  await vi.waitFor(() => expect(record.userBase.equipAvatarFrame).toBe(''))

  // The reply carries the order in a field that Reply doesn't declare, hence the cast.
  const order = async () => {
    const reply = await get('api/pay/new', { uId, pType: 2, itemId: 911 })
    return (reply as unknown as { ali: object }).ali
  }
  const pay = async (ali: object) =>
    (await fetch(`${sandbox.url}provider/pay`, { method: 'POST', body: JSON.stringify(ali) }))
      .status
  // Both orders are opened before either is paid. The second must therefore be refused when it is
  // paid, not when it is placed.
  const [first, second] = [await order(), await order()]
  expect([await pay(first), await pay(second)]).toEqual([200, 400])
})

test('a batch of gifts is paid completely or not at all', async () => {
  const { uId } = await signIn('13800000004')
  const player = players.get(uId)!
  player.record.userAsset.coinNum = 100
  player.record.userAsset.goldCoinNum = 0
  const friend = byTolvaneId(100_001)!
  const charm = friend.record.userAsset.charmNum
  // Gift type 1 is paid with diamonds and type 2 is taken from the bag, where the seed has put 20
  // roses.
  const rose = { uId, yUId: 100_001, gId: 0, giftId: 1, giftCount: 10, giftType: 1 }
  const send = (...batch: object[]) => post('api/g/sgift', { giftArr: JSON.stringify(batch) })
  // The cases are too little money, more roses than the bag holds, a negative count, and an entry
  // in another player's name. Where a valid entry comes first, a batch carried out in part would
  // leave 90 diamonds instead of 100.
  const cases = [
    [433, rose, { ...rose, giftId: 9 }],
    [500, rose, { ...rose, giftType: 2, giftCount: 21 }],
    [500, { ...rose, giftCount: -5 }],
    [500, rose, { ...rose, uId: 'somebody else' }],
  ] as const
  for (const [errno, ...batch] of cases) {
    expect((await send(...batch)).error.errno).toBe(errno)
    expect(player.record.userAsset.coinNum).toBe(100)
  }
  expect(await send(rose, { ...rose, giftType: 2 })).toMatchObject({ coinNum: 90 })
  // Ten bought roses cost 10 diamonds and ten came from the bag, but all 20 add charm.
  expect(friend.record.userAsset.charmNum).toBe(charm + 20)
})

const pictureOf = async (width: number) =>
  new Uint8Array(
    await sharp({ create: { width, height: 1, channels: 3, background: '#fff' } })
      .png()
      .toBuffer(),
  )

test('an upload permission stores one picture, under a new name', async () => {
  const { uId } = await signIn('13800000005')
  const grant = async (key: string) => fetch(`${sandbox.url}storage/grant?${form({ uId, key })}`)
  expect((await grant('page.html')).status).toBe(403)
  const { url } = (await (await grant('1.jpg')).json()) as { url: string }
  // Without a body it sends a valid picture 8 pixels wide, so that each refusal below has a single
  // cause.
  const upload = async (to: string, body: BodyInit | undefined = undefined) =>
    fetch(to, { method: 'PUT', body: body ?? (await pictureOf(8)) })
  expect((await upload(url, 'no picture')).status).toBe(403)
  expect((await upload(url, await pictureOf(4097))).status).toBe(403)
  // The permission holds for the file name that the server chose, so changing the name in the
  // address voids it.
  expect((await upload(url.replace(/[\w-]+\.jpg/, 'other.jpg'))).status).toBe(403)
  // The refused attempts haven't used up the permission. The first valid upload does, so the next
  // one fails.
  const { location } = (await (await upload(url)).json()) as { location: string }
  expect((await upload(url)).status).toBe(403)
  expect((await fetch(`http://${location}`)).ok).toBe(true)
  const picKey = location.slice(location.indexOf('/'))
  await get('api/s/renewpic', { uId, type: 1, picKey })
  expect(players.get(uId)?.record.userBase.cdnPortraitUrl).toBe(`http://${location}`)
})

test("a profile can't contain an address of the test switches or reverse the text around the name", async () => {
  const { uId } = await signIn('13800000008')
  const { userBase } = players.get(uId)!.record
  const { nickName, portraitUrl } = userBase
  // Browsers resolve the dots, so showing the first portrait would request /sandbox/down and stop
  // the servers. Two leading slashes lead to another host.
  for (const address of ['/static/../sandbox/down', '/static/./../outbox', '//elsewhere/a.png'])
    await get('api/u/update', { uId, portraitUrl: address })
  // U+202E makes the text after it run from right to left, also beyond the name.
  expect((await get('api/u/update', { uId, nickName: 'abc\u202Edef' })).error.errno).toBe(500)
  expect(userBase).toMatchObject({ nickName, portraitUrl })
  const shipped = '/static/static1/AIHead/nv/2.jpg'
  await get('api/u/update', { uId, portraitUrl: shipped })
  expect(userBase.portraitUrl).toBe(shipped)
})

test('an invalid WebSocket message closes only its own connection', async () => {
  const { hostname, port } = new URL(sandbox.url)
  // Uses a bare TCP connection, because a WebSocket client library wouldn't send a malformed
  // frame.
  const stranger = createConnection(Number(port), hostname)
  const upgrade = [
    'GET /wss/default.io?uId=nobody HTTP/1.1',
    'Host: sandbox',
    'Connection: Upgrade',
    'Upgrade: websocket',
    'Sec-WebSocket-Version: 13',
    `Sec-WebSocket-Key: ${btoa('a'.repeat(16))}`,
  ]
  stranger.write(`${upgrade.join('\r\n')}\r\n\r\n`)
  // The first byte sets all reserved bits and an undefined opcode, so no WebSocket server may
  // accept this frame.
  stranger.write(Buffer.from([0xff, 0xff]))
  // Discard what the server sends: unread data would keep the close event from coming.
  await new Promise((resolve) => stranger.resume().once('close', resolve))
  expect((await get('api/sys/version')).error.errno).toBe(200)
})

test('names that every object has, such as "constructor", are unknown paths', async () => {
  const { uId } = await signIn('13800000009')
  // The router looks paths up in a Map, which doesn't find inherited names as a plain object
  // would.
  expect((await get('api/__proto__', { uId })).error.errno).toBe(404)
  expect((await get('api/u/userlistaction', { uId, actionType: 'constructor' })).error.errno).toBe(
    500,
  )
  expect((await fetch(`${sandbox.url}__proto__`)).status).toBe(404)
})

test('following the same player repeatedly counts once for the tasks', async () => {
  const { uId } = await signIn('13800000010')
  // Seeded players already follow others, so compare with the count from before.
  const before = doneEver(players.get(uId)!, 'follow')
  const yUId = String(byTolvaneId(100_001)!.record.userBase.yUId)
  // Each add follows a del, so it really changes something, even if the player was followed from
  // the start.
  for (const actionType of ['del', 'add', 'del', 'add', 'del', 'add'])
    await get('api/fl/flaction', { uId, yUId, actionType })
  // The difference may also be 0, if the seed had already counted this follow.
  expect(doneEver(players.get(uId)!, 'follow') - before).toBeLessThanOrEqual(1)
})

test('test switches make the servers fail, disconnect, push, stop and run faster', async () => {
  const { uId } = await signIn('13800000006')
  const control = async (call: string) => fetch(`${sandbox.url}sandbox/${call}`)
  const wallet = () => get('api/u/wallet', { uId })

  await control('fail?path=u/wallet&errno=500&times=1')
  expect((await wallet()).error.errno).toBe(500)
  expect((await wallet()).error.errno).toBe(200)

  // The purchase succeeds, but its reply is lost.
  const asset = Object.assign(players.get(uId)!.record.userAsset, { coinNum: 100 })
  await control('fail?path=g/raffle&after=1')
  const raffle = `${sandbox.url}api/g/raffle?${form({ uId, raffle_nums: 1 })}`
  // Use fetch directly, because the reply has no JSON body. The balance is read after the reply
  // and shows that the draw was carried out.
  expect([(await fetch(raffle)).status, asset.coinNum]).toEqual([504, 90])

  const { socket, events } = await connect(uId)
  const { tolvaneId } = players.get(uId)!.record.userBase
  await control(`push?tolvaneId=${tolvaneId}&event=LoginNotice&content=[]`)
  await vi.waitFor(() => expect(events).toContain('LoginNotice'))
  await control('down?ms=60000')
  await vi.waitFor(() => expect(socket.readyState).toBe(WebSocket.CLOSED))
  // A server that is down cuts the connection without any status, so fetch itself fails.
  await expect(wallet()).rejects.toThrow()
  await control('reset')
  expect((await wallet()).error.errno).toBe(200)

  await control('clock?speed=1000')
  const start = now()
  // At this speed ten simulated seconds take about 10 ms, well within the time that waitFor
  // allows.
  await vi.waitFor(() => expect(now() - start).toBeGreaterThan(10_000))

  for (const site of ['cross-site', 'same-site']) {
    const foreign = { headers: { 'sec-fetch-site': site } }
    expect((await fetch(`${sandbox.url}outbox`, foreign)).status).toBe(403)
  }
})

test('three games of a tournament evening win a prize', async () => {
  const { uId } = await signIn('13800000007')
  const player = players.get(uId)!
  const { socket, events } = await connect(uId)
  const evening = new Date(now())
  // Goes to the Saturday of 7 to 13 days ahead: from a Wednesday it is 3 + 7 = 10 days. The extra
  // week keeps the skipped time positive, even on a Saturday after 20:00.
  evening.setDate(evening.getDate() + ((6 - evening.getDay() + 7) % 7) + 7)
  skipTime(evening.setHours(20, 0, 0, 0) - now())
  const count = (name: string) => events.filter((event) => event === name).length
  // The numbers are totals after each game: the third game wins the prize, and the fourth must not
  // win another.
  for (const [index, prizes] of [0, 0, 1, 1].entries()) {
    countForTournament(player)
    // Messages arrive in order: once the heartbeat's reply is here, all earlier pushes are, too.
    socket.send('{"event":"heartbeat"}')
    await vi.waitFor(() => expect(count('heartbeat')).toBe(index + 1))
    expect(count('BonusNotice')).toBe(prizes)
  }
  socket.close()
})
