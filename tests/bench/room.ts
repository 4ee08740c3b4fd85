import type { Page } from 'playwright-core'
import type { startStage } from '../browser'
import { median, slowDown } from './app'
import type { Measure } from './store'

type Stage = Awaited<ReturnType<typeof startStage>>

const seat = '[data-route="pages/affair/game/game"] .seats > *'
const hour = 60 * 60 * 1000

/** Notes for every status reply how long it took until the screen showed it. */
const watchReplies = () => {
  const times: number[] = []
  const readText = Response.prototype.text
  Response.prototype.text = async function () {
    const text = await readText.call(this)
    if (this.url.includes('/game/status')) {
      const start = performance.now()
      requestAnimationFrame(() => setTimeout(() => times.push(performance.now() - start)))
    }
    return text
  }
  Object.assign(window, { replyTimes: times })
}

/** Lets an hour pass in a minute and a half: what repeats, repeats more often. */
const hurry = 40

const hurryIntervals = (factor: number) => {
  const start = setInterval
  Object.assign(window, {
    setInterval: (action: () => void, ms: number) =>
      start(action, 'hurried' in window ? ms / factor : ms),
  })
}

const enterRoom = async (page: Page, room: string) => {
  const card = page.getByRole('button', { name: room }).first()
  await card.waitFor()
  const start = Date.now()
  await card.click()
  await page.waitForSelector(seat)
  return Date.now() - start
}

const leaveRoom = async (page: Page) => {
  await page.getByLabel('返回').last().click()
  await page.waitForSelector(seat, { state: 'detached' })
}

/** What a running game of ten costs on a slow phone. */
export const benchRoom = async (stage: Stage): Promise<readonly Measure[]> => {
  const page = await stage.player('13800000003')
  await page.getByText('加载资源').waitFor({ state: 'detached' })
  const tools = await page.context().newCDPSession(page)
  // tsx names functions through a helper that a page doesn't have.
  await page.addInitScript('globalThis.__name = (value) => value')
  await page.addInitScript(hurryIntervals, hurry)
  await page.reload()

  await slowDown(tools)
  const entries: number[] = []
  for (let run = 0; run < 3; run++) {
    entries.push(await enterRoom(page, '房间 1002'))
    await page.waitForTimeout(1000)
    await leaveRoom(page)
  }
  await enterRoom(page, '房间 1002')
  await page.waitForTimeout(1000)
  await page.evaluate(watchReplies)
  stage.sandbox.control.clock({ speed: '3' })
  await page.waitForTimeout(60_000)
  stage.sandbox.control.reset()
  const replies = await page.evaluate(() =>
    (window as unknown as { replyTimes: number[] }).replyTimes.sort((a, b) => a - b),
  )
  await leaveRoom(page)
  await tools.send('Emulation.setCPUThrottlingRate', { rate: 1 })

  const heap = async () => {
    await tools.send('HeapProfiler.collectGarbage')
    return (await tools.send('Runtime.getHeapUsage')).usedSize
  }
  await page.evaluate(() => Object.assign(window, { hurried: true }))
  stage.sandbox.control.clock({ speed: `${hurry}` })
  await enterRoom(page, '房间 1002')
  await page.waitForTimeout(hour / hurry / 10)
  const before = await heap()
  await page.waitForTimeout(hour / hurry)
  const growth = (await heap()) - before
  stage.sandbox.control.reset()
  await page.context().close()

  return [
    { name: 'from the lobby to the first seats', value: median(entries), limit: 400, unit: 'ms' },
    {
      name: 'status reply to painted screen, 95th percentile',
      value: replies[Math.floor(replies.length * 0.95)],
      limit: 50,
      unit: 'ms',
    },
    { name: 'heap after an hour of polling', value: growth / 1024 / 1024, limit: 5, unit: 'MB' },
  ]
}
