/*
 * Checks how players get from the lobby into rooms and back: by hand, after a reload or crash, by
 * a link and by a pushed invitation. The last test compares the layout of buttons. The tests share
 * one stage, so each uses its own phone number: a game left running by one player can't pull the
 * next one into a room.
 */
import { afterAll, expect, test } from 'vitest'
import { addRobots, enterTestRoom, on, startStage } from './browser'

const stage = await startStage()
afterAll(() => stage.close())

test('a player can enter and leave a room, and gets back into a running game after a reload', async () => {
  const page = await stage.player('13800000001')
  const lobby = on(page, 'tabbar/index/index')
  const room = await enterTestRoom(page)
  await room.getByRole('button', { name: '返回' }).click()
  await lobby.getByText('热门房间').waitFor()
  await room.waitFor({ state: 'detached' })

  // `room` is a locator, which is looked up at each use, so it also finds the page that opens now.
  await enterTestRoom(page)
  await addRobots(page, room, 4)
  await room.getByRole('button', { name: '开始' }).click()
  await room.getByText(/^倒计时/).waitFor()
  await page.reload()
  await room.getByText(/^倒计时/).waitFor()

  // After a crash, the app starts at its first page, without the address of the room.
  await page.goto('about:blank')
  await page.goto(stage.sandbox.url)
  await room.getByText(/^倒计时/).waitFor()
  expect(await room.count()).toBe(1)
})

test('a link opens its room only once', async () => {
  const page = await stage.player('13800000002')
  await page.goto(`${stage.sandbox.url}?roomId=1002&t=5`)
  const room = on(page, 'affair/game/game')
  await room.getByText('房间号: 1002').waitFor()
  await room.getByRole('button', { name: '返回' }).click()
  await room.waitFor({ state: 'detached' })
  await page.reload()
  await page.getByText('好友在玩').waitFor()
  // A count of 0 right after loading would prove nothing, because the room could still open a
  // moment later.
  await page.waitForTimeout(1000)
  expect(await room.count()).toBe(0)
})

test('an invitation can be accepted while a dialog is open in the lobby', async () => {
  const page = await stage.player('13800000003')
  await page.getByRole('button', { name: '搜索房间' }).click()
  await page.getByRole('dialog', { name: '搜索房间' }).waitFor()
  const invitation = { type: 2, host_user_nick_name: '老周', invite_msg: '来', zroom_id: 1002 }
  stage.sandbox.control.push({ event: 'PushNotice', content: JSON.stringify(invitation) })
  // Playwright clicks only what nothing else covers, so this also shows that the invitation lies
  // above the search dialog.
  await page.getByRole('button', { name: '去看看' }).click()
  await on(page, 'affair/game/game').getByText('房间号: 1002').waitFor()
})

test('the lobby looks the same in browsers with other default styles for buttons', async () => {
  const page = await stage.player('13800000004')
  await on(page, 'tabbar/index/index').getByRole('button', { name: '加入' }).first().waitFor()
  const moved = await page.evaluate(() => {
    const parts = [...document.querySelectorAll('#frame button, #frame button *')]
    const places = () => parts.map((part) => JSON.stringify(part.getBoundingClientRect()))
    const own = places()
    const older = document.createElement('style')
    older.textContent = '@layer older { button { align-items: flex-start; margin: 2px } }'
    // Rules in a layer beat the browser's defaults but lose to rules outside layers. A part
    // therefore moves where the app relies on a default.
    document.head.append(older)
    // Measuring again applies the new style at once, and no other script can run between the two
    // measurements.
    const others = places()
    return parts.filter((_, index) => own[index] !== others[index]).map((part) => part.outerHTML)
  })
  expect(moved).toEqual([])
})
