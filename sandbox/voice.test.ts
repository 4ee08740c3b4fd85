// @vitest-environment node
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { WebSocket } from 'ws'
import { type Sandbox, startSandbox } from './server'
import { outbox } from './sms'
import { players } from './world'

let sandbox: Sandbox
beforeAll(async () => void (sandbox = await startSandbox()))
afterAll(() => sandbox.close())

/**
 * Has exactly the 640 bytes that the server passes on as one frame of sound.
 */
const sound = Buffer.alloc(640, 1)
const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))

const call = async (method: 'GET' | 'POST', path: string, params: object) => {
  const form = new URLSearchParams({ ...params })
  const address = `${sandbox.url}api/${path}`
  const reply = await (method === 'GET'
    ? fetch(`${address}?${form}`)
    : fetch(address, { method, body: form }))
  return reply.json()
}

/** Opens a voice connection. `heard` lists the speakers, `closed` is the close code. */
const dial = async (token: string) => {
  const socket = new WebSocket(`${sandbox.url.replace('http', 'ws')}wss/default.io?voice=${token}`)
  const line = { socket, heard: [] as number[], closed: 0 }
  socket.on('message', (frame: Buffer) => {
    // The first 4 bytes of a frame are the speaker's number, the rest is the sound. The server's
    // empty heartbeat messages don't match and are skipped.
    if (frame.subarray(4).equals(sound)) line.heard.push(frame.readUInt32BE())
  })
  socket.on('close', (code) => (line.closed = code))
  // A refused connection opens too, and is closed just afterwards. The listener for `close` is
  // therefore added before this wait.
  await new Promise((resolve) => socket.once('open', resolve))
  return line
}

/** Signs a player in, joins a room, and opens a voice connection there. */
const join = async (telNum: string, zId: number) => {
  await call('POST', 'sys/vcode', { telNum, areaCode: '+86' })
  const verifyCode = /\d{4}/.exec(outbox[0].text)![0]
  const { uId } = await call('POST', 'sys/login', { telNum, verifyCode, deviceId: telNum })
  const uid = players.get(uId)!.record.userBase.tolvaneId
  const act = (actionType: string, params: object) =>
    call('GET', 'g/submitaction', { uId, actionType, ...params })
  const tokenFor = async (channelName: number): Promise<string> =>
    (await call('GET', 'sys/agoratoken', { uId, uid, channelName })).accessToken
  const { gId } = await act('joinroom', { zId })
  const token = await tokenFor(zId)
  return { uid, token, tokenFor, leave: () => act('leave', { gId }), ...(await dial(token)) }
}

test('all others in the room hear a player, and nobody outside', async () => {
  const ann = await join('13800000001', 8264)
  const ben = await join('13800000002', 8264)
  const eve = await join('13800000003', 1010)
  ann.socket.send(sound)
  // With 638 bytes this isn't a full frame, so the server ignores it and Ben hears Ann only once.
  ann.socket.send(sound.subarray(2))
  ben.socket.send(sound)
  await vi.waitFor(() => expect([ann.heard, ben.heard]).toEqual([[ben.uid], [ann.uid]]))
  expect(eve.heard).toEqual([])
  expect(await eve.tokenFor(8264)).toBeUndefined()

  await ann.leave()
  ann.socket.send(sound)
  // Longer than the 250 ms between two checks of a connection, so the server has noticed Ann's
  // absence before Ben speaks.
  await pause(500)
  ben.socket.send(sound)
  // There is no event to wait for when nothing should arrive, so a fixed pause gives stray sound
  // time to show up.
  await pause(100)
  expect([ann.heard.length, ben.heard.length]).toEqual([1, 1])
  // Ann's own token is refused as well, because she is no longer in the room.
  for (const token of [ann.token, 'guessed']) {
    const line = await dial(token)
    await vi.waitFor(() => expect(line.closed).toBe(4403))
  }
})

test('a slow listener loses sound instead of hearing it late', async () => {
  const [ann, ben, slow] = [
    await join('13800000004', 8264),
    await join('13800000005', 8264),
    await join('13800000006', 8264),
  ]
  // A paused socket doesn't answer pings. The next ping comes within about 250 ms and times out
  // 500 ms later, so sound stops after roughly 750 ms, or 37 of the 100 frames.
  slow.socket.pause()
  for (let i = 0; i < 100; i++) {
    ann.socket.send(sound)
    await pause(20)
  }
  slow.socket.resume()
  await pause(500)
  expect(slow.heard.length).toBeLessThan(50)
  expect(ben.heard.length).toBeGreaterThan(60)
  const before = slow.heard.length
  // Sound flows again only once the late reply to the ping has arrived, so each try sends a new
  // frame.
  await vi.waitFor(() => {
    ann.socket.send(sound)
    expect(slow.heard.length).toBeGreaterThan(before)
  })
})
