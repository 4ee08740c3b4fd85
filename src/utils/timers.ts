import { computed, onScopeDispose, ref, shallowRef, watch } from 'vue'

/**
 * Returns a function that starts timers. They end with the component, and none can start
 * afterwards. Each call returns a function that cancels its timer.
 */
export const useTimers = () => {
  const running = new Set<ReturnType<typeof setTimeout>>()
  let ended = false
  onScopeDispose(() => {
    ended = true
    running.forEach(clearTimeout)
  })
  return (ms: number, action: () => void) => {
    if (ended) return () => {}
    const timer = setTimeout(() => {
      running.delete(timer)
      action()
    }, ms)
    running.add(timer)
    return () => {
      clearTimeout(timer)
      running.delete(timer)
    }
  }
}

/** Runs one action after a delay. Starting another one replaces the pending one. */
export const useDelay = () => {
  const after = useTimers()
  let cancel = () => {}
  return {
    start(ms: number, action: () => void) {
      cancel()
      cancel = after(ms, action)
    },
    cancel: () => cancel(),
  }
}

/** Time for which a panel that has just opened ignores taps, in ms. */
const tapLockTime = 400
/** Longer lock, e.g. for controls that pay or can't be undone, in ms. */
export const payingLock = 500
/** Time that players need to see the effect of a tap, in ms. */
const reactionTime = 200
/** Longest duration of an extended lock, as a multiple of the normal one. */
const maxExtensionFactor = 3

/**
 * Lock against accidental taps. After `lockTaps`, taps are ignored until `takesTaps` is true again:
 * a tap that was meant for something else must not hit a panel that has just opened.
 */
export const useTapLock = (time = tapLockTime) => {
  const unlock = useDelay()
  const afterSeeing = useDelay()
  const takesTaps = ref(true)
  let end = 0
  const wait = (ms: number) => unlock.start(ms, () => (takesTaps.value = true))
  const lockTaps = () => {
    takesTaps.value = false
    end = performance.now() + maxExtensionFactor * time
    wait(time)
  }
  /** Call for each tap during the lock: more taps may follow, so the lock is extended. */
  const prolong = () => {
    if (!takesTaps.value) wait(Math.min(time, end - performance.now()))
  }
  return {
    takesTaps,
    lockTaps,
    /** Locks longer than `lockTaps`: before paying again, the player must see the last result. */
    lockTapsLonger() {
      lockTaps()
      afterSeeing.start(reactionTime, prolong)
    },
    prolong,
    /** Attributes for the box around controls. Locked controls ignore taps, but not keys. */
    guard: computed(() => (takesTaps.value ? {} : { class: 'tap-locked', onPointerdown: prolong })),
  }
}

/** Longest time to wait for a frame, in ms: hidden pages paint no frames. */
const maxFrameWait = 250

/** Resolves after the next frame. Wait for it so that more urgent changes appear first. */
export const framePainted = () =>
  new Promise<void>((resolve) => {
    requestAnimationFrame(() => setTimeout(resolve))
    setTimeout(resolve, maxFrameWait)
  })

/** Copies a value for less urgent parts of the screen: the copy changes a frame later. */
export const useFrameLater = <T>(source: () => T) => {
  const value = shallowRef(source())
  watch(source, async () => {
    await framePainted()
    value.value = source()
  })
  return value
}

/**
 * Countdown of a sheet, in seconds, which also runs while the phone sleeps. `onEnd` is called one
 * second after it has shown 0.
 */
export const useSheetCountdown = (onEnd: () => void) => {
  const left = ref(0)
  const tick = useDelay()
  let end = 0
  const next = () => {
    const rest = Math.round((end - Date.now()) / 1000)
    if (rest < 0) return onEnd()
    left.value = rest
    tick.start(1000, next)
  }
  return {
    left,
    start(seconds: number) {
      left.value = seconds
      end = Date.now() + seconds * 1000
      tick.start(1000, next)
    },
    stop: tick.cancel,
  }
}
