import { onBeforeUnmount } from 'vue'
import { networkType, toast } from '@/kit'

/** A retry button: one check a second after the tap, which tells the player when it fails. */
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
