import { afterAll, expect, test } from 'vitest'
import type { Page } from 'playwright-core'
import { signIn, startStage } from './browser'

const stage = await startStage()
afterAll(() => stage.close())

test('the address leads back to a page, and "back" leads through the app', async () => {
  const page = await stage.player('13800000009')
  const at = (route: string) => page.waitForURL(new RegExp(`#/pages/${route}`))

  await page.getByRole('button', { name: '我的' }).click()
  await page.getByText('设置', { exact: true }).click()
  await at('commonly/set')
  await page.reload()
  await page.getByText('退出登录').waitFor()
  await page.goBack()
  await at('tabbar/index')
  await page.goBack()
  await page.waitForURL('about:blank')
  await page.goForward()
  await at('tabbar/index')

  await page.evaluate(() => void (location.hash = '#/pages/commonly/medal/medal'))
  await page.getByText('已点亮勋章').waitFor()
  await page.goBack()
  await at('tabbar/index')
  await page.evaluate(() => void (location.hash = '#/nowhere?id=%E0%A4%A'))
  await at('tabbar/index')
})

/** The player looks at another app for a moment. */
const lookAway = (page: Page) =>
  page.evaluate(() => {
    for (const state of ['hidden', 'visible']) {
      Object.defineProperty(document, 'visibilityState', { value: state, configurable: true })
      Object.defineProperty(document, 'hidden', { value: state === 'hidden', configurable: true })
      document.dispatchEvent(new Event('visibilitychange'))
    }
  })

test('an invitation takes a new player into its room once he may enter', async () => {
  const { page } = await stage.phone('?roomId=8264&t=1')
  await signIn(page, '13900030001')
  await page.getByText('完善信息').waitFor()
  await lookAway(page)
  await page.reload()
  await page.locator('.submit').click()
  await page.getByText('知道了').click()
  const check = page.getByRole('dialog', { name: '实名认证' })
  await check.getByLabel('姓名').fill('小明')
  await check.getByLabel('身份证号').fill('110101199003070013')
  await check.getByRole('button', { name: '确定' }).click()
  await page.waitForURL(/affair\/game\/game\?.*zId=8264/)
})

test('a link to an account leads to the sign-in page first', async () => {
  const { page } = await stage.phone('#/pages/commonly/set/set')
  await page.getByPlaceholder('请输入手机号').waitFor()
  expect(page.url()).toMatch(/login\/index$/)
})
