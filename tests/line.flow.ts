/*
 * Makes the simulated servers lose an answer or go down, and checks that the app recovers without
 * the player's help. The tests share one stage, so its faults are reset after each of them.
 */
import { afterAll, afterEach, expect, test } from 'vitest'
import { enterTestRoom, on, retryButton, startStage, stored } from './browser'

const stage = await startStage()
const { control, url } = stage.sandbox
afterEach(() => control.reset())
afterAll(() => stage.close())

/** Settles when an answer got lost that was asked for with this path. */
const loss = (path: string, after = '0') => {
  // Set before anything is awaited, so a caller can start the loss first and then the action that
  // it hits.
  control.fail({ path, after, hang: '1' })
  const isOver = async () => {
    const { faults } = await (await fetch(`${url}sandbox/`)).json()
    return faults.at(-1).times === 0
  }
  return expect.poll(isOver, { interval: 20 }).toBe(true)
}

test('an answer that never comes holds up neither the way into a room nor the room', async () => {
  const page = await stage.player('13800000001')
  const entry = loss('g/submitaction', '1')
  const room = await enterTestRoom(page)
  await entry
  await room.locator('.seats .avatar').first().waitFor()

  await loss('game/status')
  const gId = new URLSearchParams(page.url().split('?')[1]).get('gId')
  // The robot is added past the page, so the second avatar shows that the room still gets news
  // after the lost answer.
  await fetch(`${url}api/g/addrobot?uId=${await stored(page, 'uid')}&gId=${gId}`)
  // A browser that holds the next question back does so for 15 seconds.
  await room.locator('.seats .avatar').nth(1).waitFor({ timeout: 12_000 })
})

test('a page that failed loads by itself when the line is back', async () => {
  const page = await stage.player('13800000003')
  // Without its handler for the retry button, the page has to load by itself.
  await page.removeLocatorHandler(retryButton(page))
  control.down({ ms: '60000' })
  await page.getByRole('button', { name: '商城' }).click()
  const shop = on(page, 'goods/index/index')
  await shop.getByText('连接不上服务器').waitFor()
  control.reset()
  await shop.getByText('月下密语').first().waitFor()
})
