import { onScopeDispose, watch } from 'vue'
import { localPath } from '@/kit'
import { type SoundEffectRequest, useGame, useSound } from '@/store'
import { playablePath } from '@/server/downloadFile'
import { useFrameLater } from '@/utils/timers'
import { type RoomMusic, useRoomMusic } from './useRoomMusic'

export interface RoomMediaOptions {
  /** Where the clips of `gameCBgAudioArray` lie; other rooms give their full path. */
  readonly clipFolder?: string
  /** Repeats for as long as it plays. */
  readonly music?: RoomMusic
}

/** What the open room page lets the player hear: clips, clicks and music. */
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
    // A click that would have to be fetched first would come too late.
    ([click]) =>
      click && game.engine?.playEffect({ ...click, filePath: localPath(click.filePath) }),
  )

  return useRoomMusic(music)
}
