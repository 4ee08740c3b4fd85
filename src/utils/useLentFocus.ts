import { type MaybeRef, onBeforeUnmount, unref, watch } from 'vue'
import { lendFocus } from '@/kit'

/**
 * What has opened has the focus once it takes taps, until it closes: before that nothing in it can be pressed
 * with a key either. What tells of something else, which `isOpen` then returns, takes it anew.
 */
export const useLentFocus = (
  isOpen: () => unknown,
  takesTaps: () => boolean,
  opened: () => MaybeRef<HTMLElement>,
) => {
  let giveBack = () => {}
  let focusedFor: unknown = false
  watch([isOpen, takesTaps], ([subject, mayTake]) => {
    if (subject === focusedFor || (subject && !mayTake)) return
    focusedFor = subject
    giveBack()
    giveBack = subject ? lendFocus(unref(opened())) : () => {}
  })
  onBeforeUnmount(() => giveBack())
}
