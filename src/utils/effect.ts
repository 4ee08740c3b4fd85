import type { SoundEffectRequest } from '@/store'

/**
 * Returns a sound for the voice engine. A sound stops the last one with the same `soundId`: 2 is
 * for clicks and votes, 1 for all other sounds.
 */
export const effect = (
  filePath: string,
  overrides: Partial<SoundEffectRequest> = {},
): SoundEffectRequest => ({
  soundId: 1,
  filePath,
  loopCount: 0,
  pitch: 1,
  pan: 0,
  gain: 120,
  publish: false,
  startPos: 0,
  ...overrides,
})

export const clickSound = effect('_doc/common/clickSound.mp3', { soundId: 2 })
export const selectSound = effect('_doc/common/selectSound.mp3', { soundId: 2 })
