import { execFileSync } from 'node:child_process'
import { pinyin } from 'pinyin-pro'
import type { Sound } from './sound'

export interface Speaker {
  /** From 0 (low) to 99 (high). */
  readonly pitch: number
  /** Words per minute: 180 are about four Chinese characters per second. */
  readonly speed: number
}

/** Voice that announces the phases of a game. */
const narrator: Speaker = { pitch: 42, speed: 185 }

/**
 * Returns the pronunciation of a Chinese text. The speech program alone reads many characters
 * wrongly (长 in 队长). `pinyin` considers whole words, and adapts 一 and 不 to the next tone.
 */
const reading = (text: string) =>
  pinyin(text, { toneType: 'num', v: true, nonZh: 'consecutive', toneSandhi: true })

const speak = (text: string, { pitch, speed }: Speaker) => {
  const sounds = reading(text)
  console.log(`${text} ${sounds}`)
  return execFileSync('espeak-ng', [
    ...['-v', 'cmn-latn-pinyin', '-b', '1', '-z', '-a', '80'],
    ...['-p', `${pitch}`, '-s', `${speed}`, '--stdout', sounds],
  ])
}

/** Returns spoken sounds for a folder. `texts` contains the text for each file name. */
export const lines = (
  folder: string,
  texts: Readonly<Record<string, string>>,
  speaker = narrator,
): Sound[] =>
  Object.entries(texts).map(([name, text]) => ({
    path: `${folder}/${name}`,
    wav: () => speak(text, speaker),
  }))
