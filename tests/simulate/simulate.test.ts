// @vitest-environment node
import { expect, it } from 'vitest'
import { bundlePrograms } from './bundle'
import { playGame } from './game'
import { isKnown } from './known'
import { playTogether } from './people'
import type { RoomTypeName } from './roomTypes'

// Whole games take long: these are short ones with trouble of several kinds. `npm run simulate`
// plays many.
it('plays whole games without a fault on a troubled line', async () => {
  const programs = await bundlePrograms()
  for (const [family, seed] of [
    ['cards', 4],
    ['story', 4],
    ['typed', 3],
  ] satisfies [RoomTypeName, number][]) {
    const { findings, phases } = await playGame(programs, family, seed)
    expect(findings.filter(({ rule }) => !isKnown(rule))).toEqual([])
    expect(phases).toBeGreaterThan(10)
  }
  // They come and go, and their host turns the room into others while somebody still reads.
  const { findings } = await playTogether(programs, 201)
  expect(findings.filter(({ rule }) => !isKnown(rule))).toEqual([])
}, 600_000)
