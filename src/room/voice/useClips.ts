import { onScopeDispose, watch } from 'vue'
import { needSound, playSound, type Sound } from '@/kit'
import { type ClipRequest, useGame } from '@/store'

/**
 * Plays the clips that are queued in the store one after another, for rooms without a voice
 * channel. A clip with `force` stops and replaces those before it.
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
    // If a clip fails, skip the whole announcement: without that clip, it could be misleading.
    if (how === 'failed') game.clearWaitPlayAudio()
    else game.shiftWaitPlayAudio()
  }

  watch(
    () => game.waitPlayAudio,
    (clips) => {
      if (clips.length > 1 && clips.at(-1)?.force) {
        stop()
        // Remove the earlier clips. That runs this watcher again, which then plays the forced clip.
        while (game.waitPlayAudio.length > 1) game.shiftWaitPlayAudio()
      } else if (clips.length && !playing) void play(clips[0])
      else if (!clips.length) stop()
    },
    { immediate: true },
  )
  // Keep the audio output open: if it starts slowly, the first words of an announcement are lost.
  onScopeDispose(needSound())
  onScopeDispose(() => {
    stop()
    game.clearWaitPlayAudio()
  })
}
