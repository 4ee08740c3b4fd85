import { watch } from 'vue'
import { isEntering } from '@/room/entry/useEntering'
import { useGame } from '@/store'

/** A room that changes its kind leaves its game for a moment. ms */
const betweenGames = 1000

/**
 * What ends the app or covers it waits for this: the player may have entered a game meanwhile, or be on
 * his way. A room in the bubble is one, too.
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
