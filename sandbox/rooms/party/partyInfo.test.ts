/*
 * Tests how a founded party gets its host, appears in the list of followed hosts and takes a new
 * title. The steps build on each other, since all of them use one lobby and the same two players.
 */
import { expect, it } from 'vitest'
import { hostSeat, type RoomListReply, type RoomReply } from '../../../src/records'
import { changeFollow } from '../../people'
import { createPlayer } from '../../accounts'
import { roomKinds } from '../kinds'
import { testLobby } from '../testLobby'

it('the creator of a party is its host, and followers see it in their list', () => {
  const { lobby, call, act } = testLobby(1, roomKinds)
  const [founder, fan] = [createPlayer(), createPlayer()]
  const found = (roomName: string) =>
    call<RoomReply>(founder, 'z/createamuse', { roomName, roomTag: '音乐', roomPic: '' })
  const followed = () =>
    call<RoomListReply>(fan, 'z/amuseroomlist', { firendStatus: 1, page: 1 }).zroomList

  expect(found('')).toBe(500)
  const { zroom } = found('深夜歌会')
  expect(zroom).toMatchObject({ name: '娱乐房', zType: 2, gameType: 4 })
  // The list leaves out parties where nobody sits, so the founder has to join first.
  act(founder, 'ostraveljoin', { gId: zroom!.gId })
  expect(lobby.byNumber(zroom!.zId).table.seatOf(founder)).toBe(hostSeat)
  expect(followed()).toEqual([])
  changeFollow(fan, founder, true)
  expect(followed()).toMatchObject([{ roomName: '深夜歌会', userCount: 1 }])
  // The party is still open, so the second call renames it: error 201 comes together with the same
  // room number.
  expect(found('早安')).toMatchObject({ error: { errno: 201 }, zroom: { zId: zroom!.zId } })
  expect(followed()).toMatchObject([{ roomName: '早安' }])
})
