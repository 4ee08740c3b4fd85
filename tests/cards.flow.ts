/*
 * Plays one card game through the page, from getting ready to the ranking and the next game, while
 * the sandbox clock is sped up or slowed down to suit each stage.
 */
import { afterAll, afterEach, expect, test } from 'vitest'
import { enterRoom, startStage, tapIfVisible } from './browser'

const stage = await startStage()
afterEach(() => stage.sandbox.control.reset())
afterAll(() => stage.close())

test('a player finishes a card game with robots, sees the ranking and can join the next game', async () => {
  const { control } = stage.sandbox
  const page = await stage.player('13800000002')
  await enterRoom(page, '3001')
  const room = page.locator('.card-room')
  const plays: number[] = []
  page.on('response', (response) => {
    if (response.url().includes('g/produce')) plays.push(response.status())
  })
  await room.getByRole('button', { name: '准备', exact: true }).click()
  control.clock({ speed: '10' })
  await room.locator('.hand-cards button').first().waitFor()
  control.clock({ speed: '3' })

  const ranking = room.getByAltText(/^(最后赢家|本局排名)$/)
  while (!(await ranking.isVisible())) {
    // One response to a play is enough: from then on the test taps no more cards and lets the
    // faster clock bring the game to its ranking. Until then it retries, as a tap may come outside
    // the player's turn.
    if (plays.length) control.clock({ speed: '40' })
    else {
      await tapIfVisible(room.locator('.hand-cards button').first())
      await tapIfVisible(room.getByRole('button', { name: '出牌' }))
    }
    await page.waitForTimeout(100)
  }
  expect(plays).not.toEqual([])
  expect(await room.getByRole('dialog').getByRole('listitem').count()).toBe(4)
  control.clock({ speed: '1' })
  await room.getByRole('button', { name: '确定' }).click()
  await room.getByRole('button', { name: '准备', exact: true }).click()
})
