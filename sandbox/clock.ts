/** Use Chinese time for days and times, as the real servers do: they are in China. */
process.env.TZ = 'Asia/Shanghai'

interface Timer {
  readonly due: number
  readonly fn: () => void
  handle?: NodeJS.Timeout
}

const timers = new Set<Timer>()
let speed = 1
let realStart = Date.now()
let start = realStart

/** Returns the servers' time in epoch ms. It can run faster than the real time. */
export const now = (): number => Math.floor(start + (Date.now() - realStart) * speed)

function arm(timer: Timer): void {
  clearTimeout(timer.handle)
  timer.handle = setTimeout(
    () => {
      timers.delete(timer)
      try {
        timer.fn()
      } catch (error) {
        // Don't throw the error again: that would end the whole process.
        console.error('sandbox: a timer failed', error)
      }
    },
    Math.max(0, (timer.due - now()) / speed),
  )
  timer.handle.unref()
}

/** Runs `fn` after `ms` of the servers' time. Returns a function that cancels it. */
export function after(ms: number, fn: () => void): () => void {
  const timer: Timer = { due: now() + ms, fn }
  timers.add(timer)
  arm(timer)
  return () => {
    timers.delete(timer)
    clearTimeout(timer.handle)
  }
}

export const clockSpeed = (): number => speed

export function setClockSpeed(value: number): void {
  start = now()
  realStart = Date.now()
  speed = value
  timers.forEach(arm)
}

/** Moves the servers' time forward by `ms`. */
export function skipTime(ms: number): void {
  start += ms
  timers.forEach(arm)
}
