import { nextTick, type Ref, watch } from 'vue'
import { makeWay } from '@/room/frame/useFront'
import { useRest } from '@/utils/timers'

interface Panels<Name> {
  isOpen(name: Name): boolean
  close(name: Name): unknown
}

/**
 * What fills the screen would hide that a player's microphone opens: `full` panels and enlarged pictures
 * close as his word begins. The returned `guard` belongs on the room.
 */
export const useOwnWord = <Name>(
  hasWord: Readonly<Ref<boolean>>,
  { isOpen, close }: Panels<Name>,
  full: readonly NoInfer<Name>[],
) => {
  const { guard, waitForRest } = useRest()
  watch(
    hasWord,
    async (begins) => {
      if (!begins) return
      const isBusy = full.some(isOpen)
      full.forEach(close)
      makeWay()
      if (!isBusy) return
      // Fingers that were busy there hit nothing here, and keys not the button that opened it.
      waitForRest()
      await nextTick()
      document.querySelector<HTMLElement>('.restless :focus')?.blur()
    },
    // His word is still to be announced: the voice knows it by then.
    { flush: 'post' },
  )
  return guard
}
