/**
 * Keeps a clock and runs callbacks once it reaches their time, moving it up to each task's time
 * first, so delays added inside a callback count from there.
 */
interface Task {
  readonly at: number
  readonly run: () => void
}

/** Tasks to be run later, in the order of their time. */
export class Schedule {
  private tasks: Task[] = []

  constructor(public now: number) {}

  after(seconds: number, run: () => void) {
    this.tasks.push({ at: this.now + seconds * 1000, run })
  }

  runUntil(now: number) {
    // Searches afresh each time, because a task may add others that are already due.
    for (let next = this.next(); next && next.at <= now; next = this.next()) {
      this.tasks.splice(this.tasks.indexOf(next), 1)
      this.now = Math.max(this.now, next.at)
      next.run()
    }
    this.now = Math.max(this.now, now)
  }

  private next() {
    return this.tasks.reduce<Task | undefined>(
      (first, task) => (first && first.at <= task.at ? first : task),
      undefined,
    )
  }
}
