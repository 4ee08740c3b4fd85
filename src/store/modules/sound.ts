import { defineStore } from 'pinia'
import { shallowRef } from 'vue'
import type { SoundEffectRequest } from './game/types'

/** Passes sounds to the open room page, which plays them if it has a voice channel. */
export const useSound = defineStore('sound', () => {
  const soundChannelTwoArray = shallowRef<readonly SoundEffectRequest[]>([])
  return {
    soundChannelTwoArray,
    /** Passes sounds to the room page. Copies the list, so that a repeated sound is played, too. */
    setSoundChannelTwo: (sounds: readonly SoundEffectRequest[]) =>
      void (soundChannelTwoArray.value = [...sounds]),
  }
})
