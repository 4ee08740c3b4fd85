type Listener<T> = (value: T) => void

const listeners = new Map<string, Set<Listener<never>>>()

/** Listens to an event of the whole app until the returned function is called. */
export const on = <T = unknown>(name: string, listener: Listener<T>) => {
  const all = listeners.get(name) ?? new Set()
  listeners.set(name, all.add(listener))
  return () => void all.delete(listener)
}

export const emit = (name: string, value?: unknown) => {
  for (const listener of [...(listeners.get(name) ?? [])]) {
    try {
      listener(value as never)
    } catch (error) {
      console.error(`A listener of "${name}" failed:`, error)
    }
  }
}
