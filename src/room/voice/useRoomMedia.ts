import { onScopeDispose, watch } from 'vue'
import {
  type AnimationOptions,
  type AnimationPlayer,
  createAnimationPlayer,
  localPath,
  prepareAnimations,
  rpx,
} from '@/kit'
import type { BarrageMessage } from '@/records'
import { type GiftShowItem, type SoundEffectRequest, useGame, useSound } from '@/store'
import { playablePath, playableURL } from '@/server/downloadFile'
import { useDelay, useFrameLater } from '@/utils/timers'
import { type RoomMusic, useRoomMusic } from './useRoomMusic'

const barragePause = 100
/** By then the room stands on the screen. ms */
const entryTime = 2000

/** An animation view that is made for the first file and goes some time after the last. */
const useStage = (
  options: () => AnimationOptions,
  { kept, onEnd }: { kept: number; onEnd: () => void },
) => {
  let player: AnimationPlayer | undefined
  const removal = useDelay()
  const remove = () => {
    player?.remove()
    player = undefined
  }
  const end = () => {
    // Before the queue moves on: the next file starts at once and cancels it.
    removal.start(kept, remove)
    onEnd()
  }
  onScopeDispose(remove)
  return (file: string) => {
    removal.cancel()
    player ??= createAnimationPlayer({ ...options(), onFinished: end, onError: end })
    player.play(file)
  }
}

export interface RoomMediaOptions {
  /** Where the clips of `gameCBgAudioArray` lie; other rooms give their full path. */
  readonly clipFolder?: string
  /** Hands a line to the barrage lanes; rooms without any leave this out. */
  readonly showBarrage?: (message: BarrageMessage) => void
  /** Repeats for as long as it plays. */
  readonly music?: RoomMusic
}

/** What the open room page plays: gift animations, clips, clicks, and barrage line by line. */
export const useRoomMedia = ({ clipFolder = '', showBarrage, music }: RoomMediaOptions) => {
  const game = useGame()
  useDelay().start(entryTime, () => void prepareAnimations().catch(() => {}))

  let playing: GiftShowItem | undefined
  const playFullScreen = useStage(() => ({ gravity: 'bottom' }), {
    kept: 5000,
    onEnd() {
      game.free('isFullSvgaLock')
      // The queue may have been emptied meanwhile, and filled anew.
      if (game.waitFullSvgaGiftList[0] === playing) game.shiftWaitFullSvgaGiftList()
      else playNext()
    },
  })
  const playCentred = useStage(
    () => ({ gravity: 'centre', width: rpx(550), height: rpx(550), marginTop: rpx(240) }),
    { kept: 3000, onEnd: () => game.free('isSvgaLock') },
  )

  const playNext = () => {
    const [gift] = game.waitFullSvgaGiftList
    if (!gift) return
    if (!gift.giftIndex || !gift.picUrl) return game.shiftWaitFullSvgaGiftList()
    if (!game.take('isFullSvgaLock')) return
    playing = gift
    playFullScreen(playableURL('svga', gift.picUrl))
  }
  watch(() => game.waitFullSvgaGiftList, playNext, { immediate: true })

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

  const handOff = useDelay()
  let handing = false
  const handBarrage = () => {
    const line = game.waitDanMuList[0]
    if (!line || handing) return
    // A party lasts for hours: lines that no lane shows must not pile up.
    if (!showBarrage) return game.clearWatiDanMuList()
    handing = true
    showBarrage(line)
    game.pushOverDanMuIdList(line.mId)
    handOff.start(barragePause, () => {
      handing = false
      game.shiftWaitDanMuList()
    })
  }
  watch(() => game.waitDanMuList, handBarrage, { immediate: true })

  return {
    /** The animation of a gift that a banner shows. */
    playGift: ({ giftIndex }: GiftShowItem) => playCentred(playablePath(`_doc${giftIndex}`)),
    ...useRoomMusic(music),
  }
}
