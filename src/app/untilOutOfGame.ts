import { watch } from 'vue'
import { isEntering } from '@/room/entry/useEntryLock'
import { useGame } from '@/store'

/** Delay before a room counts as left, in ms: a room that changes its type closes for a moment. */
const betweenGames = 1000

/**
 * Resolves when the player is neither in a room nor entering one. Wait for it before anything
 * covers or ends the app. A minimised room counts, too.
 */
export const untilOutOfGame = () =>
  new Promise<void>((resolve) => {
    const game = useGame()
    const stop = watch(
      () => game.inGame || isEntering(),
      (isBusy, _, onCleanup) => {
        if (isBusy) return
        const timer = setTimeout(() => {
          stop()
          resolve()
        }, betweenGames)
        onCleanup(() => clearTimeout(timer))
      },
      { immediate: true },
    )
  })
