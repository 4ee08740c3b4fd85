import { afterAll, afterEach, expect, test } from 'vitest'
import { enterTestRoom, on, startStage, stored } from './browser'

const stage = await startStage()
const { control, url } = stage.sandbox
afterEach(() => control.reset())
afterAll(() => stage.close())

/**
 * Makes the servers leave the next request for `path` without a reply, and resolves when it has
 * arrived. If `after` is '1', the servers carry out the request all the same.
 */
const hangNextRequest = (path: string, after = '0') => {
  control.fail({ path, after, hang: '1' })
  const isOver = async () => {
    const { faults } = await (await fetch(`${url}sandbox/`)).json()
    return faults.at(-1).times === 0
  }
  return expect.poll(isOver, { interval: 20 }).toBe(true)
}

test('a lost reply delays neither entering a room nor its updates', async () => {
  const page = await stage.player('13800000001')
  const entry = hangNextRequest('g/submitaction', '1')
  const room = await enterTestRoom(page)
  await entry
  await room.locator('.seats .avatar').first().waitFor()

  await hangNextRequest('game/status')
  const gId = new URLSearchParams(page.url().split('?')[1]).get('gId')
  await fetch(`${url}api/g/addrobot?uId=${await stored(page, 'uid')}&gId=${gId}`)
  // The next status request must not wait: browsers may hold it back while the lost one is pending.
  await room.locator('.seats .avatar').nth(1).waitFor({ timeout: 12_000 })
})

test('a page that failed to load reloads when the servers are back', async () => {
  const page = await stage.player('13800000003')
  control.down({ ms: '60000' })
  await page.getByRole('button', { name: '商城' }).click()
  const shop = on(page, 'goods/index/index')
  await shop.getByText('连接不上服务器').waitFor()
  control.reset()
  await shop.getByText('月下密语').first().waitFor()
})

test('portraits that failed to load appear within 10 s of a new connection', async () => {
  const page = await stage.player('13800000004')
  const lost = page.locator('.seat-face img[data-missing]')
  await page.route(/AIHead/, (route) => route.abort())
  await enterTestRoom(page)
  await lost.first().waitFor({ state: 'attached' })
  await page.unroute(/AIHead/)
  control.drop({})
  await expect.poll(() => lost.count(), { timeout: 10_000 }).toBe(0)
})

test('a cached page reloads if its scripts are gone after an update', async () => {
  const { page } = await stage.phone()
  const button = page.getByRole('button', { name: '获取验证码' })
  await button.waitFor()
  await page.route(/assets\/index-/, (route) => route.fulfill({ status: 404 }), { times: 1 })
  await page.reload()
  await button.waitFor()
})
