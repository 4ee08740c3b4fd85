import { computed, onScopeDispose, ref, shallowRef, watch } from 'vue'

/**
 * Timers of a component: they end with it, and a late answer starts none afterwards. Each call
 * returns its own cancel.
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

/** One pending step at a time: starting it again replaces the one that waits. */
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

/** Time for which what has just opened ignores taps, in ms. */
const tapLockTime = 400
/** Where the next tap pays or can't be undone. ms */
export const payingLock = 500
/** Until then nobody has seen what his tap did. ms */
const reactionTime = 200
/** Who taps on for so many times the wait means what he sees by then. */
const maxExtension = 3

/**
 * Ignores taps for a moment after `lockTaps`, until `takesTaps` is true: a tap meant for something else
 * must not hit what has just opened under the finger.
 */
export const useTapLock = (time = tapLockTime) => {
  const unlock = useDelay()
  const afterSeeing = useDelay()
  const takesTaps = ref(true)
  let end = 0
  const wait = (ms: number) => unlock.start(ms, () => (takesTaps.value = true))
  const lockTaps = () => {
    takesTaps.value = false
    end = performance.now() + maxExtension * time
    wait(time)
  }
  /** For a tap that comes too early: more may follow. */
  const prolong = () => {
    if (!takesTaps.value) wait(Math.min(time, end - performance.now()))
  }
  return {
    takesTaps,
    lockTaps,
    /** Where the same tap again pays: the wait begins when the player has seen what this one did. */
    lockTapsLonger() {
      lockTaps()
      afterSeeing.start(reactionTime, prolong)
    },
    prolong,
    /** Bind it to the box around the controls: they ignore taps while the lock lasts, but not keys. */
    guard: computed(() => (takesTaps.value ? {} : { class: 'tap-locked', onPointerdown: prolong })),
  }
}

/** A page that nobody sees paints no frame. ms */
const maxFrameTime = 250

/** The screen shows by then what had to change at once, however slow the phone is. */
export const framePainted = () =>
  new Promise<void>((resolve) => {
    requestAnimationFrame(() => setTimeout(resolve))
    setTimeout(resolve, maxFrameTime)
  })

/** Follows a value a frame behind: a phase that begins changes much, and not all of it hurries. */
export const useFrameLater = <T>(source: () => T) => {
  const value = shallowRef(source())
  watch(source, async () => {
    await framePainted()
    value.value = source()
  })
  return value
}

/** Seconds that a sheet shows; it ends one second after it showed 0. A sleep of the phone counts. */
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
