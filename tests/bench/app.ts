import type { Page } from 'playwright-core'
import { type Measure, median, slowDown, type Stage } from './measure'

const home = '[data-route="pages/tabbar/index/index"]'

/** Resolves when the app's first downloads are over: they would slow down measurements. */
export const filesLoaded = async (page: Page) => {
  let lastLoadedAt = Date.now()
  page.on('requestfinished', (request) => {
    if (request.url().includes('/content/')) lastLoadedAt = Date.now()
  })
  while (Date.now() - lastLoadedAt < 1000) await page.waitForTimeout(200)
}

/** Returns the time from a tap until the screen shows an element, in ms. */
export const untilPainted = (page: Page, selector: string, tap: () => Promise<unknown>) => {
  const painted = page.evaluate(
    (selector) =>
      new Promise<number>((resolve) => {
        let start = 0
        addEventListener('click', ({ timeStamp }) => (start = timeStamp), {
          capture: true,
          once: true,
        })
        // Don't request frames while waiting: each would cost the page time.
        new MutationObserver((_, observer) => {
          if (!document.querySelector(selector)) return
          observer.disconnect()
          requestAnimationFrame(() => setTimeout(() => resolve(performance.now() - start)))
        }).observe(document, { childList: true, subtree: true })
      }),
    selector,
  )
  return Promise.all([painted, tap()]).then(([time]) => time)
}

/** Time until the first button accepts taps, in ms, and size of the scripts loaded until then. */
interface FirstButton {
  readonly time: number
  readonly bytes: number
}

/** Measures the start of the home tab (time and size of its code), and the opening of a page. */
export async function* benchApp(stage: Stage): AsyncIterable<Measure> {
  const page = await stage.player('13800000002')
  await filesLoaded(page)
  const tools = await page.context().newCDPSession(page)
  await slowDown(tools)
  // Define the helper function `__name`: tsx adds calls of it to the code that runs in the page.
  await page.addInitScript('globalThis.__name = (value) => value')

  await page.addInitScript((home) => {
    const first = new Promise<FirstButton>((resolve) => {
      new MutationObserver((_, observer) => {
        if (!document.querySelector(`${home} button`)) return
        observer.disconnect()
        const loaded = performance.getEntriesByType('resource') as PerformanceResourceTiming[]
        const bytes = loaded
          .filter(({ name }) => name.endsWith('.js'))
          .reduce((sum, { encodedBodySize }) => sum + encodedBodySize, 0)
        // Measure the time after this frame: before that, the app couldn't react to a tap.
        requestAnimationFrame(() => setTimeout(() => resolve({ time: performance.now(), bytes })))
      }).observe(document, { childList: true, subtree: true })
    })
    Object.assign(window, { first })
  }, home)

  const times: number[] = []
  let scripts = 0
  for (let run = 0; run < 5; run++) {
    await tools.send('Network.clearBrowserCache')
    await page.goto('about:blank')
    await page.goto(stage.sandbox.url)
    const first = await page.evaluate(
      () => (window as unknown as { first: Promise<FirstButton> }).first,
    )
    times.push(first.time)
    scripts = first.bytes
  }
  yield { name: 'home tab usable, median', value: median(times), limit: 1000, unit: 'ms' }
  yield { name: 'JavaScript before it, compressed', value: scripts / 1000, limit: 90, unit: 'kB' }

  await page.getByText('我的', { exact: true }).click()
  const settings = page.getByText('设置', { exact: true })
  await settings.waitFor()
  const open = () =>
    untilPainted(page, '[data-route="pages/commonly/set/set"] button', () => settings.click())
  const opened: number[] = []
  for (let run = 0; run < 5; run++) {
    opened.push(await open())
    await page.getByLabel('返回').click()
    await page.waitForTimeout(500)
  }
  await page.context().close()
  yield { name: 'page opened from a tab', value: median(opened), limit: 100, unit: 'ms' }
}
