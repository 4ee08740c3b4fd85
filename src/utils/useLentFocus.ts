import { type MaybeRef, onBeforeUnmount, unref, watch } from 'vue'
import { lendFocus } from '@/kit'

/**
 * Moves the focus into something that has opened, and back when it closes. Waits until it takes
 * taps, so that keys can't press anything earlier. Moves the focus again if `isOpen` returns
 * another value, e.g. for new content.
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
