import { onBeforeUnmount } from 'vue'
import { networkType, toast } from '@/kit'

/** Returns the handler of a retry button: calls `onNetwork`, or shows a toast if offline. */
export const useNetworkRetry = (onNetwork: () => void = () => {}) => {
  let pending: ReturnType<typeof setTimeout> | undefined
  onBeforeUnmount(() => clearTimeout(pending))
  return () => {
    pending ??= setTimeout(async () => {
      pending = undefined
      if ((await networkType()) === 'none') toast('网络状况不佳，请检查后重试')
      else onNetwork()
    }, 1000)
  }
}
