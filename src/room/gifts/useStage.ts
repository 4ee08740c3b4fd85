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
 * An animation view that is made for the first file and goes some time after the last. It may
 * lie over all pages: what plays ends when the player leaves the room's page.
 */
export const useStage = (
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
    // Before the queue moves on: the next file starts at once and cancels it.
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

/** The animations of gifts in banners, in the middle of the room in which `holder` lies. */
export const useCentredStage = (holder: () => HTMLElement | null) => {
  const play = useStage(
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
