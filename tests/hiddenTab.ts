import { vi } from 'vitest'

const minute = 60_000

/**
 * Simulates a hidden browser tab, whose timers are slow: intervals, and timers that another timer
 * starts, run after a minute. Intervals run only once. Call after `vi.useFakeTimers`;
 * `vi.unstubAllGlobals` ends the simulation.
 */
export const hideTab = () => {
  const start = setTimeout
  let isNested = false
  vi.stubGlobal('setInterval', (run: () => void) => start(run, minute))
  vi.stubGlobal('setTimeout', (run: () => void, ms: number) => {
    const nested = () => {
      isNested = true
      run()
      isNested = false
    }
    return start(nested, isNested ? minute : ms)
  })
}
