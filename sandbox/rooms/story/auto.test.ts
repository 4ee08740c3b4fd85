import { expect, it } from 'vitest'
import { AutoStorytellerPhase as Phase, type AutoStorytellerReply } from '../../../src/records'
import { createPlayer } from '../../accounts'
import { testLobby } from '../testLobby'
import { autoStoryteller } from '.'

const start = (seed: number, robots = 8) => {
  const stage = testLobby(seed, [autoStoryteller])
  const { room, call } = stage
  const player = createPlayer()
  stage.lobby.enter(player, room, 'join')
  for (let i = 0; i < robots; i++) room.addBot()
  const { gId } = room.table
  const ask = <Reply>(name: string, params: object = {}) =>
    call<Reply>(player, name, { gId, ...params })
  const status = () => ask<AutoStorytellerReply>('g/ostravelstatus')
  ask('g/submitaction', { actionType: 'start' })
  const passEach = (seconds: number) => {
    for (let i = 0; i < seconds; i++) stage.pass(1)
  }
  return { ...stage, player, gId, ask, status, passEach }
}

it.each([1, 2, 3])('game %i finds its end', (seed) => {
  const { room, player, gId, status, call, passEach } = start(seed)
  let seconds = 0
  while (room.table.gId === gId && seconds++ < 7200) passEach(1)
  expect(status()).toMatchObject({ game: { status: Phase.over }, nextGId: room.table.gId })
  expect(call(player, 'api/v1/ostravelgame/autooverdata', { gameId: gId })).toMatchObject({
    gameResult: expect.toBeOneOf([1, 2]),
    addExperience: 18,
    niceUser: { userNum: 7 },
    badUser: { userNum: 2 },
  })
})
