/*
 * Plays two complete games in a browser against a local sandbox: one that the player leads as
 * storyteller, and one without a storyteller. Both tests share one stage, but sign in with
 * different numbers and enter different rooms. Waiting for a text confirms that the room has
 * reached the next phase before the next tap, so the order of the steps matters. The tests speed
 * up the sandbox's clock, and the reset after each test undoes that.
 */
import { afterAll, afterEach, expect, test } from 'vitest'
import { enterRoom, on, startStage } from './browser'

const stage = await startStage()
afterEach(() => stage.sandbox.control.reset())
afterAll(() => stage.close())

test('a storyteller leads robots through a night and a vote, minimises the room and ends the game', async () => {
  const { control } = stage.sandbox
  const page = await stage.player('13800000001')
  await enterRoom(page, '6001')
  const room = on(page, 'affair/gameB/gameB')
  // Takes the last match, because a name such as 确定 can be on several open panels at once. The
  // locator is evaluated anew at each use, so it also fits panels that open later.
  const button = (name: string | RegExp) => room.getByRole('button', { name }).last()

  await button('说书人空位').click()
  await button('开始').click()
  for (const role of ['男爵', '酒鬼', '管家', '洗衣妇', '厨师', '占卜师'])
    await button(role).click()
  await button('确定').click()
  // Choose the role that the drunk player sees instead of the real one.
  await button('守鸦人').click()
  await button('确定').click()
  await room.getByText('酒/守鸦人').waitFor()

  control.clock({ speed: '10' })
  await room.getByText('天黑了，请行动').waitFor()
  // Find elements by their ARIA role and text, as a screen reader would.
  await room
    .getByRole('status')
    .filter({ hasText: /条未读私聊/ })
    .waitFor()
  await button('私聊').click()
  await room.locator('.game-chat').getByRole('button', { name: '洗衣妇' }).click()
  await room.getByRole('log').getByText('我是洗衣妇').waitFor()
  await room.getByPlaceholder('请输入文字').fill('你和邻座中有一名厨师')
  await button('发送').click()
  await room.locator('.own').getByText('你和邻座中有一名厨师').waitFor()
  await button('返回').click()

  await button('日夜切换').click()
  await room.getByText('天亮了，开始自由讨论').waitFor()
  await button(/发起/).click()
  // The index starts at 0, so `nth(3)` is the fourth seat: the dialog below must name player 4.
  await room.locator('.seats button').nth(3).click()
  await button('确定').click()
  await room.getByRole('dialog', { name: '投票 4号玩家' }).waitFor()
  await room.getByText('说书人不参与投票').waitFor()
  await room.getByText('4号玩家的投票').waitFor()
  await button('关闭').click()

  await button('返回').click()
  await page.locator('.bubble').click({ position: { x: 30, y: 25 } })
  // The vote must still be shown after the room was minimised and opened again from the bubble.
  await room.getByText('4号玩家的投票').waitFor()
  await button('对局').click()
  await button('结束对局').click()
  await button('确定').click()
  await room.getByText('好人阵营 胜利').waitFor()
  // `count()` doesn't wait for elements, so the result's text must be awaited before it.
  expect(await room.locator('.result .player').count()).toBe(7)
  await button('确定').click()
  await button('开始').waitFor()
})

test('a game without a storyteller deals roles, takes a nomination and continues after a reload', async () => {
  const { control } = stage.sandbox
  const page = await stage.player('13800000002')
  await enterRoom(page, '9946')
  const room = on(page, 'affair/gameC/gameC')
  const button = (name: string | RegExp) => room.getByRole('button', { name }).last()

  await button('测试').click()
  for (let robots = 0; robots < 6; robots++) await button('添加机器人').click()
  await page.mouse.click(195, 60)
  // Six robots and the player make seven, and index 6 is the seventh avatar: start only when all
  // are seated.
  await room.locator('.seats .avatar').nth(6).waitFor()
  await button('开始').click()
  const opening = room.getByLabel('游戏开始')
  // Wait for the opening to appear first: waiting for `hidden` also succeeds while the element
  // doesn't exist yet.
  await opening.waitFor()
  await opening.waitFor({ state: 'hidden' })
  // The panel for choosing roles opens by itself and gets the focus, so screen readers read it.
  await room.locator('.set-role:focus').waitFor()
  await button('随机配置').click()
  await room.locator('.set-role [aria-busy="true"]').first().waitFor({ state: 'hidden' })
  await button('确定').click()
  await button(/确定\(/).click()
  await room.getByText(/^你的身份是/).waitFor()

  control.clock({ speed: '10' })
  // Even at this speed, a night and seven speeches take a while.
  await room.getByText(/自由发言，距离/).waitFor({ timeout: 90_000 })
  // Slow down, so that the player can nominate somebody before the robots do.
  control.clock({ speed: '2' })
  await room.getByText('自由发言，距离结束').waitFor()
  control.clock({ speed: '1' })
  await button(/提名/).click()
  await room.locator('.seats button').nth(3).click()
  await button('确定').click()
  await room.getByText('1号玩家提名4号玩家').waitFor()

  await page.reload()
  await room.getByText('1号玩家提名4号玩家').waitFor()
  await button('测试').click()
  await button('关闭本局游戏').click()
  await room.getByText('即将开始，请准备').waitFor()
})
