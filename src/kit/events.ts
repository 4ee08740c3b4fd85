/** Returns `on` and `emit` for events. If a listener fails, the others are still called. */
export const createEvents = <Events extends { [Name in keyof Events]: readonly unknown[] }>() => {
  const listeners: { [Name in keyof Events]?: Set<(...values: Events[Name]) => void> } = {}
  return {
    /** Calls `listener` for each event until the returned function is called. */
    on<Name extends keyof Events>(name: Name, listener: (...values: Events[Name]) => void) {
      const all = (listeners[name] ??= new Set())
      all.add(listener)
      return () => void all.delete(listener)
    },
    emit<Name extends keyof Events>(name: Name, ...values: Events[Name]) {
      for (const listener of [...(listeners[name] ?? [])]) {
        try {
          listener(...values)
        } catch (error) {
          console.error(`A listener of "${String(name)}" failed:`, error)
        }
      }
    },
  }
}

/** Events for the whole app. */
export const { on, emit } = createEvents<Record<string, [value?: unknown]>>()
