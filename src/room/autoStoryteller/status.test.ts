import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { $API } from '@/api'
import type { AutoStorytellerReply, GameMessage } from '@/records'
import { useGame } from '@/store'
import { gameCSBack } from './status'

interface Changes extends Partial<Omit<AutoStorytellerReply, 'game'>> {
  readonly phase?: number
  readonly statusData?: AutoStorytellerReply['game']['statusData']
  readonly errno?: number
  /** oldest first */
  readonly messages?: readonly GameMessage[]
}

const poll = ({ phase = 7000, statusData = {}, errno = 200, messages = [], ...rest }: Changes) =>
  gameCSBack({
    error: { errno, errmsg: '', usermsg: '' },
    zroom: { zId: 1, zType: 2, type: '1', num: 0, lockSeats: [3] },
    game: { gId: 7, status: phase, round: 2, serverTime: 0, overTime: 0, statusData },
    user: { isSelf: 1, userBase: {}, userGame: { seqId: 0, selfRole: 5, canVote: '0' } },
    userList: { userNum: 8, user: [] },
    msgList: { msgNum: messages.length, msg: [...messages].reverse() },
    lastMId: 0,
    nextGId: 0,
    ...rest,
  } as unknown as AutoStorytellerReply)

const answer = (data: unknown) => ({ code: 200, message: '', data })
const votes = vi.spyOn($API.chat, 'OstravelGameVoteDataRequest')

beforeEach(() => {
  vi.clearAllMocks()
  localStorage.clear()
  setActivePinia(createPinia())
  useGame().setGameId(7)
  votes.mockResolvedValue(answer([]))
  vi.spyOn($API.chat, 'getGameChatList').mockResolvedValue(answer([]))
})

it('takes the room, the role and its rights, and nothing from a refusal', () => {
  const game = useGame()
  poll({ errno: 500, bolKickOut: 1 })
  expect([game.gameStatus, game.bolKickOut]).toEqual([0, 0])
  poll({})
  expect([game.gameStatus, game.roomPlayerNum, game.isPrivate]).toEqual([7000, 8, true])
  expect([game.badPerson, game.canVote, game.lockSeats]).toEqual([true, false, [3]])
})

it.each([
  [1, 1, 1],
  [0, '1', 2],
])('kicked out %s, offline %s: kick state %s', (bolActiveKickOut, bolKickOut, state) => {
  poll({ bolActiveKickOut, bolKickOut } as Changes)
  expect(useGame().bolKickOut).toBe(state)
})

it('replaces the log when it has grown, and the data of speeches and votes with every reply', () => {
  const game = useGame()
  const line = (mId: number) => ({ mId, mType: 1, content: `${mId}` })
  poll({ messages: [line(1), line(2)], statusData: { roundExecutionStr: 'a' } })
  const log = game.processBList
  expect(log.map(({ mId }) => mId)).toEqual([1, 2])
  poll({ messages: [line(1), line(2)], statusData: { roundExecutionStr: 'b' } })
  expect(game.processBList).toBe(log)
  expect(game.statusData).toEqual({ roundExecutionStr: 'a' })
  poll({ phase: 12000, statusData: { roundExecutionStr: 'b' } })
  poll({ phase: 12000, statusData: { roundExecutionStr: 'c' } })
  expect(game.statusData).toEqual({ roundExecutionStr: 'c' })
  expect(votes).toHaveBeenCalledTimes(3)
})

it('lets the side and the role have their say about the result', async () => {
  vi.useFakeTimers()
  const result = { gameResult: '2', user: { userGame: { selfRole: 14 } } }
  vi.spyOn($API.short, 'gameCO').mockResolvedValue(answer(result) as never)
  poll({ phase: 15000, nextGId: 8 })
  await vi.advanceTimersByTimeAsync(1000)
  vi.useRealTimers()
  expect(useGame().gameCBgAudioArray.map(({ filePath }) => filePath)).toEqual([
    '_doc/gamecMusic/good_success.mp3',
    '_doc/gamecMusic/Role-14-15000-1.mp3',
  ])
})
