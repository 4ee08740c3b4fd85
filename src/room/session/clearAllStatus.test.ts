/*
 * Fills the store with leftovers of a room, calls `clearAllStatus` and compares the fields with
 * their cleared values.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, it } from 'vitest'
import type { SeatList } from '@/records'
import { useGame } from '@/store'
import { clearAllStatus } from './clearAllStatus'

it('clears the data of the last room', () => {
  setActivePinia(createPinia())
  const game = useGame()
  game.setGameUserList({ userNum: 1, user: [{}] } as unknown as SeatList)
  game.pushProcessBList({ mId: 4, mType: 1, content: '' })
  game.setLastProcessBId(4)
  game.setOnceMsg(false)
  game.setLastMsgId(9)
  game.setNewGameId(8)
  game.setShowVoteModal(true)
  game.setLocalChatDataSon({ key: 5, data: [] })
  // Unlike the other values set here, this one must survive the clearing.
  game.setExiting(true)
  // A taken lock is false, so the expected true means that it is free again.
  game.take('msgLock')
  clearAllStatus()
  expect(game).toMatchObject({
    gameUserList: { userNum: 1, user: [] },
    processBList: [],
    lastProcessBId: 0,
    onceMsg: true,
    lastMsgId: 0,
    newGameId: '',
    showVoteModal: false,
    localChatData: {},
    msgLock: true,
    gameStatus: '',
    exiting: true,
  })
})
