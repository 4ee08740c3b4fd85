import { afterAll, beforeAll, test } from 'vitest'
import { enterRoom, startStage } from './browser'

let stage: Awaited<ReturnType<typeof startStage>>
beforeAll(async () => void (stage = await startStage()))
afterAll(() => stage?.close())

test('the host of a party silences a guest and sends him away, also from the bubble', async () => {
  const [host, guest] = [await stage.player('13800000001'), await stage.player('13800000002')]
  const party = '[data-route="pages/affair/gameE/gameE"]'
  const [hosts, guests] = [host.locator(party), guest.locator(party)]

  await host.getByText('休闲', { exact: true }).click()
  const leisure = host.locator('[data-route="pages/tabbar/leisure/index"]')
  await leisure.getByRole('button', { name: '创建派对房' }).click()
  await host.getByPlaceholder('输入房间名').fill('深夜歌会')
  await host.getByRole('button', { name: '确定' }).click()
  const number = await hosts.getByText(/房间号: \d+/).innerText()

  await enterRoom(guest, number.replace(/\D/g, ''))
  await guests.getByRole('button', { name: '8号空位' }).click()
  await guests.getByRole('button', { name: '打开麦克风' }).click()
  await guests.getByRole('button', { name: '关闭麦克风' }).waitFor()
  await guests.getByText('说点什么').click()
  await guests.getByPlaceholder('请输入文字').fill('大家好')
  await guests.getByRole('button', { name: '发送' }).click()
  await hosts.getByText('大家好').waitFor()
  await guest.mouse.click(195, 300)

  await hosts.getByRole('button', { name: /^8号 / }).click()
  await hosts.getByRole('button', { name: '禁言' }).click()
  await guests.getByRole('button', { name: '打开麦克风' }).click()
  await guest.getByText('您已被禁言').waitFor()

  await guests.getByRole('button', { name: '挂房' }).click()
  await guest.locator('.bubble').waitFor()
  await hosts.getByRole('button', { name: '踢出' }).click()
  await guest.getByText('您已被踢出房间').waitFor()
  await guest.locator('.bubble').waitFor({ state: 'detached' })
})
