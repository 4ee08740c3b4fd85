export interface PollOptions<Subject, Reply> {
  /** Milliseconds. */
  readonly every: number
  /** What to ask about at this moment; undefined = nothing, the turn is skipped. */
  readonly subject: () => Subject | undefined
  readonly ask: (subject: Subject) => Promise<Reply>
  readonly take: (reply: Reply) => void
}

export interface Poll {
  /** Asks at once, or once more when the request under way has ended. */
  ask(): Promise<void>
  stop(): void
}

const running = new Set<Poll>()

/**
 * Asks again and again, one request at a time. A reply is dropped when the poll was stopped or its
 * subject changed meanwhile: it tells of a game that is no longer open.
 */
export const startPoll = <Subject extends string | number, Reply>({
  every,
  subject,
  ask,
  take,
}: PollOptions<Subject, Reply>): Poll => {
  let asking = false
  let again = false
  const poll: Poll = {
    async ask() {
      again = asking
      const asked = subject()
      if (asking || asked === undefined || !running.has(poll)) return
      asking = true
      try {
        const reply = await ask(asked)
        if (running.has(poll) && subject() === asked) take(reply)
      } catch (error) {
        console.warn('a poll got no answer', error)
      } finally {
        asking = false
        if (again) void poll.ask()
      }
    },
    stop() {
      clearInterval(timer)
      running.delete(poll)
    },
  }
  const timer = setInterval(() => asking || void poll.ask(), every)
  running.add(poll)
  return poll
}

export const stopPolls = () => running.forEach((poll) => poll.stop())
