import { afterAll, afterEach, expect, test } from 'vitest'
import { enterTestRoom, on, startStage, stored } from './browser'

const stage = await startStage()
const { control, url } = stage.sandbox
afterEach(() => control.reset())
afterAll(() => stage.close())

/** Settles when an answer got lost that was asked for with this path. */
const loseReply = (path: string, after = '0') => {
  control.fail({ path, after, hang: '1' })
  const isOver = async () => {
    const { faults } = await (await fetch(`${url}sandbox/`)).json()
    return faults.at(-1).times === 0
  }
  return expect.poll(isOver, { interval: 20 }).toBe(true)
}

test('an answer that never comes holds up neither the way into a room nor the room', async () => {
  const page = await stage.player('13800000001')
  const entry = loseReply('g/submitaction', '1')
  const room = await enterTestRoom(page)
  await entry
  await room.locator('.seats .avatar').first().waitFor()

  await loseReply('game/status')
  const gId = new URLSearchParams(page.url().split('?')[1]).get('gId')
  await fetch(`${url}api/g/addrobot?uId=${await stored(page, 'uid')}&gId=${gId}`)
  // A browser that holds the next question back does so for 15 seconds.
  await room.locator('.seats .avatar').nth(1).waitFor({ timeout: 12_000 })
})

test('a page that failed loads by itself when the line is back', async () => {
  const page = await stage.player('13800000003')
  control.down({ ms: '60000' })
  await page.getByRole('button', { name: '商城' }).click()
  const shop = on(page, 'goods/index/index')
  await shop.getByText('连接不上服务器').waitFor()
  control.reset()
  await shop.getByText('月下密语').first().waitFor()
})

test('portraits that were lost with the line are back 10 s after it', async () => {
  const page = await stage.player('13800000004')
  const lost = page.locator('.seat-face img[data-missing]')
  await page.route(/AIHead/, (route) => route.abort())
  await enterTestRoom(page)
  await lost.first().waitFor({ state: 'attached' })
  await page.unroute(/AIHead/)
  control.drop({})
  await expect.poll(() => lost.count(), { timeout: 10_000 }).toBe(0)
})

test('a kept page whose scripts an update has replaced is loaded anew', async () => {
  const { page } = await stage.phone()
  const button = page.getByRole('button', { name: '获取验证码' })
  await button.waitFor()
  await page.route(/assets\/index-/, (route) => route.fulfill({ status: 404 }), { times: 1 })
  await page.reload()
  await button.waitFor()
})
