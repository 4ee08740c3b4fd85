/*
 * Replays one recorded game against the app's store in a browser page and yields four
 * measurements: the time for changed replies, the time and the renders for unchanged ones, and the
 * growth of the heap. The bundle and the recording come first, and all later steps share one page,
 * whose store keeps its state from step to step. So the order matters: an untimed replay precedes
 * the timed ones, the unchanged polls build on the last recorded reply, and the heap is compared
 * only once the store has been in use.
 */
import { fileURLToPath } from 'node:url'
import type { Page } from 'playwright-core'
import { type InlineConfig, build } from 'vite'
import { TeamVotePhase } from '../../src/records'
import { players } from '../../sandbox/world'
import { localSettings } from '../build'
import type { Measure, Stage } from './measure'
import type { bench } from './storeHarness'

type Bench = typeof bench
declare global {
  interface Window {
    store: { bench: Bench }
  }
}

const serverTime = /"serverTime":(\d+)/
const megabyte = 1024 * 1024

const here = (path: string) => fileURLToPath(new URL(path, import.meta.url))

/**
 * Takes the value at index floor(length * part) of a sorted copy: for 100 values and 0.5, index
 * 50, the 51st smallest. `part` must be below 1, and an empty list gives undefined.
 */
const quantile = (values: readonly number[], part: number) =>
  [...values].sort((a, b) => a - b)[Math.floor(values.length * part)]

/** Builds the store, and the functions that write replies into it, as one production script. */
const bundle = async () => {
  Object.assign(process.env, localSettings())
  // A library build leaves `process.env.NODE_ENV` in the code, and a browser has no `process`, so
  // `define` fills it in.
  const config: InlineConfig = {
    root: here('../..'),
    logLevel: 'error',
    define: { 'process.env.NODE_ENV': '"production"' },
    build: {
      write: false,
      copyPublicDir: false,
      cssCodeSplit: false,
      rolldownOptions: { output: { codeSplitting: false } },
      lib: { entry: here('storeHarness.ts'), formats: ['iife'], name: 'store' },
    },
  }
  const [{ output }] = [await build(config)].flat() as { output: { code?: string }[] }[]
  return output.find(({ code }) => code)!.code!
}

/**
 * Lets ten players play a game. Returns the status replies that one player gets, without replies in
 * which only the server time has changed.
 */
const recordReplies = async ({ sandbox }: Stage) => {
  const player = [...players.values()].find(({ isBot }) => !isBot)!
  player.signedIn = true
  const { uId } = player
  const request = async (path: string, params: Record<string, string>) =>
    (await fetch(`${sandbox.url}${path}?${new URLSearchParams({ uId, ...params })}`)).text()
  const joined = await request('api/g/submitaction', { actionType: 'joinroom', zId: '8264' })
  const gId = String((JSON.parse(joined) as { gId: number }).gId)
  for (let bots = 0; bots < 9; bots++) await request('api/g/addrobot', { gId })
  await request('api/g/submitaction', { actionType: 'start', gId })
  sandbox.control.clock({ speed: '30' })
  const replies = new Map<string, string>()
  let isOver = false
  while (!isOver) {
    const reply = await request('im/api/v1/game/status', { gameId: gId, lastMId: '0' })
    // The key lacks the server time, so polls that differ only in it share an entry, and the
    // newest text replaces the older: times 100, 150 and 200 leave just the reply with 200.
    replies.set(reply.replace(serverTime, ''), reply)
    isOver = reply.includes(`"status":${TeamVotePhase.over}`)
    await new Promise((resolve) => setTimeout(resolve, 50))
  }
  sandbox.control.reset()
  return [...replies.values()]
}

const gift = (mId: number) => ({
  event: 'TolvaneGameMsgResponse',
  code: 200,
  content: {
    lastMId: mId,
    msgList: {
      msgNum: 1,
      msg: [
        {
          mId,
          mType: 3,
          content: '小明 送给 小红',
          user: { userBase: { cdnPortraitUrl: '' } },
          yuser: { userBase: { cdnPortraitUrl: '' } },
        },
      ],
    },
  },
})

/** Measures what the status replies of a full room cost on a slow phone, in time and memory. */
export async function* benchStore(stage: Stage): AsyncIterable<Measure> {
  const [script, replies] = await Promise.all([bundle(), recordReplies(stage)])
  const { page, context } = await stage.phone('web/agreement')
  // The script mounts its app on `#room` as soon as it runs, so the element must exist first.
  await page.setContent('<div id="frame"><div id="room"></div></div>')
  await page.addScriptTag({ content: script })
  const tools = await context.newCDPSession(page)
  const heap = async () => {
    await tools.send('HeapProfiler.collectGarbage')
    return (await tools.send('Runtime.getHeapUsage')).usedSize
  }

  /** Applies all replies of the game from its beginning. Returns the time for each, in ms. */
  const play = (page: Page) =>
    page.evaluate(async (texts) => {
      const times: number[] = []
      window.store.bench.playAgain()
      for (const text of texts) times.push(await window.store.bench.reply(text))
      return times
    }, replies)

  await play(page)
  await tools.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  // Other work on the machine only adds time, so the shortest of four runs counts for each reply.
  const runs = [await play(page), await play(page), await play(page), await play(page)]
  // Each run has one time per reply, in the same order: 9, 7, 12 and 8 ms for a reply count as 7.
  const changed = replies.map((_, index) => Math.min(...runs.map((times) => times[index])))
  yield {
    name: 'changed status reply, 95th percentile',
    value: quantile(changed, 0.95),
    limit: 16,
    unit: 'ms',
  }
  // Wait until the banners and sounds of the last phase have ended.
  await page.waitForTimeout(3000)
  const last = replies.at(-1)!
  // The 100 texts differ only in the server time, which rises by 1 from the recorded value.
  const polls = Array.from({ length: 100 }, (_, poll) =>
    last.replace(serverTime, (_, now) => `"serverTime":${Number(now) + poll}`),
  )
  const unchanged = await page.evaluate(async (texts) => {
    const { bench } = window.store
    // Applied before counting starts, so a render that this reply causes isn't counted.
    await bench.reply(texts[0])
    const before = bench.renders
    const times: number[] = []
    for (const text of texts) times.push(await bench.reply(text))
    return { times, renders: bench.renders - before }
  }, polls)
  yield {
    name: 'unchanged status reply, median',
    value: quantile(unchanged.times, 0.5),
    limit: 2,
    unit: 'ms',
  }
  // With a limit of 0, a single render fails. The empty unit keeps the runner from scaling the
  // limit.
  yield { name: 'renders of 100 unchanged replies', value: unchanged.renders, limit: 0, unit: '' }
  await tools.send('Emulation.setCPUThrottlingRate', { rate: 1 })

  const before = await heap()
  // Plays whole games only: with 300 replies, 2000 / 300 is 6.7, so 7 rounds apply 2100 replies.
  for (let round = 0; round < 2000 / replies.length; round++) await play(page)
  await page.evaluate(
    async (frames) => {
      for (const frame of frames) await window.store.bench.push(frame)
    },
    Array.from({ length: 500 }, (_, index) => gift(index + 1)),
  )
  const growth = (await heap()) - before
  await context.close()
  yield {
    name: 'heap after 2000 replies and 500 pushes',
    value: growth / megabyte,
    limit: 3,
    unit: 'MB',
  }
}
