/*
 * Plays three account stories in a browser against the local servers: editing a profile, teen
 * mode, and leaving by sign-out or deletion. All tests share one stage, but each signs in with its
 * own phone number, so that one story doesn't sign out the player of another. Besides what the
 * screen shows, they check which requests the app makes and what it leaves in `localStorage`. The
 * steps within a test build on each other, so their order matters.
 */
import type { Page } from 'playwright-core'
import { afterAll, expect, test } from 'vitest'
import { outbox } from '../sandbox/sms'
import { switches } from '../sandbox/switches'
import { lastCode, on, startStage, toasted } from './browser'

const stage = await startStage()
afterAll(() => stage.close())

/**
 * These pages repeat their name in the route: 'set' becomes `commonly/set/set`.
 */
const common = (page: Page, name: string) => on(page, `commonly/${name}/${name}`)
const storage = (page: Page) => page.evaluate(() => ({ ...localStorage }))

const openMe = async (page: Page) => {
  await page.locator('nav').getByText('我的').click()
  return on(page, 'tabbar/my/my')
}
const openSettings = async (page: Page) => {
  await (await openMe(page)).getByText('设置').click()
  return common(page, 'set')
}

/** Returns the paths of the requests that the app sends to the servers during a step. */
const requestsDuring = async (page: Page, step: () => Promise<unknown>) => {
  const made: string[] = []
  const note = (request: { url(): string }) => {
    // Keeps the path without its query: `/api/u/update?x=1` is noted as `u/update`. Requests
    // outside `api` and `im`, such as scripts and images, give no name and are skipped.
    const [, name] = /\/(?:api|im)\/([^?]+)/.exec(request.url()) ?? []
    if (name) made.push(name)
  }
  page.on('request', note)
  await step()
  page.off('request', note)
  return made
}

/** Checks that the sign-in page is open, and that the app no longer stores or uses the account. */
const expectSignedOut = async (page: Page) => {
  await page.waitForURL(/pages\/users\/login\/index/)
  const keys = Object.keys(await storage(page))
  expect(keys.filter((key) => /^(uid|userInfo|youngStatus|realNameStatus)$/.test(key))).toEqual([])
  // Four seconds give timers that still poll for the account a chance to show themselves. Only
  // `sys/report` may go on without one.
  const later = await requestsDuring(page, () => page.waitForTimeout(4000))
  expect(later.filter((name) => name !== 'sys/report')).toEqual([])
}

test('a player edits the profile, and is signed out by a sign-in on another phone', async () => {
  const page = await stage.player('13800000001')
  const me = await openMe(page)
  const profile = common(page, 'userInfo')
  // To change the birthday, the app sends the whole profile. So it must send nothing while the
  // profile hasn't loaded.
  switches.faults.push({ path: 'u/userlistaction', status: 503, times: 99 })
  await me.getByRole('button', { name: '编辑资料' }).click()
  const sentBeforeLoading = await requestsDuring(page, async () => {
    // The second tap of a double tap must not close the picker that the first one opened.
    await profile.getByText('生日').dblclick({ delay: 60 })
    await profile.getByText('确定').click()
    await profile.getByText('确定').waitFor({ state: 'hidden' })
    // Leaves time for a request that starts late: without the pause, its absence would prove
    // little.
    await page.waitForTimeout(500)
  })
  expect(sentBeforeLoading).not.toContain('u/update')
  // Drops what is left of the 99 faults, since the steps below need the servers to answer again.
  switches.faults.length = 0

  await profile.getByText('昵称').click()
  const editor = common(page, 'editUser')
  await editor.getByRole('textbox').fill('')
  await toasted(page, '请填写昵称', () => editor.getByText('确定').click())

  await editor.getByRole('textbox').fill('夜莺')
  const made = await requestsDuring(page, async () => {
    // Both taps of the double tap fall on the button, yet only one `u/update` may go out, as
    // checked below.
    await editor.getByText('确定').dblclick()
    await profile.getByText('夜莺').waitFor()
  })
  expect(made.filter((name) => name === 'u/update')).toHaveLength(1)
  await profile.getByRole('button', { name: '返回' }).click()
  // The new name must also have reached the page below, which was opened before the change.
  await me.getByRole('heading', { name: '夜莺' }).waitFor()

  // The message may appear before the other phone has signed in, so wait for both at once.
  const notice = page.getByText('您的账号已经在别的设备上登录').waitFor()
  await Promise.all([notice, stage.player('13800000001')])
  await expectSignedOut(page)
})

test('teen mode can be turned on and off with its password, which the phone never stores', async () => {
  const page = await stage.player('13800000002')
  await (await openSettings(page)).getByText('青少年模式').click()
  await page.getByText('开启青少年模式').click()

  const enter = async (name: string, password: string, action: string) => {
    const form = common(page, name)
    await form.getByLabel('密码').fill(password)
    await form.getByRole('button', { name: action }).click()
  }
  // Three digits are too few, so the first form refuses them and stays open for the right
  // password.
  await toasted(page, '密码错误', () => enter('setPW', '739', '下一步'))
  await enter('setPW', '7391', '下一步')
  await toasted(page, '密码错误，请重新输入密码', () => enter('confirmPW', '7390', '确定'))
  await enter('confirmPW', '7391', '确定')
  await page.getByText('青少年模式已开启').waitFor()
  // Searches all keys and values, so the password would be found under whatever name it was
  // stored.
  expect(JSON.stringify(await storage(page))).not.toContain('7391')

  await page.getByText('关闭青少年模式').click()
  await toasted(page, '密码错误', () => enter('closeTeenM', '0000', '确定'))
  // A wrong password must leave the mode on: `youngStatus` is '1' while it is on, and becomes '2'
  // only after the right one.
  expect(await storage(page)).toMatchObject({ youngStatus: '1' })
  await enter('closeTeenM', '7391', '确定')
  await page.getByText('青少年模式未开启').waitFor()
  expect(await storage(page)).toMatchObject({ youngStatus: '2' })
})

test('a player signs out, signs in again and deletes the account', async () => {
  const page = await stage.player('13800000003')
  const settings = await openSettings(page)
  const made = await requestsDuring(page, () =>
    toasted(page, '退出登录成功', () => settings.getByText('退出登录').dblclick()),
  )
  expect(made.filter((name) => name === 'sys/logout')).toHaveLength(1)
  await expectSignedOut(page)

  const again = await stage.player('13800000003')
  await (await openSettings(again)).getByText('注销账号').click()
  await again.getByRole('button', { name: '申请注销' }).click()
  const form = on(again, 'commonly/zhuxiao/yanzheng/yanzheng')
  const submit = () => form.getByRole('button', { name: '提交' }).click()
  // The form names one problem at a time, the checkbox before the reason, so each submit here gets
  // one step further.
  await toasted(again, '请勾选确认清空个人信息财产项', submit)
  await form.getByRole('checkbox').click()
  await toasted(again, '请填写注销理由,至少十个字', submit)
  // Exactly ten characters, the shortest reason that the message above allows.
  await form.getByLabel('注销理由').fill('我想休息很长一段时间')
  await form.getByPlaceholder('请输入手机号').fill('13800000003')
  // The outbox may already hold a message. Wait until another one stands first, or `lastCode()`
  // could return an old code.
  const earlier = outbox[0]
  await form.getByText('获取验证码').click()
  await expect.poll(() => outbox[0]).not.toBe(earlier)
  // A wrong code must not use up the form: the same page then accepts the right one.
  await form.getByPlaceholder('请输入验证码').fill('no')
  await toasted(again, '验证码错误', submit)
  await form.getByPlaceholder('请输入验证码').fill(lastCode())
  await toasted(again, '注销成功', submit)
  await expectSignedOut(again)
})
