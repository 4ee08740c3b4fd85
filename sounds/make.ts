/* Makes the sounds: `npm run sounds` all, `npm run sounds -- Role-3` only paths with "Role-3". */
import { execFileSync } from 'node:child_process'
import { mkdirSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { copy } from './sound'
import { cardLines } from './tables/cards'
import { effectSounds } from './tables/effects'
import { storytellerLines } from './tables/storyteller'
import { teamVoteLines } from './tables/teamVote'
import { tutorialLines } from './tables/tutorial'

const made = [...effectSounds, ...teamVoteLines, ...storytellerLines, ...cardLines]

/** Sounds that are part of the app, although the servers offer the same sounds at other paths. */
const copies = ['good_success', 'bad_success', 'sel_kill', 'task_success_bgm'].map((name) =>
  copy(`static1/audio/${name}`, made, `gameMusic/${name}`),
)
const sounds = [
  ...made,
  ...tutorialLines,
  ...copies,
  copy('gamehMusic/task_success_bgm', made, 'gameMusic/task_success_bgm'),
]

const fileOf = (path: string) => {
  const folder = path.startsWith('static1/') ? '../public/static' : '../sandbox/content/clips'
  return join(import.meta.dirname, folder, `${path}.mp3`)
}

const only = process.argv[2] ?? ''
const taken = new Set<string>()
for (const { path, wav } of sounds.filter((sound) => sound.path.includes(only))) {
  if (taken.has(path)) throw new Error(`Two sounds are called ${path}`)
  taken.add(path)
  const file = fileOf(path)
  mkdirSync(dirname(file), { recursive: true })
  const small = ['-m', 'm', '--resample', '16', '-b', '24']
  execFileSync('lame', ['--quiet', ...small, '-', file], { input: wav() })
}
console.log(`${taken.size} sounds made`)
