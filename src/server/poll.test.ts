/*
 * Checks the timing of `startPoll` on a fake clock, where an interval of 2000 ms puts the first
 * regular request at 2000 ms. The helper `poll` asks about the current `game` and collects applied
 * replies in `taken`, so a test can change the subject or stop the poll while a reply is under
 * way. Tests that need to control single replies pass their own `ask`.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { hideTab } from '../../tests/hiddenTab'
import { startPoll, stopPolls } from './poll'

let game: number | undefined
const taken: string[] = []
const poll = (answerTime: number) =>
  startPoll({
    every: 2000,
    subject: () => game,
    ask: (id) =>
      new Promise<string>((resolve, reject) =>
        setTimeout(() => (id === 13 ? reject('no answer') : resolve(`game ${id}`)), answerTime),
      ),
    take: (reply) => void taken.push(reply),
  })

beforeEach(() => {
  vi.useFakeTimers()
  taken.length = 0
  game = 1
})

afterEach(() => {
  // Polls must stop while the timers are still fake, because `stop` clears a fake timer. It also
  // empties the module's set of running polls for the next test.
  stopPolls()
  vi.unstubAllGlobals()
  vi.useRealTimers()
  vi.restoreAllMocks()
})

it('sends one request at a time if the server takes up to 5 s', async () => {
  poll(5000)
  // The turns at 4000 and 6000 ms are skipped because the reply is pending. It comes at 7000, the
  // next request goes out at 8000, and its reply is due at 13,000.
  await vi.advanceTimersByTimeAsync(2000 + 5000)
  expect(taken).toEqual(['game 1'])
  await vi.advanceTimersByTimeAsync(1000 + 4999)
  expect(taken).toHaveLength(1)
  await vi.advanceTimersByTimeAsync(1)
  expect(taken).toHaveLength(2)
})

it('sends a request at once after an action, and another if a reply takes too long', async () => {
  let answer: (reply: string) => void = () => {}
  const lost = new Promise<string>((resolve) => (answer = resolve))
  const ask = vi.fn(async () => 'new').mockReturnValueOnce(lost)
  const stuck = startPoll({ every: 2000, subject: () => 1, ask, take: (it) => void taken.push(it) })
  await vi.advanceTimersByTimeAsync(3000)
  await stuck.ask()
  expect(taken).toEqual(['new'])
  // This answers request 1 after request 2 was applied, so its lower number gets it dropped.
  answer('old')
  await vi.advanceTimersByTimeAsync(0)
  expect(taken).toEqual(['new'])

  ask.mockReturnValueOnce(new Promise(() => {}))
  // The request of 4000 ms gets no reply. At 8000 it is 4 s old and still waited for; at 10,000 it
  // is past the limit of 5 s, and a new one is sent.
  await vi.advanceTimersByTimeAsync(6000)
  expect(taken).toHaveLength(1)
  await vi.advanceTimersByTimeAsync(2000)
  expect(taken).toHaveLength(2)
})

it('drops the late reply of a game that is no longer open', async () => {
  poll(500)
  await vi.advanceTimersByTimeAsync(2100)
  game = 2
  await vi.advanceTimersByTimeAsync(2400)
  expect(taken).toEqual(['game 2'])
})

it('drops a reply that arrives after the end of the poll', async () => {
  const running = poll(500)
  await vi.advanceTimersByTimeAsync(2100)
  running.stop()
  // `ask` must settle at once on a stopped poll, or its caller would wait forever. The late reply
  // must not start a timer either.
  await running.ask()
  await vi.advanceTimersByTimeAsync(10_000)
  expect([taken, vi.getTimerCount()]).toEqual([[], 0])
})

it('continues in a hidden tab', async () => {
  hideTab()
  const ask = vi.fn(async () => 'reply')
  startPoll({ every: 2000, subject: () => 1, ask, take: () => {} })
  await vi.advanceTimersByTimeAsync(60_000)
  expect(ask).toHaveBeenCalledTimes(30)
})

it('keeps its interval when the clock of the phone is set back', async () => {
  poll(500)
  // Turns are counted by `performance.now()`, so the ten from 2000 to 20,000 ms all take place.
  vi.setSystemTime(Date.now() - 3600_000)
  await vi.advanceTimersByTimeAsync(20_500)
  expect(taken).toHaveLength(10)
})

it('continues after a failure, and pauses without a subject', async () => {
  game = 13
  poll(500)
  await vi.advanceTimersByTimeAsync(3000)
  // At 4000 ms there is nothing to ask about, but the timer still starts itself again, so the turn
  // at 6000 finds game 3.
  game = undefined
  await vi.advanceTimersByTimeAsync(2000)
  game = 3
  await vi.advanceTimersByTimeAsync(2000)
  expect(taken).toEqual(['game 3'])
})

it('`ask` settles with a later reply if its own is lost', async () => {
  const ask = vi.fn(async () => 'new').mockRejectedValueOnce(undefined)
  const running = startPoll({ every: 2000, subject: () => 1, ask, take: () => {} })
  const onReply = vi.fn()
  void running.ask().then(onReply)
  // The failed request leaves `ask` waiting under number 1. The regular request at 2000 ms has
  // number 2, and its reply resolves every lower number too.
  await vi.advanceTimersByTimeAsync(1999)
  expect(onReply).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1)
  expect(onReply).toHaveBeenCalled()
})

it('drops a reply that has waited through a sleep, and sends only one request after it', async () => {
  const running = poll(500)
  await vi.advanceTimersByTimeAsync(2100)
  // `restart` at 2100 ms makes request 1 invalid, so its reply at 2500 is dropped and that of
  // request 2 is taken at 2600. The intervals now count from 2100: the next request goes out at
  // 4100, not 4000, and is answered at 4600.
  void running.restart()
  await vi.advanceTimersByTimeAsync(450)
  expect(taken).toEqual([])
  await vi.advanceTimersByTimeAsync(50)
  expect(taken).toEqual(['game 1'])
  await vi.advanceTimersByTimeAsync(1999)
  expect(taken).toHaveLength(1)
  await vi.advanceTimersByTimeAsync(1)
  expect(taken).toHaveLength(2)
})
