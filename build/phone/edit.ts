import { readFileSync, writeFileSync } from 'node:fs'

const change = (file: string, edit: (text: string) => string) =>
  writeFileSync(file, edit(readFileSync(file, 'utf8')))

/**
 * Inserts `parts` before the last `mark`, except those that the file already contains. Never change
 * a part, not even a comment in it: existing projects would get the part twice.
 */
export const insertMissingBefore = (file: string, mark: string, parts: readonly string[]) =>
  change(file, (text) => {
    const missing = parts.filter((part) => !text.includes(part))
    const place = text.lastIndexOf(mark)
    if (place < 0) throw new Error(`${file} has no ${mark}`)
    return text.slice(0, place) + missing.map((part) => `${part}\n`).join('') + text.slice(place)
  })

/** Replaces `from` by `to`, unless the file already contains `to`. */
export const replaceUnlessDone = (file: string, from: string, to: string) =>
  change(file, (text) => {
    if (text.includes(to)) return text
    if (!text.includes(from)) throw new Error(`${file} has no ${from}`)
    return text.replace(from, () => to)
  })

/** Replaces every match. It is no error if there is none. */
export const replaceAll = (file: string, from: RegExp, to: string) =>
  change(file, (text) => text.replace(from, to))
