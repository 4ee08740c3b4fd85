/*
 * Plays one game to its end in a test lobby, then checks what the archive returns to a participant
 * and to a stranger.
 */
import { expect, it } from 'vitest'
import type { TeamVoteReplay } from '../../src/records'
import { createPlayer } from '../accounts'
import { seenBy } from '../people'
import { Refusal } from '../world'
import { testLobby } from './testLobby'

it('a replay shows a finished game with the profiles of that time; a running game has none', () => {
  const { room, act, call, archive, pass } = testLobby()
  const people = ['小满', '老周', '阿瑟', '石头', '可可'].map((nickName) =>
    createPlayer({ nickName }),
  )
  for (const player of people) {
    act(player, 'join')
    act(player, 'ready')
  }
  const { gId } = room.table
  const replayFor = (player = people[0]) =>
    archive.replay(gId, player, seenBy) as unknown as TeamVoteReplay
  act(people[0], 'start')
  const { game } = room.table
  // A running game isn't archived yet, so its replay is refused and the log is empty.
  expect(() => replayFor()).toThrow(Refusal)
  expect(archive.logOf(people[0])).toEqual([])

  // Closing stage after stage brings the game to its end without anybody acting.
  while (!game!.isOver) call(people[0], 'g/closestage', { gId })
  pass(1)
  // Renaming after the end proves that the replay uses the stored copy, not the live profile.
  people[0].record.userBase.nickName = '换了名字'
  const users = ({ niceUser, badUser }: TeamVoteReplay) => [...niceUser!.user, ...badUser!.user]
  const own = users(replayFor()).find(({ isSelf }) => isSelf)
  expect(own).toMatchObject({ userBase: { nickName: '小满', UId: '' } })
  expect(archive.logOf(people[0])).toMatchObject([
    { gId, zType: 0, roleId: own!.userGame!.selfRole },
  ])
  expect(replayFor().taskResult['1'].records.length).toBeGreaterThan(0)

  // Someone without a seat can see the replay, but no seat is marked as theirs and they gain no
  // experience.
  const stranger = replayFor(createPlayer())
  expect(users(stranger).some(({ isSelf }) => isSelf)).toBe(false)
  expect(stranger.addExperience).toBe(0)
})
