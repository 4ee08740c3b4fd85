import { onScopeDispose } from 'vue'
import { type AnimationOptions, type AnimationPlayer, createAnimationPlayer, rpx } from '@/kit'
import { playablePath } from '@/server/downloadFile'
import { type GiftShowItem, useGame } from '@/store'
import { useDelay } from '@/utils/timers'

/** An animation view that is made for the first file and goes some time after the last. */
export const useStage = (
  options: () => AnimationOptions,
  { kept, onEnd }: { kept: number; onEnd: () => void },
) => {
  let player: AnimationPlayer | undefined
  const removal = useDelay()
  const remove = () => {
    player?.remove()
    player = undefined
  }
  const end = () => {
    // Before the queue moves on: the next file starts at once and cancels it.
    removal.start(kept, remove)
    onEnd()
  }
  onScopeDispose(remove)
  return (file: string) => {
    removal.cancel()
    player ??= createAnimationPlayer({ ...options(), onFinished: end, onError: end })
    player.play(file)
  }
}

/** The animations of gifts in banners, in the middle of the room. */
export const useCentredStage = () => {
  const play = useStage(
    () => ({ gravity: 'centre', width: rpx(550), height: rpx(550), marginTop: rpx(240) }),
    { kept: 3000, onEnd: () => useGame().free('isSvgaLock') },
  )
  return {
    giftsPlaySvga: ({ giftIndex }: GiftShowItem) => play(playablePath(`_doc${giftIndex}`)),
  }
}
