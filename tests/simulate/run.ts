import { fork } from 'node:child_process'
import { availableParallelism } from 'node:os'
import { fileURLToPath } from 'node:url'
import { bundlePrograms, type Programs } from './bundle'
import { families, type FamilyName } from './families'
import { type GameOptions, playGame, type Report } from './game'
import { isKnown } from './known'
import { playTogether } from './people'

const asWorker = 'worker'

/** Games of one kind with one phone, or rooms of all kinds with several. */
type Kind = FamilyName | 'people'

const play = (programs: Programs, kind: Kind, seed: number, options: GameOptions) =>
  kind === 'people'
    ? playTogether(programs, seed, options)
    : playGame(programs, kind, seed, options)

interface Task {
  readonly kind: Kind
  readonly seed: number
  readonly sendsTexts: boolean
}

/** Plays the tasks on all processors; each worker asks for the next one with its last report. */
const playAll = (programs: Programs, tasks: Task[], take: (task: Task, report: Report) => void) => {
  const work = async () => {
    const worker = fork(fileURLToPath(import.meta.url), [asWorker], {
      // Much is made anew in every second of play, and little of it lives on.
      execArgv: [...process.execArgv, '--max-semi-space-size=64'],
    })
    worker.send(programs)
    for (let task = tasks.shift(); task; task = tasks.shift()) {
      worker.send(task)
      const report = await new Promise<Report>((resolve, reject) => {
        worker.once('message', resolve)
        worker.once('exit', () => reject(new Error('a worker died')))
      })
      worker.removeAllListeners()
      take(task, report)
    }
    worker.disconnect()
  }
  const count = Math.min(availableParallelism(), tasks.length)
  return Promise.all(Array.from({ length: count }, work))
}

const main = async ([name = 'all', range = '1-10', ...switches]: readonly string[]) => {
  const ofOne = Object.keys(families) as FamilyName[]
  const names: readonly Kind[] = [...ofOne, 'people']
  const chosen = name === 'all' ? ofOne : names.filter((kind) => kind === name)
  const [from, to = from] = range.split('-').map(Number)
  if (!chosen.length || !(from <= to))
    throw new Error(
      `npm run simulate -- ${[...names, 'all'].join('|')} 1-50, or one seed and "log"; "texts"`,
    )
  const sendsTexts = switches.includes('texts')
  const programs = await bundlePrograms()
  if (switches.includes('log'))
    return void (await play(programs, chosen[0], from, { sendsTexts, tell: console.log }))

  const seeds = Array.from({ length: to - from + 1 }, (_, index) => from + index)
  const tasks = seeds.flatMap((seed) => chosen.map((kind) => ({ kind, seed, sendsTexts })))
  const count = tasks.length
  const start = Date.now()
  const found = new Map<string, string[]>()
  const clean = new Map(chosen.map((kind) => [kind, 0]))
  let seconds = 0
  await playAll(programs, tasks, ({ kind, seed }, report) => {
    seconds += report.seconds
    for (const { rule, detail, events } of report.findings) {
      const games = found.get(rule) ?? []
      found.set(rule, [...games, `${kind} ${seed}`])
      if (games.length || isKnown(rule)) continue
      console.log(`\n■ ${rule}: ${kind} ${seed}\n  ${detail}\n\n    ${events.join('\n    ')}`)
    }
    if (!report.findings.length) clean.set(kind, clean.get(kind)! + 1)
  })
  console.log(
    `\n${count} games, ${Math.round(seconds / 60)} minutes of play in ${(Date.now() - start) / 1000} s`,
  )
  console.log(`without a finding: ${[...clean].map((entry) => entry.join(' ')).join(', ')}`)
  for (const [rule, games] of found)
    console.log(
      `${games.length} × ${rule}${isKnown(rule) ? ' (known)' : ''}: ${games.slice(0, 8).join(', ')}`,
    )
  process.exitCode = [...found.keys()].every(isKnown) ? 0 : 1
}

/** A worker gets the programs first, then one task after the other. */
const serve = (send: (report: Report) => void) => {
  let programs: Programs
  process.on('message', async (message: Programs | Task) => {
    if ('app' in message) programs = message
    else send(await play(programs, message.kind, message.seed, message))
  })
}

const given = process.argv.slice(2)
if (given[0] === asWorker) serve((report) => process.send!(report))
else await main(given)
