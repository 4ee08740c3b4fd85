import { $API } from '@/api'
import { storage } from '@/kit'
import { type GameOverRes, ImCode, type ImReply } from '@/records'
import { useGame } from '@/store'
import { effect } from '../effect'

const soundDelay = 1000

/** 1 = the evil side won, 2 = the good side, 3 = nobody. */
const sounds: Readonly<Record<string, string>> = {
  1: 'bad_success.mp3',
  2: 'good_success.mp3',
  3: 'bad_success.mp3',
}

/** Stores the result of a finished game, plays its sound and queues the medals earned. */
export const gameBOBack = ({ code, data }: ImReply<GameOverRes>) => {
  if (code !== ImCode.ok || typeof data !== 'object' || !data) return
  const game = useGame()
  game.setGameOverRes(data)
  const sound = sounds[data.gameResult]
  if (sound) {
    const clip = effect(`_doc/gamecMusic/${sound}`)
    setTimeout(() => game.setGameCBgAudioArray([clip]), soundDelay)
  }
  data.medalCompleteList?.forEach(game.pushWaitMedalArr)
}

export const fetchResult = (gameId: number | string) =>
  $API.short
    .gameBO({ uId: storage.get('uid') as string, gameId })
    .then(gameBOBack)
    .catch(() => {})
