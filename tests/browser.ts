import { type Browser, type BrowserContext, type Page, chromium } from 'playwright-core'
import { type Sandbox, startSandbox } from '../sandbox/server'
import { findBrowser } from './findBrowser'

const flags = [
  '--disable-background-networking',
  '--disable-component-update',
  '--disable-sync',
  '--no-first-run',
  '--autoplay-policy=no-user-gesture-required',
  '--use-fake-device-for-media-stream',
  '--use-fake-ui-for-media-stream',
]

export interface Phone {
  readonly page: Page
  readonly context: BrowserContext
}

/** The local servers with the production build, and phones to use it on. */
export const startStage = async () => {
  const sandbox: Sandbox = await startSandbox({ app: 'built' })
  const browser: Browser = await chromium.launch({ executablePath: findBrowser(), args: flags })
  return {
    sandbox,
    /** A phone of its own: nothing is shared with the others. */
    async phone(path = ''): Promise<Phone> {
      const context = await browser.newContext({
        viewport: { width: 390, height: 844 },
        hasTouch: true,
        isMobile: true,
        locale: 'zh-CN',
        permissions: ['microphone'],
      })
      const page = await context.newPage()
      page.setDefaultTimeout(15_000)
      await page.goto(sandbox.url + path)
      return { page, context }
    },
    async close() {
      await browser.close()
      await sandbox.close()
    },
  }
}
