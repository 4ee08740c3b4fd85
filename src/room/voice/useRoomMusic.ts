import { onScopeDispose, watch } from 'vue'
import { playablePath } from '@/server/downloadFile'
import { useGame } from '@/store'
import { useDelay } from '@/utils/timers'

/** The announcement of a phase comes first. */
const startDelay = 1000

export interface RoomMusic {
  /** Under "_doc/". */
  readonly file: string
  /** 0 to 100 */
  readonly volume: number
  readonly plays: () => boolean
}

/** Music under the voices, which ends with the page: a piece played on demand, or one that repeats. */
export const useRoomMusic = (repeated?: RoomMusic) => {
  const game = useGame()
  const beginning = useDelay()

  const playMusic = (file: string, { volume, cycle }: { volume: number; cycle: number }) => {
    game.engine?.adjustAudioMixingVolume(volume)
    game.engine?.startAudioMixing(playablePath(file), { cycle })
  }
  const stopMusic = () => {
    beginning.cancel()
    game.engine?.stopAudioMixing()
  }
  onScopeDispose(stopMusic)

  if (repeated) {
    const { file, volume, plays } = repeated
    watch(
      () => !!game.engine && plays(),
      (on) => {
        if (on) beginning.start(startDelay, () => playMusic(file, { volume, cycle: -1 }))
        else stopMusic()
      },
      { immediate: true },
    )
  }
  return { playMusic, stopMusic }
}
