import { useGame } from '@/store'
import { effect } from '@/utils/effect'

interface Clip {
  readonly name: string
  /** Number of times that the clip plays, by default once. */
  readonly times?: number
}

/** Plays sounds of the card game one after another. Stops those that are still playing. */
export const playTableSounds = (...clips: readonly (string | Clip)[]) =>
  useGame().setGameCBgAudioArray(
    clips
      .map((clip) => (typeof clip === 'string' ? { name: clip } : clip))
      .map(({ name, times = 1 }: Clip) =>
        effect(`_doc/gamehMusic/${name}.mp3`, { gain: 100, loopCount: times - 1 }),
      ),
  )
