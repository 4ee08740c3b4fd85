import { nextTick, type Ref, watch } from 'vue'
import { closeEnlargedPictures } from '@/room/frame/usePanelStack'
import { useTapLock } from '@/utils/timers'

interface Panels<Name> {
  isOpen(name: Name): boolean
  close(name: Name): unknown
}

/**
 * Closes enlarged pictures and the panels in `full` when the player's turn to speak begins, so that
 * the player sees that the microphone opens. Bind the returned `guard` to the room's element.
 */
export const useCloseOnTurn = <Name>(
  isTurnToSpeak: Readonly<Ref<boolean>>,
  { isOpen, close }: Panels<Name>,
  full: readonly NoInfer<Name>[],
) => {
  const { guard, lockTaps } = useTapLock()
  watch(
    isTurnToSpeak,
    async (begins) => {
      if (!begins) return
      const isBusy = full.some(isOpen)
      full.forEach(close)
      closeEnlargedPictures()
      if (!isBusy) return
      // Ignore taps meant for the closed panel, and keys meant for the button that opened it.
      lockTaps()
      await nextTick()
      document.querySelector<HTMLElement>('.tap-locked :focus')?.blur()
    },
    // Run after the watchers that control the microphone: when a turn begins, they may set
    // `isTurnToSpeak` back to false.
    { flush: 'post' },
  )
  return guard
}
