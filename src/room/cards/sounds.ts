import { useGame } from '@/store'
import { effect } from '@/utils/effect'

interface Clip {
  readonly name: string
  /** how often it plays, once when left out */
  readonly times?: number
}

/** Plays the table's clips one after another, in place of those that still play. */
export const playTableSounds = (...clips: readonly (string | Clip)[]) =>
  useGame().setGameCBgAudioArray(
    clips
      .map((clip) => (typeof clip === 'string' ? { name: clip } : clip))
      .map(({ name, times = 1 }: Clip) =>
        effect(`_doc/gamehMusic/${name}.mp3`, { gain: 100, loopCount: times - 1 }),
      ),
  )
