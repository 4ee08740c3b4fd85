import type { GameOverRes } from '@/records'
import { useGame } from '@/store'
import { effect } from '@/utils/effect'
import { keepResult } from '@/room/session/nextGame'

const soundDelay = 1000

/** 1 = the evil side won, 2 = the good side, 3 = nobody. */
const sounds: Readonly<Record<string, string>> = {
  1: 'bad_success.mp3',
  2: 'good_success.mp3',
  3: 'bad_success.mp3',
}

/** Shows the result of a finished game and plays its sound. */
export const gameBOBack = (result: GameOverRes) => {
  keepResult(result)
  const sound = sounds[result.gameResult]
  if (!sound) return
  const clip = effect(`_doc/gamecMusic/${sound}`)
  setTimeout(() => useGame().setGameCBgAudioArray([clip]), soundDelay)
}
