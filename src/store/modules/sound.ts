import { defineStore } from 'pinia'
import { shallowRef } from 'vue'
import type { SoundEffectRequest } from './game/types'

/** Hands sounds from any component to the open room page, which plays them. */
export const useSound = defineStore('sound', () => {
  const soundChannelTwoArray = shallowRef<readonly SoundEffectRequest[]>([])
  return {
    soundChannelTwoArray,
    /** The same sound twice in a row is heard twice. */
    setSoundChannelTwo: (sounds: readonly SoundEffectRequest[]) =>
      void (soundChannelTwoArray.value = [...sounds]),
  }
})
