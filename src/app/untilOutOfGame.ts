import { watch } from 'vue'
import { isEntering } from '@/room/entry/useEntering'
import { useGame } from '@/store'

/** Time to wait for another game, in ms: a room that changes its type has no game for a moment. */
const betweenGames = 1000

/**
 * Resolves when the player is neither in a game nor entering one. Wait for it before anything
 * covers or ends the app. A game in a minimised room counts, too.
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
