/*
 * Drives the activity page in a browser, where the steps build on each other: the finished task
 * gives the draw that is spent after going back, and the bag's prize appears once the payment page
 * has been left. The rules are replaced on their way to the page.
 */
import { afterAll, expect, test } from 'vitest'
import { startStage } from './browser'

const stage = await startStage()
afterAll(() => stage.close())

test('a task earns a lottery draw, a bag can be bought, and rules from the server run no scripts', async () => {
  const page = await stage.player('13800000008')
  const rules =
    '<b>灯会</b><img src="x" onerror="window.hacked = 1"><style>* { display: none }</style>' +
    '<a href="https://example.com">更多</a>'
  // Replaces only the rules in the server's reply and keeps its other fields. The route must be
  // set before the page opens.
  await page.route(/Newyeartypeactivity/, async (route) => {
    const response = await route.fetch()
    const reply = (await response.json()) as { activityConfig: object }
    const activityConfig = { ...reply.activityConfig, activity_rules: rules }
    await route.fulfill({ response, json: { ...reply, activityConfig } })
  })
  const tap = (name: string) => page.getByRole('button', { name, exact: true }).click()

  await page.evaluate(
    () => void (location.hash = '#/pages/activity/happyDragonBoatFestival/index?acitivity_id=1'),
  )
  await page.getByText('6元购买').waitFor()
  await tap('活动规则')
  const text = page.locator('article')
  await text.getByText('灯会').waitFor()
  expect(await text.textContent()).toContain('更多')
  // The link's text stays, but its tag has to go. Counting doesn't wait, so it needs the waits
  // above.
  expect(await text.locator('a, style, [onerror]').count()).toBe(0)
  expect(await page.evaluate(() => 'hacked' in window)).toBe(false)
  await tap('知道了')

  await tap('完成任务')
  await tap('领取')
  await page.getByText('次数：1').waitFor()
  await page.goBack()
  await tap('立即抽奖')
  await page.getByRole('dialog', { name: '获得奖品' }).waitFor()
  await tap('领取')

  await page.getByText('6元购买').click()
  await page.getByText('支付宝').click()
  await tap('支付')
  await page.getByText('充值成功').waitFor()
  await page.goBack()
  await page.getByRole('dialog', { name: '恭喜你！获得奖品' }).getByText('X10').waitFor()
})
