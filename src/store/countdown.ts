import { shallowRef } from 'vue'

const second = 1000

/**
 * Seconds that fall to 0 with the time, also while the phone sleeps and nothing ticks. A new count
 * keeps the running interval and its rhythm.
 */
export const countdown = () => {
  const left = shallowRef(0)
  let interval: ReturnType<typeof setInterval> | undefined
  let countedUntil = 0
  const stop = () => {
    left.value = 0
    clearInterval(interval)
    interval = undefined
  }
  const tick = () => {
    if (left.value === 0) return stop()
    // Intervals come some milliseconds early or late; a clock that was set back stops nothing.
    const passed = Math.round((Date.now() - countedUntil) / second)
    countedUntil += passed * second
    left.value = Math.max(0, left.value - Math.max(0, passed))
  }
  const start = (seconds: number) => {
    left.value = seconds
    const now = Date.now()
    // What passed before belongs to the last count.
    countedUntil = interval ? now - ((now - countedUntil) % second) : now
    interval ??= setInterval(tick, second)
  }
  return { left, start, stop }
}
