import { onScopeDispose, watch } from 'vue'
import { localPath } from '@/kit'
import { type SoundEffectRequest, useGame, useSound } from '@/store'
import { playablePath } from '@/server/downloadFile'
import { useFrameLater } from '@/utils/timers'
import { type RoomMusic, useRoomMusic } from './useRoomMusic'

export interface RoomMediaOptions {
  /** Folder of the files in `gameCBgAudioArray`; by default "", for files with a full path. */
  readonly clipFolder?: string
  /** Music that repeats while its `plays` returns true. */
  readonly music?: RoomMusic
}

/** Plays the sounds of the open room page: voice clips, clicks and music. */
export const useRoomMedia = ({ clipFolder = '', music }: RoomMediaOptions = {}) => {
  const game = useGame()

  const playClip = (clip: SoundEffectRequest) =>
    game.engine?.playEffect({ ...clip, filePath: playablePath(clipFolder + clip.filePath) })

  let stopList = () => {}
  watch(
    useFrameLater(() => game.gameCBgAudioArray),
    async (clips) => {
      stopList()
      const { engine } = game
      if (!engine) return
      const waiting = [...clips]
      const next = () => {
        const clip = waiting.shift()
        if (clip) playClip(clip)
      }
      let current = true
      stopList = () => (current = false)
      await engine.stopAllEffects()
      if (!current) return
      const stopListening = engine.addListener(
        'AudioEffectFinished',
        (soundId) => soundId === 1 && next(),
      )
      stopList = stopListening
      next()
    },
  )
  onScopeDispose(() => stopList())

  watch(
    () => useSound().soundChannelTwoArray,
    // Play the downloaded copy: a click that had to be downloaded first would be late.
    ([click]) =>
      click && game.engine?.playEffect({ ...click, filePath: localPath(click.filePath) }),
  )

  return useRoomMusic(music)
}
