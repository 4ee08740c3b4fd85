import { useGame } from '@/store'
import { effect } from '@/utils/effect'

/** Plays sound files one after another, and stops the files of earlier calls. */
export const playLines = (...files: readonly string[]) =>
  useGame().setGameCBgAudioArray(files.map((file) => effect(file)))

/**
 * Returns the sound file for a seat's number; [] if `seat` isn't one digit, so that a server's
 * reply can't choose other files.
 */
export const seatLine = (seat: unknown, kind = 'player') =>
  /^\d$/.test(`${seat}`) ? [`${seat}${kind}.mp3`] : []

const randomTake = (stem: string) => `${stem}-4000-${Math.random() < 0.5 ? 1 : 2}.mp3`

const dealLines: Readonly<Record<number, () => string>> = {
  1: () => randomTake('ml'),
  2: () => randomTake('hld'),
  3: () => 'pai-4000-2.mp3',
  4: () => randomTake('mgn'),
  5: () => randomTake('ck'),
  6: () => 'abl-4000-1.mp3',
  7: () => 'zy-4000-1.mp3',
  8: () => 'zc-4000-1.mp3',
  9: () => 'haoL-4000-1.mp3',
  10: () => 'huaiL-4000-1.mp3',
  12: () => 'haoL-4000-1.mp3',
  13: () => 'huaiL-4000-1.mp3',
}

/** Plays a voice line that tells the player the dealt role. */
export const playRoleVoice = (role: number) => {
  const line = dealLines[role]
  if (line) playLines(line())
}

/**
 * Ways to end a game, each with the index of its recording in `resultLines`. After a hit on Merlin,
 * the roles say the same as after three failed missions.
 */
const recordingOfEnding = { assassination: 0, missions: 1, forcedTeam: 2 } as const

const endingOfResult: Readonly<Record<number, keyof typeof recordingOfEnding>> = {
  0: 'assassination',
  1: 'assassination',
  2: 'missions',
  3: 'missions',
  4: 'forcedTeam',
  5: 'assassination',
}

const resultLines: Readonly<Record<number, readonly [stem: string, ...takes: number[]]>> = {
  1: ['ml', 2, 1, 3],
  2: ['hld', 1, 2, 2],
  3: ['pai', 2, 1, 3],
  4: ['mgn', 2, 1, 1],
  5: ['ck', 2, 1, 3],
  6: ['abl', 2, 1],
  7: ['zy', 2, 1],
  8: ['zc', 2, 1, 3],
  12: ['haoL', 2, 1],
  13: ['huaiL', 1, 2],
}

/**
 * Returns the files for a result: the role's voice line, if any, and the winners' sound. [] if the
 * app doesn't know how the game ended.
 */
export const resultVoice = (resType = -1, role: number, resultSound: string): string[] => {
  const ending = endingOfResult[resType]
  if (!ending) return []
  const [stem, ...takes] = resultLines[role] ?? []
  const take = takes[recordingOfEnding[ending]]
  return take ? [`${stem}-12000-${take}.mp3`, resultSound] : [resultSound]
}
