/*
 * Drives `useNetworkTips` with a fake network listener and a fake `modal`, which keeps its text in
 * a set until `until` resolves: the set holds the messages that are open.
 */
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import type { NetworkState } from '@/kit'
import { useNetworkTips } from './useNetworkTips'

/**
 * `vi.mock` is hoisted above the imports, so the state that its factory uses must be hoisted too.
 */
const phone = vi.hoisted(() => ({
  change: (() => {}) as (state: NetworkState) => void,
  tips: new Set<string>(),
}))
vi.mock('@/kit', () => ({
  onNetworkChange: (listener: typeof phone.change) => {
    phone.change = listener
    return () => {}
  },
  async modal({ content, until }: { content: string; until: Promise<void> }) {
    phone.tips.add(content)
    await until
    phone.tips.delete(content)
  },
}))

test.each([
  ['the connection is good again', () => phone.change({ isConnected: true, networkType: 'wifi' })],
  ['the player has left the room', (leave: () => void) => leave()],
])('shows one message about a bad connection until %s', async (_, end) => {
  const scope = effectScope()
  scope.run(() => useNetworkTips(() => {}))
  phone.change({ isConnected: true, networkType: '2g' })
  // The first message is still open, so this one is dropped and only the text for 2g remains.
  phone.change({ isConnected: false, networkType: 'none' })
  expect([...phone.tips]).toEqual(['网络状态恶劣，请检查网络设置'])
  end(() => scope.stop())
  await vi.waitFor(() => expect(phone.tips.size).toBe(0))
  scope.stop()
})
