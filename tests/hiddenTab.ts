import { vi } from 'vitest'

const minute = 60_000

/**
 * Makes timers as slow as in a hidden browser tab: an interval, or a timer that another timer
 * starts, runs after a minute (an interval only once). Call after `vi.useFakeTimers`;
 * `vi.unstubAllGlobals` ends it.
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
