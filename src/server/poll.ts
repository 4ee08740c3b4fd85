export interface PollOptions<Subject, Reply> {
  /** Milliseconds. */
  readonly every: number
  /** What to ask about at this moment; undefined = nothing, the turn is skipped. */
  readonly subject: () => Subject | undefined
  /** `isTurn`: the poll itself asks, nobody waits for the answer. */
  readonly ask: (subject: Subject, isTurn: boolean) => Promise<Reply>
  readonly take: (reply: Reply) => void
}

export interface Poll {
  /**
   * Asks at once, whatever is under way: an own action must not wait for a lost answer. Settles when
   * a reply was taken that was asked for by then, or the poll has ended.
   */
  ask(): Promise<void>
  /** The same after a sleep: an answer that waited through it tells of a time that has passed. */
  askAnew(): Promise<void>
  stop(): void
}

const running = new Set<Poll>()

/** An answer that takes longer may never come: the poll no longer waits for it. ms */
const replyTimeout = 5000

/**
 * Asks again and again, one request at a time. A reply is dropped when the poll was stopped or its
 * subject changed meanwhile: it tells of a game that is no longer open. So is one that comes after
 * the reply to a later request.
 */
export const startPoll = <Subject extends string | number, Reply>({
  every,
  subject,
  ask,
  take,
}: PollOptions<Subject, Reply>): Poll => {
  /** Numbers of the newest request, of the newest one that has ended, and of the newest reply. */
  let lastSent = 0
  let lastEnded = 0
  let lastApplied = 0
  /** Replies to earlier requests no longer count. */
  let firstValid = 0
  let sentAt = 0
  /** The turns come in steps from this time on. Not by the phone's clock, which may be set back. */
  let start = performance.now()
  /** Whoever waits for the reply to his request, or to a later one. */
  const waiting = new Map<() => void, number>()
  const resolveWaiting = (number: number) =>
    waiting.forEach((request, done) => request <= number && (waiting.delete(done), done()))

  const request = async (isTurn: boolean) => {
    const about = subject()
    if (about === undefined || !running.has(poll)) return
    const number = ++lastSent
    sentAt = Date.now()
    // A slow line loses many an answer: the next turn asks again.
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
    askAnew() {
      firstValid = lastSent + 1
      // No turn asks the same a moment later.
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
   * In a tab that nobody sees, browsers run intervals, and timers that timers start, once a minute. So
   * each answer starts the timer of the next turn anew.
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
