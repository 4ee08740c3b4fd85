export interface PollOptions<Subject, Reply> {
  /** Interval between two requests, in ms. */
  readonly every: number
  /** Returns the subject of the next request, e.g. a game; undefined to skip it. */
  readonly subject: () => Subject | undefined
  /** Sends a request. `isTurn` is true for regular requests, and false for those by `Poll.ask`. */
  readonly ask: (subject: Subject, isTurn: boolean) => Promise<Reply>
  readonly take: (reply: Reply) => void
}

export interface Poll {
  /**
   * Sends a request at once, even if another is pending: after an action of the player, the new
   * state must not wait for a lost reply. Settles when a reply to this or a later request was
   * applied, or when the poll has ended.
   */
  ask(): Promise<void>
  /**
   * Like `ask`, but drops the replies to earlier requests. Call after the phone has slept: those
   * replies are out of date.
   */
  restart(): Promise<void>
  stop(): void
}

const running = new Set<Poll>()

/** Time after which the poll no longer waits for a reply and sends the next request, in ms. */
const replyTimeout = 5000

/**
 * Sends requests at regular intervals, normally one at a time. Drops a reply if the poll has ended,
 * if the subject has changed since the request (e.g. another game is open), or if a later request
 * already got its reply.
 */
export const startPoll = <Subject extends string | number, Reply>({
  every,
  subject,
  ask,
  take,
}: PollOptions<Subject, Reply>): Poll => {
  /**
   * Numbers of three requests: the last one that was sent, the last one that has ended, and the
   * last one whose reply was applied.
   */
  let lastSent = 0
  let lastEnded = 0
  let lastApplied = 0
  /** Replies to requests with a lower number are dropped. */
  let firstValid = 0
  let sentAt = 0
  /** Start of the intervals, by `performance.now()`: the phone's clock may be set back. */
  let start = performance.now()
  /** Functions that resolve pending calls of `ask`, each with the number of its request. */
  const waiting = new Map<() => void, number>()
  const resolveWaiting = (number: number) =>
    waiting.forEach((request, done) => request <= number && (waiting.delete(done), done()))

  const request = async (isTurn: boolean) => {
    const about = subject()
    if (about === undefined || !running.has(poll)) return
    const number = ++lastSent
    sentAt = Date.now()
    // Ignore a lost reply: the next regular request follows soon.
    const reply = await ask(about, isTurn).catch(() => undefined)
    lastEnded = Math.max(lastEnded, number)
    waitForTurn()
    if (reply === undefined || !running.has(poll) || subject() !== about) return
    if (number < Math.max(lastApplied, firstValid)) return
    lastApplied = number
    try {
      take(reply)
    } catch (error) {
      console.error('a reply could not be applied', error)
    }
    resolveWaiting(number)
  }

  const poll: Poll = {
    async ask() {
      const number = lastSent + 1
      await request(false)
      if (lastApplied < number && running.has(poll))
        await new Promise<void>((done) => waiting.set(done, number))
    },
    restart() {
      firstValid = lastSent + 1
      // Restart the intervals, so that no regular request follows a moment later.
      start = performance.now()
      return poll.ask()
    },
    stop() {
      clearTimeout(timer)
      running.delete(poll)
      resolveWaiting(Infinity)
    },
  }
  const isWaiting = () => lastEnded < lastSent && Date.now() - sentAt <= replyTimeout
  let timer: ReturnType<typeof setTimeout> | undefined
  /**
   * Starts the timer for the next regular request. Each reply starts it again, because browsers
   * slow down chains of timers in hidden tabs: a timer that was started by another timer may run
   * only once a minute.
   */
  const waitForTurn = () => {
    clearTimeout(timer)
    if (!running.has(poll)) return
    timer = setTimeout(
      () => {
        if (!isWaiting()) void request(true)
        waitForTurn()
      },
      every - (Math.floor(performance.now() - start) % every),
    )
  }
  running.add(poll)
  waitForTurn()
  return poll
}

export const stopPolls = () => running.forEach((poll) => poll.stop())
