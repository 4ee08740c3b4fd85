import { onScopeDispose, watch } from 'vue'
import {
  type AnimationOptions,
  type AnimationPlayer,
  createAnimationPlayer,
  rpx,
  useShown,
} from '@/kit'
import { playablePath } from '@/server/downloadFile'
import { type GiftShowItem, useGame } from '@/store'
import { useDelay } from '@/utils/timers'

/**
 * Returns a function that plays an animation file. The view is removed `kept` ms after the last
 * file has ended, or at once if the player leaves the page while a file plays: the view may cover
 * all pages.
 */
export const useAnimationView = (
  options: () => AnimationOptions,
  { kept, onEnd }: { kept: number; onEnd: () => void },
) => {
  let player: AnimationPlayer | undefined
  let isPlaying = false
  const removal = useDelay()
  const remove = () => {
    player?.remove()
    player = undefined
  }
  const end = () => {
    isPlaying = false
    // Start this timer first: `onEnd` may play the next file, which cancels the timer.
    removal.start(kept, remove)
    onEnd()
  }
  watch(useShown(), (shown) => {
    if (shown || !isPlaying) return
    remove()
    end()
  })
  onScopeDispose(remove)
  return (file: string) => {
    removal.cancel()
    isPlaying = true
    player ??= createAnimationPlayer({ ...options(), onFinished: end, onError: end })
    player.play(file)
  }
}

/** Plays the animations of gift banners near the top of `holder`, which fills the room. */
export const useBannerAnimation = (holder: () => HTMLElement | null) => {
  const play = useAnimationView(
    () => ({
      holder: holder(),
      gravity: 'centre',
      width: rpx(550),
      height: rpx(550),
      marginTop: rpx(240),
    }),
    { kept: 3000, onEnd: () => useGame().free('isSvgaLock') },
  )
  return {
    giftsPlaySvga: ({ giftIndex }: GiftShowItem) => play(playablePath(`_doc${giftIndex}`)),
  }
}
