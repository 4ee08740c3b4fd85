import { execFileSync } from 'node:child_process'
import { pinyin } from 'pinyin-pro'
import type { Sound } from './sound'

export interface Speaker {
  /** 0 to 99 */
  readonly pitch: number
  /** Words a minute; 180 are about five characters a second. */
  readonly speed: number
}

/** Leads through the games. */
const narrator: Speaker = { pitch: 42, speed: 185 }

/**
 * The voice reads single characters, and many of them wrongly (长 in 队长), so it gets the sounds:
 * they come from whole words, with the tones that 一 and 不 take in front of others.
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

/** Spoken lines by file name, for one folder. */
export const lines = (
  folder: string,
  texts: Readonly<Record<string, string>>,
  speaker = narrator,
): Sound[] =>
  Object.entries(texts).map(([name, text]) => ({
    path: `${folder}/${name}`,
    wav: () => speak(text, speaker),
  }))
