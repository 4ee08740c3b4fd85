import { shallowRef } from 'vue'

/** Seconds that fall to 0. A new count keeps the running interval and its rhythm. */
export const countdown = () => {
  const left = shallowRef(0)
  let interval: ReturnType<typeof setInterval> | undefined
  const stop = () => {
    left.value = 0
    clearInterval(interval)
    interval = undefined
  }
  const tick = () => {
    if (left.value > 0) left.value -= 1
    else stop()
  }
  const start = (seconds: number) => {
    left.value = seconds
    interval ??= setInterval(tick, 1000)
  }
  return { left, start, stop }
}
