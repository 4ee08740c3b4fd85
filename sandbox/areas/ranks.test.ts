/*
 * Tests the weekly ranking through the real `s/ranklist` handler. It creates more robots than the
 * ranking admits, so the limit on robots takes part in the test.
 */
import { expect, it } from 'vitest'
import { createPlayer } from '../accounts'
import { countAction } from '../progress'
import { ranks } from './ranks'

it('a player rises in the weekly ranking with each game', () => {
  for (let robot = 0; robot < 60; robot++) createPlayer({ isBot: true })
  const player = createPlayer()
  const place = () => {
    const params = { type: '2', timeType: '3' }
    const { currentUser, rankList } = ranks['s/ranklist']!({ params, player })
    return { text: currentUser.position_desc, listed: rankList.length }
  }
  expect(place().text).toBe('未上榜')
  countAction(player, 'game')
  const first = place()
  // One game is the lowest score listed. The player was created last and the sort is stable, so a
  // robot that also has 1 stays ahead, and the place equals the length of the list.
  expect(first.text).toBe(`第${first.listed}名`)
  // Another 40 games lift the player above 30, the highest weekly score that a robot can have.
  countAction(player, 'game', 40)
  expect(place().text).toBe('第1名')
})
