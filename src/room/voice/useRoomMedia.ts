import { onScopeDispose, watch } from 'vue'
import { localPath, prepareAnimations, useShown } from '@/kit'
import { useStage } from '@/room/gifts/useStage'
import { useQueue } from '@/room/useQueue'
import { type SoundEffectRequest, useGame, useSound } from '@/store'
import { playablePath, playableURL } from '@/server/downloadFile'
import { useDelay, useFrameLater } from '@/utils/timers'
import { type RoomMusic, useRoomMusic } from './useRoomMusic'

/** By then the room stands on the screen. ms */
const entryTime = 2000

export interface RoomMediaOptions {
  /** Where the clips of `gameCBgAudioArray` lie; other rooms give their full path. */
  readonly clipFolder?: string
  /** Repeats for as long as it plays. */
  readonly music?: RoomMusic
}

/** What the open room page plays: gifts over the full screen, clips and clicks. */
export const useRoomMedia = ({ clipFolder = '', music }: RoomMediaOptions = {}) => {
  const game = useGame()
  useDelay().start(entryTime, () => void prepareAnimations().catch(() => {}))

  const isShown = useShown()
  let next = () => {}
  const playFullScreen = useStage(() => ({ gravity: 'bottom' }), {
    kept: 5000,
    onEnd() {
      game.free('isFullSvgaLock')
      next()
    },
  })
  useQueue(
    () => game.waitFullSvgaGiftList,
    game.shiftWaitFullSvgaGiftList,
    (gift, done) => {
      // What was given while nobody looked is over.
      if (!isShown.value) game.clearWaitFullSvgaGiftList()
      if (!isShown.value || !gift.giftIndex || !gift.picUrl) return done()
      game.take('isFullSvgaLock')
      next = done
      playFullScreen(playableURL('svga', gift.picUrl))
    },
  )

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
