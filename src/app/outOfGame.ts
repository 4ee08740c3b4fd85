import { watch } from 'vue'
import { useGame } from '@/store'

/** A room that changes its kind leaves its game for a moment, and the way into one takes another. ms */
const betweenGames = 1000

/**
 * What ends the app or covers it waits for this: the player may have entered a game meanwhile. A room
 * in the bubble is one, too.
 */
export const outOfGame = () =>
  new Promise<void>((resolve) => {
    const game = useGame()
    const stop = watch(
      () => game.inGame,
      (inGame, _, onCleanup) => {
        if (inGame) return
        const moment = setTimeout(() => {
          stop()
          resolve()
        }, betweenGames)
        onCleanup(() => clearTimeout(moment))
      },
      { immediate: true },
    )
  })
