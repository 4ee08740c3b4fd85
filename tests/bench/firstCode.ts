import { outbox } from '../../sandbox/sms'
import type { Measure, Stage } from './measure'

/** A slow mobile connection: 1.6 Mbit/s, and 150 ms latency. */
const slowConnection = {
  offline: false,
  latency: 150,
  downloadThroughput: 1_600_000 / 8,
  uploadThroughput: 750_000 / 8,
}

/** Measures how long a new player with a slow connection waits until the first SMS code is sent. */
export async function* benchFirstCode(stage: Stage): AsyncIterable<Measure> {
  const { page, context } = await stage.phone('outbox')
  const tools = await context.newCDPSession(page)
  await tools.send('Network.enable')
  await tools.send('Network.emulateNetworkConditions', slowConnection)

  const sent = outbox.length
  const start = Date.now()
  await page.goto(`${stage.sandbox.url}#/pages/users/login/index`, { waitUntil: 'commit' })
  await page.getByText('知道了').click()
  await page.getByRole('checkbox').click()
  await page.getByPlaceholder('请输入手机号').fill('13900000001')
  await page.getByRole('button', { name: '获取验证码' }).click()
  while (outbox.length === sent) await page.waitForTimeout(50)
  const time = Date.now() - start
  await context.close()
  yield { name: 'first SMS code on a slow connection', value: time / 1000, limit: 8, unit: 's' }
}
