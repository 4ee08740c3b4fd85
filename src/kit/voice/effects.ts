/*
 * Plays effects by id and one piece of background music, and emits an event when a sound ends by
 * itself or fails. `effects` and `music` hold the current sounds. A sound that was stopped or
 * replaced is no longer current when its `done` resolves, so it reports nothing.
 */
import { playSound, type Sound } from '../sound'
import { MixingState, type VoiceEngine, type VoiceEvents } from './types'

type Effects = Pick<
  VoiceEngine,
  | 'playEffect'
  | 'stopAllEffects'
  | 'startAudioMixing'
  | 'stopAudioMixing'
  | 'adjustAudioMixingVolume'
>
type Emit = <Name extends keyof VoiceEvents>(name: Name, ...values: VoiceEvents[Name]) => void

/** Plays effects and background music, in a voice channel or not. Only this player hears them. */
export const effectPlayer = (emit: Emit): Effects => {
  const effects = new Map<number, Sound>()
  let music: Sound | undefined
  let musicVolume = 1

  const stopMusic = () => {
    music?.stop()
    music = undefined
  }

  return {
    playEffect({ soundId, filePath, loopCount = 0, pitch, pan, gain = 100, startPos = 0 }) {
      effects.get(soundId)?.stop()
      // `loopCount` counts repeats: 0 plays once, 2 plays three times, and a negative number never
      // ends. A `startPos` of 1500 becomes 1.5.
      const sound = playSound(filePath, {
        times: loopCount < 0 ? Infinity : loopCount + 1,
        volume: gain / 100,
        pitch,
        pan,
        from: startPos / 1000,
      })
      effects.set(soundId, sound)
      void sound.done.then(() => {
        // The id may belong to a newer sound by now, which must stay in the map.
        if (effects.get(soundId) !== sound) return
        effects.delete(soundId)
        // Also report an effect that couldn't be played, so that the next one in a list starts.
        emit('AudioEffectFinished', soundId)
      })
    },
    async stopAllEffects() {
      for (const sound of effects.values()) sound.stop()
      effects.clear()
    },
    startAudioMixing(path, { cycle = 1, startPos = 0 } = {}) {
      stopMusic()
      // Unlike `loopCount`, `cycle` is the total number of plays: 1 plays once.
      const playing = (music = playSound(path, {
        times: cycle < 0 ? Infinity : cycle,
        volume: musicVolume,
        from: startPos / 1000,
      }))
      void playing.done.then((how) => {
        if (music !== playing) return
        music = undefined
        emit('AudioMixingStateChanged', MixingState[how === 'ended' ? 'ended' : 'failed'])
      })
    },
    stopAudioMixing: stopMusic,
    adjustAudioMixingVolume(volume) {
      // Kept even without music, so that the next music starts at this volume.
      musicVolume = volume / 100
      music?.setVolume(musicVolume)
    },
  }
}
