import { defineStore } from 'pinia'
import { shallowRef } from 'vue'
import type { SoundEffectRequest } from './game/types'

/** Passes sounds from any component to the open room page, which plays them. */
export const useSound = defineStore('sound', () => {
  const soundChannelTwoArray = shallowRef<readonly SoundEffectRequest[]>([])
  return {
    soundChannelTwoArray,
    /** Copies the list, so that the same sound can be played twice in a row. */
    setSoundChannelTwo: (sounds: readonly SoundEffectRequest[]) =>
      void (soundChannelTwoArray.value = [...sounds]),
  }
})
