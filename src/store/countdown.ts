import { shallowRef } from 'vue'

const second = 1000

/**
 * Creates a countdown in seconds, which also counts the time in which the phone sleeps. Restarting
 * a running countdown doesn't shift its ticks.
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
    // Round, because intervals fire early or late. A tick doesn't count if the clock was set back.
    const passed = Math.round((Date.now() - countedUntil) / second)
    countedUntil += passed * second
    left.value = Math.max(0, left.value - Math.max(0, passed))
  }
  const start = (seconds: number) => {
    left.value = seconds
    const now = Date.now()
    // If the countdown was running, its interval continues: count from the last tick.
    countedUntil = interval ? now - ((now - countedUntil) % second) : now
    interval ??= setInterval(tick, second)
  }
  return { left, start, stop }
}
