import { readdirSync } from 'node:fs'
import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { ownEntry } from '../world'

const folder = join(import.meta.dirname, 'clips')

/** File names of all sounds, by folder. */
export const clips: Readonly<Record<string, readonly string[]>> = Object.fromEntries(
  readdirSync(folder).map((category) => [category, readdirSync(join(folder, category))]),
)

/** Second names of sound folders: the app requests some sounds of `gameMusic` under `audio`. */
const folders: Readonly<Record<string, string>> = { audio: 'gameMusic' }

export function sound(category: string, file: string): Promise<Buffer> | undefined {
  const name = ownEntry(folders, category) ?? category
  return ownEntry(clips, name)?.includes(file) ? readFile(join(folder, name, file)) : undefined
}
