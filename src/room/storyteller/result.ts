import type { GameOverRes } from '@/records'
import { handleResultOnce } from '@/room/session/nextGame'
import { playStorySounds } from './sounds'

const soundDelay = 1000

/** Sounds by result: 1 = the evil side won, 2 = the good side, 3 = nobody. */
const sounds: Readonly<Record<string, string>> = {
  1: 'bad_success',
  2: 'good_success',
  3: 'bad_success',
}

/** Shows the result of a finished game and plays its sound. */
export const gameBOBack = (result: GameOverRes) => {
  handleResultOnce(result)
  const sound = sounds[result.gameResult]
  if (sound) setTimeout(() => playStorySounds(sound), soundDelay)
}
