import { nextTick, type Ref, watch } from 'vue'
import { closeEnlargedPictures } from '@/room/frame/usePanelStack'
import { useTapLock } from '@/utils/timers'

interface Panels<Name> {
  isOpen(name: Name): boolean
  close(name: Name): unknown
}

/**
 * What fills the screen would hide that a player's microphone opens: `full` panels and enlarged pictures
 * close as his word begins. The returned `guard` belongs on the room.
 */
export const useCloseOnTurn = <Name>(
  hasWord: Readonly<Ref<boolean>>,
  { isOpen, close }: Panels<Name>,
  full: readonly NoInfer<Name>[],
) => {
  const { guard, lockTaps } = useTapLock()
  watch(
    hasWord,
    async (begins) => {
      if (!begins) return
      const isBusy = full.some(isOpen)
      full.forEach(close)
      closeEnlargedPictures()
      if (!isBusy) return
      // Fingers that were busy there hit nothing here, and keys not the button that opened it.
      lockTaps()
      await nextTick()
      document.querySelector<HTMLElement>('.tap-locked :focus')?.blur()
    },
    // His word is still to be announced: the voice knows it by then.
    { flush: 'post' },
  )
  return guard
}
