import { prepareAnimations, useShown } from '@/kit'
import { useQueue } from '@/utils/useQueue'
import { playableURL } from '@/server/downloadFile'
import { useGame } from '@/store'
import { useDelay } from '@/utils/timers'
import { useAnimationView } from './useAnimationView'

/** Delay before the animations are prepared, in ms: the room must be on the screen first. */
const preparationDelay = 2000

/** Plays full-screen animations of gifts one after another. */
export const useFullScreenGifts = () => {
  const game = useGame()
  useDelay().start(preparationDelay, () => void prepareAnimations().catch(() => {}))

  const isShown = useShown()
  let next = () => {}
  const play = useAnimationView(() => ({ gravity: 'bottom' }), {
    kept: 5000,
    onEnd() {
      game.free('isFullSvgaLock')
      next()
    },
  })
  useQueue(
    () => game.waitFullSvgaGiftList,
    game.shiftWaitFullSvgaGiftList,
    (gift, done) => {
      // Drop all gifts that arrived while the player didn't see the room.
      if (!isShown.value) game.clearWaitFullSvgaGiftList()
      if (!isShown.value || !gift.giftIndex || !gift.picUrl) return done()
      game.take('isFullSvgaLock')
      next = done
      play(playableURL('svga', gift.picUrl))
    },
  )
}
