import type { Locator, Page } from 'playwright-core'
import { afterAll, afterEach, expect, test } from 'vitest'
import {
  addRobots,
  enterRoom,
  enterTestRoom,
  on,
  startStage,
  stored,
  tapIfVisible,
} from './browser'

const stage = await startStage()
afterEach(() => stage.sandbox.control.reset())
afterAll(() => stage.close())

/** Returns a list that collects the names of all moves that the servers accept. */
const acceptedMoves = (page: Page) => {
  const moves: string[] = []
  page.on('response', async (response) => {
    const { pathname, searchParams } = new URL(response.url())
    if (!pathname.endsWith('g/tsubmit')) return
    const { error } = await response.json()
    if (error.errno === 200) moves.push(searchParams.get('actionType')!)
  })
  return moves
}

/** Makes the moves that the room asks for now. If the test misses a move, the servers make it. */
const playTurn = async (room: Locator) => {
  const button = (name: string) => room.getByRole('button', { name }).first()
  if (await room.getByText('请点击玩家头像选择队员').isVisible()) {
    // Tap more seats than necessary: taps have no effect once the team is complete.
    for (let seat = 0; seat < 5; seat++)
      await tapIfVisible(room.locator('.seats .avatar').nth(seat))
    await tapIfVisible(button('确定'))
  }
  for (const name of ['发言中', '同意', '好票']) await tapIfVisible(button(name))
}

test('a player finishes a game with robots in the test room, and gets the next game', async () => {
  const { control } = stage.sandbox
  const page = await stage.player('13800000001')
  const moves = acceptedMoves(page)
  const room = await enterTestRoom(page)
  await addRobots(page, room, 6)
  const firstGame = await stored(page, 'gameId')

  control.clock({ speed: '4' })
  await room.getByRole('button', { name: '开始' }).click()
  await room.getByText('本局配置').waitFor()
  await room.getByRole('button', { name: '知道了' }).click()

  const over = room.getByRole('dialog', { name: '本局结果' })
  while (!(await over.isVisible())) {
    await playTurn(room)
    if (moves.includes('tmvote')) control.clock({ speed: '20' })
    await page.waitForTimeout(100)
  }
  expect(moves).toContain('tmvote')

  // Other panels may still be closing, so take the last button.
  const ok = room.getByRole('button', { name: '确定' }).last()
  await ok.click()
  await room.getByText(/^好人阵营 (胜利|失败)$/).waitFor()
  expect(await room.locator('.result .player').count()).toBe(7)
  await ok.click()

  await room.getByRole('button', { name: '开始' }).waitFor()
  expect(await stored(page, 'gameId')).not.toBe(firstGame)
  expect(await room.locator('.seats .avatar').count()).toBe(7)

  // Later, the player can find the game in the history.
  await page.evaluate(() => void (location.hash = '#/pages/affair/winningRate/winningRate'))
  await page.getByText('Tolvane/对战').first().click()
  await page.getByText('（7人局）').waitFor()
  await page.getByText(/^游戏结果：/).waitFor()
})

test("messages don't cover the end of the rule guide in the typed room", async () => {
  const page = await stage.player('13800000002')
  await enterRoom(page, '1020')
  const room = on(page, 'affair/gameD/gameD')
  await room.getByRole('button', { name: '规则简介' }).click()
  const [guide, messages] = [room.locator('.rules'), room.getByRole('log')]
  await messages.waitFor()
  for (const [width, height] of [
    [320, 568],
    [390, 844],
  ]) {
    await page.setViewportSize({ width, height })
    const [above, below] = [await guide.boundingBox(), await messages.boundingBox()]
    expect(above!.height).toBeGreaterThan(200)
    expect(above!.y + above!.height).toBeLessThanOrEqual(below!.y)
  }
})
