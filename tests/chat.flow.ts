/*
 * Checks the conversations and the long lists of the app in a browser, each test with its own
 * signed-in player on one shared stage. The first test talks to the sandbox's own replies. The
 * second replaces list data with 50 rows before it opens the lists, then scrolls each of them to
 * its end.
 */
import type { Locator } from 'playwright-core'
import { afterAll, expect, test } from 'vitest'
import { enterTestRoom, on, startStage } from './browser'

const stage = await startStage()
afterAll(() => stage.close())

test('a message appears once, only in its conversation, and gets a reply', async () => {
  const page = await stage.player('13800000001')
  const messages = on(page, 'affair/chatDetail/chatDetail').locator('article')
  const open = (name: string) => page.locator('.talk', { hasText: name }).click()

  await page.locator('nav').getByText('私聊').click()
  await open('铁匠阿木')
  await messages.getByText('缺一个人，来吗？').waitFor()
  await page.getByPlaceholder('输入聊天内容').fill('马上来')
  await page.getByRole('button', { name: '发送' }).click()
  // The third message is the reply, after the opening one and the player's own. Waiting for it
  // gives a second copy of the sent text time to show up before the count.
  await messages.nth(2).waitFor()
  expect(await messages.filter({ hasText: '马上来' }).count()).toBe(1)

  await page.goBack()
  // The closing page may still hold its messages, which the same locator would find in the next
  // conversation.
  await messages.first().waitFor({ state: 'detached' })
  await open('小狐狸不困')
  await messages.getByText('你的派西维尔演得真好').waitFor()
  expect(await messages.count()).toBe(1)
})

test('long lists load more rows while the player scrolls, up to the last one', async () => {
  const page = await stage.player('13800000002')
  const many = <Row>(row: (id: number) => Row) => Array.from({ length: 50 }, (_, id) => row(id))
  const talks = many((receiver_id) => ({ receiver_id, talk_type: 1, name: '客人', unread_num: 0 }))
  const friends = many((user_id) => ({ user_id, name: '客人' }))
  const gameLog = many((gId) => ({ gId, zType: 0, roleId: 1, duration: '9分钟' }))
  await page.route(/talk\/list/, (route) => route.fulfill({ json: { code: 200, data: talks } }))
  await page.route(/friendList/, (route) => route.fulfill({ json: { code: 200, data: friends } }))
  // Only the game log is replaced here; the other fields come from the sandbox's real reply.
  await page.route(/Tolvanerecord/, async (route) => {
    const response = await route.fetch()
    const reply = (await response.json()) as object
    await route.fulfill({ response, json: { ...reply, gameLogList: { gameLog } } })
  })
  const reachEnd = async (rows: Locator) => {
    await rows.first().waitFor()
    // Fewer than 50 rows at first proves that the list doesn't show them all at once.
    expect(await rows.count()).toBeLessThan(50)
    const next = async () => {
      // Focusing the last row scrolls it into view, so that the list loads more rows.
      await rows.last().focus()
      return rows.count()
    }
    await expect.poll(next).toBe(50)
  }

  await page.locator('nav').getByText('私聊').click()
  await reachEnd(page.getByRole('button', { name: '客人' }))
  await page.evaluate(() => void (location.hash = '#/pages/affair/winningRate/winningRate'))
  await reachEnd(page.getByRole('button', { name: 'Tolvane/对战' }))
  await page.goBack()
  await page.locator('nav').getByText('游戏').click()
  const room = await enterTestRoom(page)
  await room.getByRole('button', { name: '邀请' }).click()
  const sheet = room.getByRole('dialog', { name: '邀请好友' })
  // Searched within the sheet, because the room's own button has the same name.
  await reachEnd(sheet.getByRole('button', { name: '邀请' }))
})
