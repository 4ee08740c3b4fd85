import { shallowRef } from 'vue'

const second = 1000

/**
 * Creates a countdown in seconds. It also counts the time in which the phone sleeps and no interval
 * fires. Starting it again keeps the rhythm of its ticks.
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
    // Intervals fire some ms early or late. A clock that was set back costs only one tick.
    const passed = Math.round((Date.now() - countedUntil) / second)
    countedUntil += passed * second
    left.value = Math.max(0, left.value - Math.max(0, passed))
  }
  const start = (seconds: number) => {
    left.value = seconds
    const now = Date.now()
    // A restart drops the time before it, but keeps the rhythm of the ticks.
    countedUntil = interval ? now - ((now - countedUntil) % second) : now
    interval ??= setInterval(tick, second)
  }
  return { left, start, stop }
}
