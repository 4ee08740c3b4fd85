import { gifts } from '../gifts'
import { medalDesigns } from '../medals'
import { site } from '../site'
import { clips } from './sounds'

/** Increase this version when the lists below change: then apps fetch them again. */
export const staticVersion = '3'

/** Returns the addresses of all files that apps download in advance, by folder. */
export function files(): Record<string, string[]> {
  const pictures = {
    gift: gifts().map((gift) => gift.pic_thumb),
    svga: gifts().flatMap((gift) => gift.pic_url || []),
    medal: medalDesigns.flatMap(({ icon }) =>
      [icon, `${icon}-grey`].map((name) => `${site.origin}/content/medal/${name}.png`),
    ),
  }
  const sounds = Object.entries(clips).map(([category, names]) => [
    category,
    names.map((name) => `${site.origin}/content/${category}/${name}`),
  ])
  return { ...pictures, ...Object.fromEntries(sounds) }
}
