import { readFile } from 'node:fs/promises'
import { afterAll, expect, test } from 'vitest'
import type { BrowserContext, Page } from 'playwright-core'
import { addRobots, enterTestRoom, lastCode, on, signIn, startStage } from './browser'

const stage = await startStage()
afterAll(() => stage.close())

test('a reload opens the same page, and going back leaves the app only from the home tab', async () => {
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
  // After "back" has closed the page, the app goes forward to its newest history entry, so that the
  // next "back" doesn't leave the app. It can't add an entry instead: that would need a tap.
  await expect.poll(() => page.evaluate(() => history.state.below)).toBe(1)
  await page.evaluate(() => void (location.hash = '#/nowhere?id=%E0%A4%A'))
  await at('tabbar/index')
})

/**
 * Returns a function that presses the back button of a mouse, which doesn't count as a tap. Without
 * a tap, browsers skip the history entries that a page has added. Keys and navigation by Playwright
 * would count as taps.
 */
const backButton = async (page: Page) => {
  const tools = await page.context().newCDPSession(page)
  const place = async () => (await tools.send('Page.getNavigationHistory')).currentIndex
  /**
   * Presses the button, and waits until the browser is at history entry `end`: 0 = the page before
   * the app, 4 = the app's highest entry, to which the app returns after going back. Without the
   * wait, quick presses on a slow machine would leave the app.
   */
  return async (end = 4) => {
    await Promise.all([
      page.waitForEvent('framenavigated'),
      tools.send('Input.dispatchMouseEvent', { type: 'mouseReleased', button: 'back', x: 0, y: 0 }),
    ])
    await expect.poll(place).toBe(end)
  }
}

test('even without taps, the back button goes through all pages, but not out of a game', async () => {
  const page = await stage.player('13800000010')
  const press = await backButton(page)
  await page.getByRole('button', { name: '我的' }).click()
  await page.getByText('设置', { exact: true }).click()
  await page.getByText('联系我们').click()
  await page.waitForURL(/contactus/)
  await press()
  await page.waitForURL(/commonly\/set/)
  await press()
  await page.waitForURL(/tabbar\/my/)
  await press(0)

  await page.goForward()
  await page.getByRole('button', { name: '游戏', exact: true }).click()
  const room = await enterTestRoom(page)
  await addRobots(page, room, 4)
  await room.getByRole('button', { name: '开始' }).click()
  await room.getByText(/^倒计时/).waitFor()
  for (let i = 0; i < 5; i++) await press()
  await room.getByText(/^倒计时/).waitFor()
})

const hide = (page: Page, isHidden = true) =>
  page.evaluate((hidden) => {
    const state = hidden ? 'hidden' : 'visible'
    Object.defineProperty(document, 'visibilityState', { value: state, configurable: true })
    Object.defineProperty(document, 'hidden', { value: hidden, configurable: true })
    document.dispatchEvent(new Event('visibilitychange'))
  }, isHidden)

/** Hides the page for a moment, as if the player looked at another app. */
const switchAppsBriefly = async (page: Page) => {
  await hide(page)
  await hide(page, false)
}

test('an invitation opens its room as soon as the new player may enter', async () => {
  const { page } = await stage.phone('?roomId=8264&t=1')
  await signIn(page, '13900030001')
  await page.getByText('完善信息').waitFor()
  await switchAppsBriefly(page)
  await page.reload()
  await page.locator('.submit').click()
  await page.getByText('知道了').click()
  const check = page.getByRole('dialog', { name: '实名认证' })
  await check.getByLabel('姓名').fill('小明')
  await check.getByLabel('身份证号').fill('110101199003070013')
  await check.getByRole('button', { name: '确定' }).click()
  await page.waitForURL(/affair\/game\/game\?.*zId=8264/)
})

test('a link to account settings opens the sign-in page first', async () => {
  const { page } = await stage.phone('#/pages/commonly/set/set')
  await page.getByPlaceholder('请输入手机号').waitFor()
  expect(page.url()).toMatch(/login\/index$/)
})

test('a link can’t bind another account, show a website in the app, or open a private chat', async () => {
  const bind = '#/pages/users/login/getPhone?wechatCode=stranger&type=qq&needReg=0'
  const { page: guest } = await stage.phone(bind)
  await guest.getByText('欢迎登录').waitFor()
  const page = await stage.player('13800000008')
  const { url } = stage.sandbox
  const show = `#/pages/activity/activityWeb/activityWeb?url=${encodeURIComponent(url)}web/newbie`
  await page.evaluate((link) => void (location.hash = link), show)
  await page.getByText('打不开这个网页').waitFor()
  await page.goBack()

  // Send the click directly: the banners move by themselves, so the button may be out of view.
  await page.locator('.swiper button').nth(5).dispatchEvent('click')
  const shown = page.frameLocator('iframe').getByText('新手礼包').first()
  await shown.waitFor()
  expect(page.url()).toMatch(/activityWeb$/)
  await page.reload()
  await shown.waitFor()
  await page.goBack()
  await page.waitForURL(/tabbar\/index/)

  const talk = await page.context().newPage()
  const person = JSON.stringify({ receiver_id: 100002, talk_type: 1, name: '客服' })
  await talk.goto(`${url}#/pages/affair/chatDetail/chatDetail?userInfo=${person}`)
  await talk.waitForURL(/tabbar\/index/)
})

test('with the headers from OPERATING.md, the app needs https and can’t be framed by other sites', async () => {
  const guide = await readFile('OPERATING.md', 'utf8')
  const named = guide.matchAll(/add_header (\S+) "?(.+?)"?(?: always)?;$/gm)
  const headers = Object.fromEntries([...named].map(([, name, value]) => [name, value]))
  expect(headers['Strict-Transport-Security']).toMatch(/^max-age=\d{8}/)

  const { page } = await stage.phone('web/newbie')
  await page.route(stage.sandbox.url, async (route) => {
    const response = await route.fetch()
    await route.fulfill({ response, headers: { ...response.headers(), ...headers } })
  })
  await page.setContent('<iframe src="/"></iframe>')
  await expect.poll(() => page.frames()[1].url()).toMatch(/^chrome-error:/)
})

/**
 * Starts the app as its Android package does. A link arrives as an event, as when Android restarts
 * an app that it has ended in the background.
 */
const openPhoneApp = async (context: BrowserContext, url = '') => {
  const page = await context.newPage()
  page.setDefaultTimeout(40_000)
  await page.addInitScript((url) => {
    // Delay of the phone's replies, in ms: the rest of the app may have started before they arrive.
    const pause = 300
    const listen = (event: string, callback: (state: object) => void) => {
      if (event === 'appUrlOpen' && url) setTimeout(() => callback({ url }), pause)
      if (event !== 'appStateChange') return
      const reportState = () => callback({ isActive: !document.hidden })
      document.addEventListener('visibilitychange', reportState)
    }
    const methods = { getLaunchUrl: 'promise', addListener: 'callback' }
    const headers = Object.entries(methods).map(([name, rtype]) => ({ name, rtype }))
    Object.assign(window, {
      CapacitorCustomPlatform: { name: 'android' },
      Capacitor: {
        PluginHeaders: [{ name: 'App', methods: headers }],
        nativePromise: () => new Promise((resolve) => setTimeout(resolve, pause)),
        nativeCallback: async (
          _plugin: string,
          _method: string,
          { eventName }: { eventName: string },
          callback: (state: object) => void,
        ) => listen(eventName, callback),
      },
    })
  }, url)
  await page.goto(stage.sandbox.url)
  return page
}

/** Ends the app as Android does when memory is low: while the player looks at another app. */
const endInBackground = async (page: Page) => {
  await hide(page)
  await page.close()
}

test('after Android has ended the app, the link, the sign-in and the room are restored', async () => {
  const { context } = await stage.phone('outbox')
  const signInPage = await openPhoneApp(context, 'com.morvanti.app://?roomId=8264&t=1')
  await signInPage.getByText('知道了').click()
  await signInPage.getByRole('checkbox').click()
  await signInPage.getByPlaceholder('请输入手机号').fill('13800000004')
  await signInPage.getByRole('button', { name: '获取验证码' }).click()
  await signInPage.getByLabel('验证码').waitFor()
  await endInBackground(signInPage)

  const page = await openPhoneApp(context)
  await page.getByText('13800000004').waitFor()
  await page.getByLabel('验证码').fill(lastCode())
  await on(page, 'affair/game/game').waitFor()
  await endInBackground(page)

  const back = await openPhoneApp(context)
  await on(back, 'affair/game/game').waitFor()
})
