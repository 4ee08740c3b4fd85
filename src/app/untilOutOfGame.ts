import { watch } from 'vue'
import { isEntering } from '@/room/entry/useEntering'
import { useGame } from '@/store'

/** Time in which a room that changes its type may be without a game, in ms. */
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
