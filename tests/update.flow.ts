/*
 * Tests how the app updates itself on Android: the sandbox announces a version with a link to a
 * file, and the app must report the outcome and load again, whether the installation succeeds or
 * fails.
 */
import { afterAll, afterEach, expect, test } from 'vitest'
import { startStage } from './browser'

const stage = await startStage()
afterEach(() => stage.sandbox.control.reset())
afterAll(() => stage.close())

test.each([
  ['a signed patch', 'update/1.0.1.wgt', '应用资源更新完成！'],
  ['an older patch', 'update/1.0.0.wgt', '安装失败[signature]：'],
  ['an unsigned patch', 'gift/rose.png', '安装失败[signature]：'],
])('the app reports whether it has installed %s, and then restarts', async (_, file, outcome) => {
  const { control, url } = stage.sandbox
  control.version({ androidVersion: '1.0.1', AndroidWgtLink: `${url}content/${file}` })
  const { page } = await stage.phone('?platform=android#/pages/users/login/index')
  await page.getByText('知道了').click()
  await page.getByText('版本更新').waitFor()
  await page.getByText(outcome).waitFor({ timeout: 60_000 })
  await page.getByText('版本更新').waitFor({ state: 'detached' })

  // Withdraw the announced version before the restart, or the app could find the same update
  // again.
  control.reset()
  // Listen before the tap, or the `load` event could be missed.
  const restarted = page.waitForEvent('load')
  await page.getByRole('button', { name: '确定' }).click()
  await restarted
  expect(await page.evaluate(() => localStorage.getItem('updateLock'))).toBe('false')
})
