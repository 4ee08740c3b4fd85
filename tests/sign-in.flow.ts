/*
 * Plays four sign-in journeys in a browser: by phone number, after a mistyped number, with WeChat,
 * and with a reply that gets lost. The tests share one stage but open a phone each. They read the
 * codes from the sandbox's SMS outbox and make requests slow or fail through its switches. Both
 * are shared by the whole run, so each test needs phone numbers that no other test uses, and has
 * to undo a lasting switch.
 */
import { readFile } from 'node:fs/promises'
import type { Page } from 'playwright-core'
import { afterAll, expect, test } from 'vitest'
import { outbox } from '../sandbox/sms'
import { switches } from '../sandbox/switches'
import { lastCode, on, startStage, stored, toasted } from './browser'

const stage = await startStage()
afterAll(() => stage.close())

/**
 * Opens the login page on a new phone and closes the dialog that greets the player, so that tests
 * can use the form at once.
 */
const signInPage = async () => {
  const { page } = await stage.phone('#/pages/users/login/index')
  await page.getByText('知道了').click()
  return page
}

/**
 * Works for both pages with a phone number field, `index` and `getPhone`, and ends on the code
 * page. The double tap must send only one SMS. The number must not have been used before, since
 * earlier messages to it count too.
 */
const askForCode = async (page: Page, route: string, phone: string) => {
  await on(page, `users/login/${route}`).getByPlaceholder('请输入手机号').fill(phone)
  await on(page, `users/login/${route}`).getByRole('button', { name: '获取验证码' }).dblclick()
  await page.getByText('输入4位验证码').waitFor()
  expect(outbox.filter(({ to }) => to.endsWith(phone))).toHaveLength(1)
}

test('a new player signs in by phone number, fills in the profile and gets to the home tab', async () => {
  const page = await signInPage()
  // Start listening before signing in: an event that fires before `waitForEvent` is called would
  // be missed. It is awaited further down.
  const connected = page.waitForEvent('websocket')
  await page.getByRole('checkbox').click()
  await askForCode(page, 'index', '13900010001')

  const code = page.getByLabel('验证码')
  // Must differ from the real code: for 4821 this gives 0000, and for 0000 it gives 1111.
  const wrong = lastCode() === '0000' ? '1111' : '0000'
  await toasted(page, '验证码错误', () => code.fill(wrong))
  expect(await code.inputValue()).toBe(wrong)
  // The rejected digits are still in the field and nothing deletes them, so the code typed after
  // them must count as a new one.
  await code.press('End')
  await code.pressSequentially(lastCode())

  await page.getByText('完善信息').waitFor()
  await connected
  await page.getByRole('textbox', { name: '昵称' }).fill('小明')
  await page.getByRole('button', { name: '女', exact: true }).click()
  await page.getByRole('button', { name: '更换头像' }).click()
  const chooser = page.waitForEvent('filechooser')
  await page.getByText('从相册选择').click()
  // Pass the contents: without a UTF-8 locale, the browser can't open paths with Chinese names.
  const buffer = await readFile('public/static/logo.png')
  await (await chooser).setFiles({ name: 'logo.png', mimeType: 'image/png', buffer })
  await page.locator('.vue-advanced-cropper__image').waitFor()
  await page.getByRole('dialog').getByRole('button', { name: '确定' }).click()
  await page.locator('.portrait img[src*="/storage/"]').waitFor()
  await page.locator('.submit').click()

  await page.waitForURL(/pages\/tabbar\/index/)
  const { userBase } = await stored(page, 'userInfo')
  expect(userBase).toMatchObject({ nickName: '小明', sex: 2 })
  expect(userBase.cdnPortraitUrl).toContain('/storage/')

  // The second tap of a double tap must not close the dialog that opens next.
  await page.getByText('知道了').dblclick({ delay: 80 })
  await page.getByText('跳过').click()
  expect(page.url()).toMatch(/tabbar\/index\/index$/)
})

test('a wrong phone number can be corrected at once', async () => {
  const page = await signInPage()
  const phone = on(page, 'users/login/index').getByPlaceholder('请输入手机号')
  const ask = on(page, 'users/login/index').getByRole('button', { name: '获取验证码' })
  const consent = on(page, 'users/login/index').getByRole('checkbox')
  // The number is too short and consent is still missing: the page asks for consent first, and
  // complains about the number only after that.
  await phone.fill('1390001')
  await ask.click()
  // The new dialog gets the focus, so that screen readers announce it.
  await page.locator('[role=dialog][aria-label=请同意以下条款]:focus').waitFor()
  const agree = page.getByRole('button', { name: '同意并继续' })
  await toasted(page, '请输入正确的手机号', () => agree.click())
  await consent.click()
  // The last number comes twice: asking again must lead to the code page, but the outbox must
  // still hold one message for it.
  for (const number of ['13900010004', '13900010005', '13900010005']) {
    await phone.fill(number)
    await phone.press('Enter')
    await page.getByText(`验证码已经发送至${number}`).waitFor()
    expect(outbox.filter(({ to }) => to.endsWith(number))).toHaveLength(1)
    await page.getByRole('button', { name: '返回' }).click()
    await consent.click()
  }
})

test('the first sign-in with WeChat needs a phone number, the next one does not', async () => {
  const page = await signInPage()
  const wechat = page.getByRole('button', { name: '微信' })
  await toasted(page, '请先同意用户协议', () => wechat.click())
  await page.getByRole('checkbox').click()
  await wechat.click()
  await page.getByText('取消').click()
  await wechat.click()
  await page.getByText('允许').click()

  await page.getByText('为了您的账号安全请绑定手机号').waitFor()
  // WeChat's permission alone doesn't sign the player in: there is no user ID until a phone number
  // is bound.
  expect(await stored(page, 'uid')).toBe('')
  expect(page.url()).toMatch(/getPhone$/)
  await page.reload()
  const binding = on(page, 'users/login/getPhone')
  await binding.getByPlaceholder('请输入手机号').fill('1390001')
  const ask = binding.getByRole('button', { name: '获取验证码' })
  await toasted(page, '您输入的手机号格式不正确', () => ask.click())
  const connected = page.waitForEvent('websocket')
  await askForCode(page, 'getPhone', '13900010002')
  const codePage = on(page, 'users/login/authCode')
  await codePage.getByRole('button', { name: '返回' }).click()
  // Wait until the old code page is gone, or the wait after the next tap could find that one.
  await codePage.waitFor({ state: 'detached' })
  await binding.getByRole('button', { name: /秒后可重新发送/ }).click()
  await codePage.waitFor()
  await page.reload()
  await page.getByLabel('验证码').fill(lastCode())
  await page.getByText('完善信息').waitFor()
  await connected
  await page.locator('.submit').click()
  await page.waitForURL(/pages\/tabbar\/index/)

  await page.evaluate(() => localStorage.removeItem('uid'))
  // The question mark adds a query: if only the part after the # changed, the browser would keep
  // the running app instead of loading it again.
  await page.goto(`${stage.sandbox.url}?#/pages/users/login/index`)
  await page.getByRole('checkbox').click()
  await wechat.click()
  await page.getByText('允许').click()
  await page.waitForURL(/pages\/tabbar\/index/)
  expect((await stored(page, 'userInfo')).userBase.nickName).not.toBe('')
})

test('if the reply to a sign-in is lost, a message appears, and the code can be used again', async () => {
  const page = await signInPage()
  await page.getByRole('checkbox').click()
  await askForCode(page, 'index', '13900010003')
  // Delay the reply: the test looks for the toast 登录中... only twice a second, and could miss it.
  switches.latency.push({ path: 'sys/login', ms: 2000 })
  // Only one request fails, so the second attempt below gets through without a change here.
  switches.faults.push({ path: 'sys/login', status: 503, times: 1, isAfter: true })
  const code = page.getByLabel('验证码')
  // One input causes both toasts, so the inner call, which enters the code, is the action of the
  // outer one.
  await toasted(page, '网络状况不佳，请检查后重试', () =>
    toasted(page, '登录中...', () => code.fill(lastCode())),
  )
  expect(await stored(page, 'uid')).toBe('')
  expect(await code.inputValue()).toHaveLength(4)
  switches.latency.length = 0
  await code.press('End')
  await code.press('Backspace')
  // Completes the code again: 4821 became 482, and typing the 1 must be enough to repeat the
  // sign-in.
  await code.pressSequentially(lastCode().slice(3))
  await page.getByText('完善信息').waitFor()
})
