/*
 * Collects the files that the voice lines for the deal and the result ask for, and compares them
 * with the recordings on disk.
 */
import { readdirSync } from 'node:fs'
import { createPinia, setActivePinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import { useGame } from '@/store'
import { playRoleVoice, resultVoice } from './voiceLines'

test('all voice lines for the deal and the result are recorded', () => {
  setActivePinia(createPinia())
  const asked = new Set<string>()
  for (let role = 1; role <= 13; role++) {
    // These values lie on both sides of 0.5, so both random takes are asked for.
    for (const take of [0, 0.9]) {
      vi.spyOn(Math, 'random').mockReturnValue(take)
      playRoleVoice(role)
      useGame().gameCBgAudioArray.forEach(({ filePath }) => asked.add(filePath))
    }
    for (let way = 0; way <= 5; way++)
      resultVoice(way, role, 'good_success.mp3').forEach((file) => asked.add(file))
  }
  // Without this, an empty set would pass the comparison below.
  expect(asked.size).toBeGreaterThan(30)
  const recorded = new Set(readdirSync('sandbox/content/clips/gameMusic'))
  expect([...asked].filter((file) => !recorded.has(file))).toEqual([])
})
