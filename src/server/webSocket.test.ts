import { expect, it, vi } from 'vitest'
import { type NetworkState, storage } from '@/kit'
import { connect, connections } from './webSocket'

const kit = vi.hoisted(() => ({ openSocket: vi.fn(), onNetworkChange: vi.fn() }))
vi.mock('@/kit', async (original) => ({ ...(await original<object>()), ...kit }))

it('opens anew after a moment without a network, which the old connection has outlived', () => {
  kit.openSocket.mockImplementation(() => ({ send() {}, close() {} }))
  const open = () => kit.openSocket.mock.results.at(-1)!.value.onOpen()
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
