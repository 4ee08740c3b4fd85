import { type MaybeRef, onBeforeUnmount, unref, watch } from 'vue'
import { lendFocus } from '@/kit'

/**
 * Moves the focus into a panel that has opened, and back when it closes. Waits until the panel
 * accepts taps: before that, a key could press a button by accident. Moves the focus again if
 * `isOpen` returns another value, e.g. for new content.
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
