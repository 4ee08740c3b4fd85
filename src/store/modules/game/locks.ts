import { shallowRef } from 'vue'

/** Value of each lock while it is free: true for some locks, false for others. */
const freeValues = {
  msgLock: true,
  gameMsgLock: true,
  gameTolvaneLock: true,
  tipLock: true,
  isSvgaLock: false,
  isFullSvgaLock: false,
  medalLock: false,
} as const

export type LockName = keyof typeof freeValues

/**
 * Creates locks that keep the app from doing the same work twice. `take` returns whether it got the
 * lock. `underLock` runs `section` if the lock is free, and frees it afterwards. If `section`
 * fails, the error is only logged.
 */
export const locks = () => {
  const names = Object.keys(freeValues) as LockName[]
  const refs = Object.fromEntries(
    names.map((name) => [name, shallowRef<boolean>(freeValues[name])]),
  ) as Record<LockName, ReturnType<typeof shallowRef<boolean>>>

  /** Locks taken by `underLock`. They aren't reactive, so that no component updates for them. */
  const held = new Set<LockName>()
  const isFree = (name: LockName) => !held.has(name) && refs[name].value === freeValues[name]
  const free = (name: LockName) => void (refs[name].value = freeValues[name])
  const take = (name: LockName) => {
    if (!isFree(name)) return false
    refs[name].value = !freeValues[name]
    return true
  }
  const underLock = (name: LockName, section: () => void): boolean => {
    if (!isFree(name)) return false
    held.add(name)
    try {
      section()
    } catch (error) {
      console.error(`error while ${name} was taken`, error)
    } finally {
      held.delete(name)
    }
    return true
  }
  return { refs, isFree, free, take, underLock }
}
