import { afterAll, expect, test } from 'vitest'
import { on, startStage } from './browser'

const stage = await startStage()
afterAll(() => stage.close())

test('a line shows once, in its own conversation, and is answered', async () => {
  const page = await stage.player('13800000001')
  const messages = on(page, 'affair/chatDetail/chatDetail').locator('article')
  const open = (name: string) => page.locator('.talk', { hasText: name }).click()

  await page.locator('nav').getByText('私聊').click()
  await open('铁匠阿木')
  await messages.getByText('缺一个人，来吗？').waitFor()
  await page.getByPlaceholder('输入聊天内容').fill('马上来')
  await page.getByRole('button', { name: '发送' }).click()
  await messages.nth(2).waitFor()
  expect(await messages.filter({ hasText: '马上来' }).count()).toBe(1)

  await page.goBack()
  await messages.first().waitFor({ state: 'detached' })
  await open('小狐狸不困')
  await messages.getByText('你的派西维尔演得真好').waitFor()
  expect(await messages.count()).toBe(1)
})
