import { onScopeDispose, watch } from 'vue'
import { playablePath } from '@/server/downloadFile'
import { useGame } from '@/store'
import { useDelay } from '@/utils/timers'

/** Delay before repeated music starts, in ms: the announcement of the phase comes first. */
const startDelay = 1000

export interface RoomMusic {
  /** Path that begins with "_doc/". */
  readonly file: string
  /** From 0 to 100. */
  readonly volume: number
  readonly plays: () => boolean
}

/**
 * Plays music while the page is open: the music `repeated` whenever its `plays` returns true, and
 * other music when `playMusic` is called.
 */
export const useRoomMusic = (repeated?: RoomMusic) => {
  const game = useGame()
  const startTimer = useDelay()

  const playMusic = (file: string, { volume, cycle }: { volume: number; cycle: number }) => {
    game.engine?.adjustAudioMixingVolume(volume)
    game.engine?.startAudioMixing(playablePath(file), { cycle })
  }
  const stopMusic = () => {
    startTimer.cancel()
    game.engine?.stopAudioMixing()
  }
  onScopeDispose(stopMusic)

  if (repeated) {
    const { file, volume, plays } = repeated
    watch(
      () => !!game.engine && plays(),
      (on) => {
        if (on) startTimer.start(startDelay, () => playMusic(file, { volume, cycle: -1 }))
        else stopMusic()
      },
      { immediate: true },
    )
  }
  return { playMusic, stopMusic }
}
