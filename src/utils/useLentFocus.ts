import { type MaybeRef, onBeforeUnmount, unref, watch } from 'vue'
import { lendFocus } from '@/kit'

/**
 * What has opened has the focus once it takes taps, until it closes: before that nothing in it can be pressed
 * with a key either.
 */
export const useLentFocus = (
  isOpen: () => boolean,
  takesTaps: () => boolean,
  opened: () => MaybeRef<HTMLElement>,
) => {
  let giveBack: (() => void) | undefined
  const end = () => {
    giveBack?.()
    giveBack = undefined
  }
  watch([isOpen, takesTaps], ([isThere, mayTake]) => {
    if (!isThere) end()
    else if (mayTake) giveBack ??= lendFocus(unref(opened()))
  })
  onBeforeUnmount(end)
}
