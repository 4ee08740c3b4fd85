import { afterAll, expect, test } from 'vitest'
import { enterRoom, on, startStage, toasted } from './browser'

const stage = await startStage()
afterAll(() => stage.close())

test('the host of a party can mute a player, and remove one who has minimised the room', async () => {
  const [host, guest] = [await stage.player('13800000001'), await stage.player('13800000002')]
  const [hosts, guests] = [host, guest].map((page) => on(page, 'affair/gameE/gameE'))

  await host.getByText('休闲', { exact: true }).click()
  const leisure = on(host, 'tabbar/leisure/index')
  const create = leisure.getByRole('button', { name: '创建派对房' })
  const name = host.getByPlaceholder('输入房间名')
  await create.click()
  await host.locator('[role=dialog]:focus').waitFor()
  await name.pressSequentially('ktv')
  await host.goBack()
  await name.waitFor({ state: 'hidden' })
  // A tapped button must not show a focus ring, even if the player has typed before.
  expect(await host.locator(':focus-visible').count()).toBe(0)
  await create.click()
  await name.fill('深夜歌会')
  await host.getByRole('button', { name: '确定' }).click()
  const number = await hosts.getByText(/房间号: \d+/).innerText()
  // The party room now covers the leisure tab, whose hidden loading icon must not be animated.
  const loading = leisure.getByLabel('加载中')
  expect(await loading.evaluate((sign) => sign.getAnimations().length)).toBe(0)

  await enterRoom(guest, number.replace(/\D/g, ''))
  await guests.getByRole('button', { name: '8号空位' }).click()
  await guests.getByRole('button', { name: '打开麦克风' }).click()
  await guests.getByRole('button', { name: '关闭麦克风' }).waitFor()
  await guests.getByText('说点什么').click()
  await guests.getByPlaceholder('请输入文字').fill('大家好')
  await guests.getByRole('button', { name: '发送' }).click()
  await hosts.getByText('大家好').waitFor()
  // In a browser within another app, the only sign of an open keyboard is that the page is smaller.
  const ownSeat = guests.getByRole('button', { name: /^8号 / })
  await guest.setViewportSize({ width: 390, height: 500 })
  await ownSeat.waitFor({ state: 'hidden' })
  await guest.setViewportSize({ width: 390, height: 844 })
  await ownSeat.waitFor()

  await hosts.getByRole('button', { name: /^8号 / }).click()
  await hosts.getByRole('button', { name: '禁言' }).click()
  const microphone = guests.getByRole('button', { name: '打开麦克风' })
  await toasted(guest, '您已被禁言', () => microphone.click())

  await guests.getByRole('button', { name: '挂房' }).click()
  await guest.locator('.bubble').waitFor()
  const kick = hosts.getByRole('button', { name: '踢出' })
  await toasted(guest, '您已被踢出房间', () => kick.click())
  await guest.locator('.bubble').waitFor({ state: 'detached' })
})
