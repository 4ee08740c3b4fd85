import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { LineOptions } from './line'
import { dialLocal } from './local'

vi.mock('./radio', () => ({ openRadio: async () => ({ port: {} }) }))

class Socket {
  static opened: Socket[] = []
  onmessage: ((event: { data: ArrayBuffer }) => void) | null = null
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

it('opens another line in place of one that leads nowhere, until the player hangs up', async () => {
  const options = { signal: new AbortController().signal, heard: () => [] } as unknown
  const line = await dialLocal('ws://server/')(
    { channel: '8264', token: 'a', uid: 1 } as never,
    options as LineOptions,
  )
  const [first] = Socket.opened
  for (let beats = 0; beats < 10; beats++) {
    await vi.advanceTimersByTimeAsync(2000)
    first.onmessage!({ data: new ArrayBuffer(0) })
  }
  expect(Socket.opened).toHaveLength(1)

  await vi.advanceTimersByTimeAsync(6000)
  expect(first.close).toHaveBeenCalled()
  expect([Socket.opened.length, first.onmessage]).toEqual([2, null])

  await line.hangUp()
  await vi.advanceTimersByTimeAsync(60_000)
  expect(Socket.opened).toHaveLength(2)
})
