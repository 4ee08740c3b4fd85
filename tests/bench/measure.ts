import type { CDPSession } from 'playwright-core'
import type { startStage } from '../browser'

export type Stage = Awaited<ReturnType<typeof startStage>>

export interface Measure {
  readonly name: string
  readonly value: number
  readonly limit: number
  readonly unit: string
}

/** A benchmark: yields each result as soon as it is known. */
export type Bench = (stage: Stage) => AsyncIterable<Measure>

export const median = (values: readonly number[]) =>
  [...values].sort((a, b) => a - b)[Math.floor(values.length / 2)]

export const slowDown = (tools: CDPSession) =>
  tools.send('Emulation.setCPUThrottlingRate', { rate: 4 })

/** Time for building the probe's list on the machine for which the limits were set, in ms. */
const usualProbeTime = 60

/**
 * Measures the machine's speed every second: a slowed-down page builds a list. Resolves with a
 * function that returns a factor for the time limits, e.g. 2 if the machine is now half as fast as
 * usual. The factor is at least 1: a faster machine gets the same limits.
 */
export const startSpeedProbe = async ({ phone }: Stage) => {
  const { page, context } = await phone('web/agreement')
  await page.setContent('<ul></ul>')
  await slowDown(await context.newCDPSession(page))
  await page.evaluate(() => {
    const times: number[] = []
    const reply = JSON.stringify(
      Array.from({ length: 500 }, (_, id) => ({ id, text: `row ${id}` })),
    )
    setInterval(() => {
      const start = performance.now()
      const list = document.querySelector('ul')!
      list.replaceChildren()
      for (const { id, text } of JSON.parse(reply) as { id: number; text: string }[]) {
        const row = document.createElement('li')
        row.id = `${id}`
        row.textContent = text
        list.append(row)
      }
      list.getBoundingClientRect()
      times.push(performance.now() - start)
    }, 1000)
    Object.assign(window, { times })
  })
  let last = 1
  return async () => {
    const times = await page.evaluate(() =>
      (window as unknown as { times: number[] }).times.splice(0),
    )
    if (times.length) last = Math.max(1, median(times) / usualProbeTime)
    return last
  }
}
