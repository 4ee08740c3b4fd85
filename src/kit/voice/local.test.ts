/*
 * Checks how `connectLocal` reacts to silence, using fake timers and a fake `Socket` that opens
 * and receives only when the test says so.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { ConnectionOptions } from './connection'
import { connectLocal } from './local'

vi.mock('./workletNode', () => ({ openWorkletNode: async () => ({ port: {} }) }))

class Socket {
  static opened: Socket[] = []
  onmessage: ((event: { data: ArrayBuffer }) => void) | null = null
  onopen = () => {}
  close = vi.fn()
  constructor() {
    Socket.opened.push(this)
  }
}

beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal('WebSocket', Socket)
  Socket.opened = []
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

it('a lost connection is replaced, until the player leaves the channel', async () => {
  const options = { signal: new AbortController().signal, heard: () => [] } as unknown
  const joined = vi.fn()
  const connecting = connectLocal('ws://server/')(
    { channel: '8264', token: 'a', uid: 1 } as never,
    options as ConnectionOptions,
  )
  void connecting.then(joined)
  await vi.advanceTimersByTimeAsync(1000)
  // The socket exists by now but hasn't opened, so joining must still be pending.
  expect(joined).not.toHaveBeenCalled()
  const [first] = Socket.opened
  first.onopen()
  const connection = await connecting
  // Ten messages 2 s apart cover 20 s, well beyond the 6 s limit: even empty ones restart the
  // timer.
  for (let beats = 0; beats < 10; beats++) {
    await vi.advanceTimersByTimeAsync(2000)
    first.onmessage!({ data: new ArrayBuffer(0) })
  }
  expect(Socket.opened).toHaveLength(1)

  // The first socket must also lose its handler, or its late data would restart the second one's
  // timer.
  await vi.advanceTimersByTimeAsync(6000)
  expect(first.close).toHaveBeenCalled()
  expect([Socket.opened.length, first.onmessage]).toEqual([2, null])

  await connection.disconnect()
  // Long enough for a leftover timer to open a third socket.
  await vi.advanceTimersByTimeAsync(60_000)
  expect(Socket.opened).toHaveLength(2)
})
