import { onScopeDispose, watch } from 'vue'
import { needSound, playSound, type Sound } from '@/kit'
import { type ClipRequest, useGame } from '@/store'

/**
 * Plays the clips that wait in the store, one after another, for rooms without a voice channel. A
 * forced clip cuts off those before it.
 */
export const useClips = () => {
  const game = useGame()
  let playing: Sound | undefined

  const stop = () => {
    playing?.stop()
    playing = undefined
  }

  const play = async ({ src }: ClipRequest) => {
    const sound = (playing = playSound(src))
    const how = await sound.done
    if (playing !== sound) return
    playing = undefined
    // Without one of its clips an announcement would say something else.
    if (how === 'failed') game.clearWaitPlayAudio()
    else game.shiftWaitPlayAudio()
  }

  watch(
    () => game.waitPlayAudio,
    (clips) => {
      if (clips.length > 1 && clips.at(-1)?.force) {
        stop()
        // The forced clip becomes the head; this comes back for it.
        while (game.waitPlayAudio.length > 1) game.shiftWaitPlayAudio()
      } else if (clips.length && !playing) void play(clips[0])
      else if (!clips.length) stop()
    },
    { immediate: true },
  )
  // A loudspeaker that starts slowly would swallow the first words of each announcement.
  onScopeDispose(needSound())
  onScopeDispose(() => {
    stop()
    game.clearWaitPlayAudio()
  })
}
