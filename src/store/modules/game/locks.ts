import { shallowRef } from 'vue'

/** What each lock holds while it is free. Some are free when true, some when false. */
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
 * Busy flags of the store. Nobody compares them by hand: `take` tests and takes one in a step,
 * `underLock` runs a section that is skipped while the lock is taken and frees it in any case.
 */
export const locks = () => {
  const names = Object.keys(freeValues) as LockName[]
  const refs = Object.fromEntries(
    names.map((name) => [name, shallowRef<boolean>(freeValues[name])]),
  ) as Record<LockName, ReturnType<typeof shallowRef<boolean>>>

  /** Sections under a lock run in one go: nobody watches them, so no reply wakes a component. */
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
      console.error(`the section under ${name} failed`, error)
    } finally {
      held.delete(name)
    }
    return true
  }
  return { refs, isFree, free, take, underLock }
}
