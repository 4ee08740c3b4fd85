interface Timer {
  readonly run: () => void
  readonly interval?: number
  at: number
}

/** Resolves when all pending promise callbacks have run: they must finish before the next timer. */
const pendingTasks = () => new Promise((resolve) => setImmediate(resolve))

/** Timers of one phone or of the servers. `isAsleep` pauses them, and `end` deletes them. */
export class Machine {
  private readonly timers = new Map<number, Timer>()
  private lastId = 0
  private hasEnded = false
  isAsleep = false

  constructor(private readonly clock: Clock) {}

  private addTimer(run: () => void, ms: number, isRepeated: boolean) {
    if (this.hasEnded) return 0
    const pause = Math.max(Number(ms) || 0, isRepeated ? 1 : 0)
    this.timers.set(++this.lastId, {
      run,
      at: this.clock.now + pause,
      interval: isRepeated ? pause : undefined,
    })
    return this.lastId
  }

  readonly setTimeout = (run: (...values: unknown[]) => void, ms = 0, ...values: unknown[]) =>
    this.addTimer(() => run(...values), ms, false)
  readonly setInterval = (run: (...values: unknown[]) => void, ms = 0, ...values: unknown[]) =>
    this.addTimer(() => run(...values), ms, true)
  readonly clear = (id?: unknown) => void this.timers.delete(Number(id))

  next() {
    let first: [number, Timer] | undefined
    if (!this.isAsleep)
      for (const entry of this.timers) if (!first || entry[1].at < first[1].at) first = entry
    return first
  }

  fire([id, timer]: [number, Timer]) {
    if (timer.interval) timer.at = this.clock.now + timer.interval
    else this.timers.delete(id)
    timer.run()
  }

  end() {
    this.hasEnded = true
    this.timers.clear()
  }
}

/** The virtual time of a run. It passes only when `pass` is called. */
export class Clock {
  private readonly machines: Machine[] = []

  constructor(public now: number) {}

  machine() {
    const machine = new Machine(this)
    this.machines.push(machine)
    return machine
  }

  async pass(ms: number) {
    const end = this.now + ms
    for (;;) {
      const due = this.machines
        .map((machine) => ({ machine, timer: machine.next() }))
        .reduce((a, b) => ((b.timer?.[1].at ?? Infinity) < (a.timer?.[1].at ?? Infinity) ? b : a))
      if (!due.timer || due.timer[1].at > end) break
      this.now = Math.max(this.now, due.timer[1].at)
      due.machine.fire(due.timer)
      await pendingTasks()
    }
    this.now = end
  }

  /** Returns a `Date` class that uses the virtual time. */
  date(): DateConstructor {
    const now = () => this.now
    return class extends Date {
      constructor(...values: [] | [number]) {
        super(...((values.length ? values : [now()]) as [number]))
      }
      static override now = now
    } as unknown as DateConstructor
  }
}
