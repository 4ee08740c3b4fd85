import { playSound, type Sound } from './sound'

export interface ClipPlayer {
  /** The playable address; a new one stops the clip and, when it was playing, goes on with the new. */
  src: string
  onEnded?: () => void
  play(): void
  stop(): void
  destroy(): void
}

/** Plays recorded clips, one at a time. */
export const clipPlayer = (): ClipPlayer => {
  let address = ''
  let sound: Sound | undefined

  const player: ClipPlayer = {
    get src() {
      return address
    },
    set src(value) {
      const wasPlaying = Boolean(sound)
      player.stop()
      address = value
      if (wasPlaying) player.play()
    },
    play() {
      if (sound || !address) return
      const playing = (sound = playSound(address))
      void playing.done.then((how) => {
        if (sound !== playing) return
        sound = undefined
        if (how === 'ended') player.onEnded?.()
      })
    },
    stop() {
      sound?.stop()
      sound = undefined
    },
    destroy() {
      player.stop()
      player.onEnded = undefined
      address = ''
    },
  }
  return player
}
