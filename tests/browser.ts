import {
  type Browser,
  type BrowserContext,
  type BrowserContextOptions,
  type Locator,
  type Page,
  chromium,
} from 'playwright-core'
import { type Sandbox, startSandbox } from '../sandbox/server'
import { outbox } from '../sandbox/sms'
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

/** Signs in by phone number. Only for new phones: their sign-in page shows a notice first. */
export const signIn = async (page: Page, phone: string) => {
  await page.getByText('知道了').click()
  await page.getByRole('checkbox').click()
  await page.getByPlaceholder('请输入手机号').fill(phone)
  await page.getByRole('button', { name: '获取验证码' }).click()
  const code = page.getByLabel('验证码')
  await code.waitFor()
  await code.fill(lastCode())
}

/** Returns the sign-in code in the newest text message. */
export const lastCode = () => /\d{4}/.exec(outbox[0].text)![0]

/** Finds a page of the app by its path: the previous page may still be in the document. */
export const on = (page: Page, route: string) => page.locator(`[data-route="pages/${route}"]`)

/** Returns a value from the storage of the app; "" if there is none. */
export const stored = (page: Page, key: string) =>
  page.evaluate((name) => JSON.parse(localStorage.getItem(name) ?? '""'), key)

/** Runs a step, and at the same time waits for its toast, which may close soon. */
export const toasted = (page: Page, text: string, step: () => Promise<unknown>) =>
  Promise.all([page.getByText(text, { exact: true }).last().waitFor(), step()])

/** Taps a control that may disappear at any moment. */
export const tapIfVisible = async (control: Locator) => {
  if (await control.isVisible()) await control.click({ timeout: 1000 }).catch(() => {})
}

/** Enters a room by its number, starting from the home tab. */
export const enterRoom = async (page: Page, zId: string) => {
  await page.getByRole('button', { name: '搜索房间' }).click()
  const keypad = page.getByRole('dialog', { name: '搜索房间' })
  await keypad.waitFor()
  // The app ignores quick taps after the one that opened the dialog.
  await page.waitForTimeout(500)
  for (const digit of zId) await keypad.getByRole('button', { name: digit, exact: true }).click()
  await keypad.getByRole('button', { name: '加入房间' }).click()
}

/** Enters the test room from the home tab, and returns the room's page. */
export const enterTestRoom = async (page: Page) => {
  await enterRoom(page, '8264')
  return on(page, 'affair/game/game')
}

export const addRobots = async (page: Page, room: Locator, count: number) => {
  await room.getByText('测试').click()
  for (let i = 0; i < count; i++) await room.getByText('添加机器人').click()
  await page.mouse.click(195, 100)
  await room.locator('.seats .avatar').nth(count).waitFor()
}

export interface Phone {
  readonly page: Page
  readonly context: BrowserContext
}

const handheld: BrowserContextOptions = {
  viewport: { width: 390, height: 844 },
  hasTouch: true,
  isMobile: true,
}

/** The window of a desktop browser, with a mouse and a keyboard. */
export const desktop: BrowserContextOptions = { viewport: { width: 1280, height: 800 } }

/** Starts the local servers with the production build, and a browser that simulates phones. */
export const startStage = async () => {
  const sandbox: Sandbox = await startSandbox({ app: 'built' })
  const browser: Browser = await chromium.launch({ executablePath: findBrowser(), args: flags })
  /** Opens the app on a new phone, which shares no data with the others. */
  const phone = async (path = '', device = handheld): Promise<Phone> => {
    const context = await browser.newContext({
      ...device,
      locale: 'zh-CN',
      permissions: ['microphone'],
    })
    const page = await context.newPage()
    page.setDefaultTimeout(40_000)
    await page.goto(sandbox.url + path)
    return { page, context }
  }
  return {
    sandbox,
    phone,
    /** Signs in a demo player by phone number on a new phone, and closes the home tab's notice. */
    async player(number: string, device = handheld): Promise<Page> {
      const { page } = await phone('#/pages/users/login/index', device)
      await signIn(page, number)
      await page.waitForURL(/pages\/tabbar\/index/)
      // Select by role: the closing sign-in page has a hidden card with the same text.
      await page.getByRole('button', { name: '知道了' }).click()
      return page
    },
    async close() {
      await browser.close()
      await sandbox.close()
    },
  }
}
