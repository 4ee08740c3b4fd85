import { onScopeDispose } from 'vue'
import { modal, onNetworkChange } from '@/kit'

/**
 * Shows a message about a bad or lost connection, one at a time. It closes by itself when the
 * connection is good again or the player leaves the room.
 */
export const useNetworkTips = (onChange: () => void) => {
  let withdraw: (() => void) | undefined
  const tell = async (content: string) => {
    if (withdraw) return
    const until = new Promise<void>((resolve) => (withdraw = resolve))
    await modal({ title: '提示', content, showCancel: false, until })
    withdraw = undefined
  }
  const stop = onNetworkChange(({ isConnected, networkType }) => {
    if (!isConnected) void tell('网络连接断开，请检查网络设置')
    else if (networkType === '2g') void tell('网络状态恶劣，请检查网络设置')
    else withdraw?.()
    onChange()
  })
  onScopeDispose(() => {
    stop()
    withdraw?.()
  })
}
