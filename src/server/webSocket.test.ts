/*
 * Checks when the app replaces its WebSocket, using fake sockets whose callbacks the tests call by
 * hand. `$Socket` and the handlers set by the first `connect` outlive a test: later calls only
 * open a new connection, so the order of the tests matters.
 */
import { expect, it, vi } from 'vitest'
import { type NetworkState, storage } from '@/kit'
import { setForeground } from '@/kit/pages'
import { $Socket, connect, connections } from './webSocket'

const kit = vi.hoisted(() => ({ openSocket: vi.fn(), onNetworkChange: vi.fn() }))
vi.mock('@/kit', async (original) => ({ ...(await original<object>()), ...kit }))

it('opens a new connection after a moment without a network, even if the old one still works', () => {
  kit.openSocket.mockImplementation(() => ({ send() {}, close() {} }))
  const open = () => kit.openSocket.mock.results.at(-1)!.value.onOpen()
  // `connect` must run first, since it registers the network handler that is then taken from the
  // mock.
  const [change] = (connect(() => {}), kit.onNetworkChange.mock.lastCall!)
  const turn = (isConnected: boolean) =>
    change({ isConnected, networkType: '4g' } satisfies NetworkState)
  storage.set('uid', 'u')
  open()

  turn(true)
  turn(false)
  expect(kit.openSocket).toHaveBeenCalledTimes(1)
  turn(true)
  open()
  expect([kit.openSocket.mock.calls.length, connections.value]).toEqual([2, 2])

  storage.remove('uid')
  turn(false)
  turn(true)
  expect(kit.openSocket).toHaveBeenCalledTimes(2)
})

it.each([
  ['keeps it if it replies', true, 0],
  ['replaces it if it does not reply', false, 1],
])('checks the connection when the player returns, and %s', (_, answers, replaced) => {
  vi.useFakeTimers()
  const send = vi.fn()
  // The reset drops the sockets of earlier cases, so that `results[0]` is the one opened here.
  kit.openSocket.mockReset().mockImplementation(() => ({ send, close() {} }))
  storage.set('uid', 'u')
  connect(() => {})
  const task = kit.openSocket.mock.results[0].value
  task.onOpen()
  setForeground(false)
  setForeground(true)
  expect(JSON.parse(send.mock.lastCall![0])).toMatchObject({ event: 'heartbeat' })
  if (answers) task.onMessage('{"event":"heartbeat"}')
  // Without a reply, the socket is replaced at 4000 ms with no further pause. With one, the next
  // heartbeat is due only after 6000 ms.
  vi.advanceTimersByTime(4001)
  expect(kit.openSocket).toHaveBeenCalledTimes(1 + replaced)
  // Closing clears the pending timers while the fake clock still holds them.
  $Socket!.close()
  vi.useRealTimers()
})
