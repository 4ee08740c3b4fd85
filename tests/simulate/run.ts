/*
 * Plays simulated games for a range of seeds and summarises the rules they break. The same module
 * runs in two roles: the main process bundles the programs, builds a queue of tasks and collects
 * reports, while forked copies of it play the games. Programs, tasks and reports travel between
 * them as process messages. The exit code is 0 only if every rule that was broken is a known one.
 */
import { fork } from 'node:child_process'
import { availableParallelism } from 'node:os'
import { fileURLToPath } from 'node:url'
import { bundlePrograms, type Programs } from './bundle'
import { type GameOptions, playGame, type Report } from './game'
import { isKnown } from './known'
import { playTogether } from './people'
import { type RoomTypeName, roomTypes } from './roomTypes'

const asWorker = 'worker'

/** Room type for one real player; "people" = several real players, in rooms of all types. */
type RunKind = RoomTypeName | 'people'

const play = (programs: Programs, kind: RunKind, seed: number, options: GameOptions) =>
  kind === 'people'
    ? playTogether(programs, seed, options)
    : playGame(programs, kind, seed, options)

interface Task {
  readonly kind: RunKind
  readonly seed: number
  readonly sendsTexts: boolean
}

/** Plays all games on all processor cores. Each worker gets its next game after a report. */
const playAll = (
  programs: Programs,
  tasks: Task[],
  onReport: (task: Task, report: Report) => void,
) => {
  // Each call runs one worker until the shared queue is empty. `shift` runs without an `await` in
  // between, so two workers can't take the same task.
  const work = async () => {
    const worker = fork(fileURLToPath(import.meta.url), [asWorker], {
      // Most objects live only briefly: more space for new ones makes garbage collection faster.
      execArgv: [...process.execArgv, '--max-semi-space-size=64'],
    })
    // Must precede the first task, because the worker plays with the programs it has stored.
    worker.send(programs)
    for (let task = tasks.shift(); task; task = tasks.shift()) {
      worker.send(task)
      const report = await new Promise<Report>((resolve, reject) => {
        worker.once('message', resolve)
        worker.once('exit', () => reject(new Error('A worker process ended unexpectedly')))
      })
      // Drops the `exit` listener of the finished game; otherwise one more would pile up with each
      // task.
      worker.removeAllListeners()
      onReport(task, report)
    }
    // Closes the message channel, which would otherwise keep the worker process alive.
    worker.disconnect()
  }
  const count = Math.min(availableParallelism(), tasks.length)
  return Promise.all(Array.from({ length: count }, work))
}

const main = async ([name = 'all', range = '1-10', ...switches]: readonly string[]) => {
  const roomTypeNames = Object.keys(roomTypes) as RoomTypeName[]
  const kinds: readonly RunKind[] = [...roomTypeNames, 'people']
  const chosen = name === 'all' ? roomTypeNames : kinds.filter((kind) => kind === name)
  // A single number plays one seed: "7" gives `from` = `to` = 7. Text that isn't a number becomes
  // NaN, which fails `from <= to` and so leads to the usage message.
  const [from, to = from] = range.split('-').map(Number)
  if (!chosen.length || !(from <= to))
    throw new Error(
      `npm run simulate -- ${[...kinds, 'all'].join('|')} 1-50 [texts]\n` +
        'A range of seeds plays one game for each. With "log" after a single seed, the log of that game ' +
        'is printed. With "texts", the servers send numbers as texts.',
    )
  const sendsTexts = switches.includes('texts')
  const programs = await bundlePrograms()
  // Plays in this process, because a `print` function can't be sent to a worker. Only the first
  // chosen type and seed are played.
  if (switches.includes('log'))
    return void (await play(programs, chosen[0], from, { sendsTexts, print: console.log }))

  const seeds = Array.from({ length: to - from + 1 }, (_, index) => from + index)
  const tasks = seeds.flatMap((seed) => chosen.map((kind) => ({ kind, seed, sendsTexts })))
  // Taken now because `playAll` empties `tasks`.
  const count = tasks.length
  const start = Date.now()
  const runsByRule = new Map<string, string[]>()
  const runsWithoutFinding = new Map(chosen.map((kind) => [kind, 0]))
  let seconds = 0
  await playAll(programs, tasks, ({ kind, seed }, report) => {
    seconds += report.seconds
    for (const { rule, detail, events } of report.findings) {
      const games = runsByRule.get(rule) ?? []
      runsByRule.set(rule, [...games, `${kind} ${seed}`])
      // Details appear only for the first game that breaks an unknown rule; later ones are just
      // counted for the summary.
      if (games.length || isKnown(rule)) continue
      console.log(`\n■ ${rule}: ${kind} ${seed}\n  ${detail}\n\n    ${events.join('\n    ')}`)
    }
    if (!report.findings.length) runsWithoutFinding.set(kind, runsWithoutFinding.get(kind)! + 1)
  })
  console.log(
    `\n${count} games, ${Math.round(seconds / 60)} minutes of game time, simulated in ${(Date.now() - start) / 1000} s`,
  )
  console.log(
    `games without findings: ${[...runsWithoutFinding].map((entry) => entry.join(' ')).join(', ')}`,
  )
  for (const [rule, games] of runsByRule)
    console.log(
      `${games.length} × ${rule}${isKnown(rule) ? ' (known)' : ''}: ${games.slice(0, 8).join(', ')}`,
    )
  process.exitCode = [...runsByRule.keys()].every(isKnown) ? 0 : 1
}

/** Runs in a worker process, which gets the programs first, then one game after another. */
const serve = (send: (report: Report) => void) => {
  let programs: Programs
  // Only the bundled programs have the key `app`; any other message is a task, which also serves
  // as the game's options.
  process.on('message', async (message: Programs | Task) => {
    if ('app' in message) programs = message
    else send(await play(programs, message.kind, message.seed, message))
  })
}

const commandLine = process.argv.slice(2)
if (commandLine[0] === asWorker) serve((report) => process.send!(report))
else await main(commandLine)
