import { effect } from '@/utils/effect'
import { useGame } from '@/store'

/** Plays sounds of the storyteller games one after another. Sounds that are still playing stop. */
export const playStorySounds = (...names: readonly string[]) =>
  useGame().setGameCBgAudioArray(names.map((name) => effect(`_doc/gamecMusic/${name}.mp3`)))
