import { vi } from 'vitest'

const minute = 60_000

/**
 * Timers as browsers run them in a tab that nobody sees: an interval, and a timer that a timer starts,
 * comes once a minute. For fake timers; `vi.unstubAllGlobals` ends it.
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
