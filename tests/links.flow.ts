import { afterAll, beforeAll, expect, test } from 'vitest'
import { startStage } from './browser'

let stage: Awaited<ReturnType<typeof startStage>>
beforeAll(async () => void (stage = await startStage()))
afterAll(() => stage?.close())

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

  await page.evaluate(() => void (location.hash = '#/pages/commonly/medal/medal'))
  await page.getByText('已点亮勋章').waitFor()
  await page.goBack()
  await at('tabbar/index')
  await page.evaluate(() => void (location.hash = '#/nowhere?id=%E0%A4%A'))
  await at('tabbar/index')
})

test('a link to an account leads to the sign-in page first', async () => {
  const { page } = await stage.phone('#/pages/commonly/set/set')
  await page.getByPlaceholder('请输入手机号').waitFor()
  expect(page.url()).toMatch(/login\/index$/)
})
