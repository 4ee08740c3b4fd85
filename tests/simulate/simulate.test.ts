// @vitest-environment node
import { expect, it } from 'vitest'
import { bundlePrograms } from './bundle'
import { playGame } from './game'
import { isKnown } from './known'
import { playTogether } from './people'
import type { RoomTypeName } from './roomTypes'

// Complete games take long, so this test plays only a few short ones, with a bad connection.
// `npm run simulate` plays many more.
it('simulated games have no faults despite a bad connection', async () => {
  const programs = await bundlePrograms()
  for (const [roomType, seed] of [
    ['cards', 4],
    ['story', 4],
    ['typed', 3],
  ] satisfies [RoomTypeName, number][]) {
    const { findings, phases } = await playGame(programs, roomType, seed)
    expect(findings.filter(({ rule }) => !isKnown(rule))).toEqual([])
    expect(phases).toBeGreaterThan(10)
  }
  // Players enter and leave, and the host changes the room type while others still read the result.
  const { findings } = await playTogether(programs, 201)
  expect(findings.filter(({ rule }) => !isKnown(rule))).toEqual([])
}, 600_000)
