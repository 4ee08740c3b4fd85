import { onScopeDispose } from 'vue'
import { modal, onNetworkChange } from '@/kit'

/** Tells of a bad or lost connection, one message at a time. */
export const useNetworkTips = (onChange: () => void) => {
  let showing = false
  const tell = async (content: string) => {
    if (showing) return
    showing = true
    await modal({ title: '提示', content, showCancel: false })
    showing = false
  }
  onScopeDispose(
    onNetworkChange(({ isConnected, networkType }) => {
      if (!isConnected) void tell('网络连接断开，请检查网络设置')
      else if (networkType === '2g' || networkType === 'none')
        void tell('网络状态恶劣，请检查网络设置')
      onChange()
    }),
  )
}
