/*
 * Feeds made-up status replies to `gameCSBack` and checks what ends up in the game store. `poll`
 * builds a reply from defaults and a few changes. Tests often poll several times, because the
 * result depends on the phase, round and log that the previous reply left in the store. Each test
 * starts with a new store and empty local storage, and the follow-up requests of its last poll are
 * awaited before the next test begins.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { $API } from '@/api'
import type { GameMessage, Sent, StorytellerStatus } from '@/records'
import { showPushedMessages } from '@/room/session/messages'
import { useGame } from '@/store'
import { framePainted } from '@/utils/timers'
import { storeAction } from './nightAction'
import { gameCSBack } from './status'

/**
 * `phase`, `round`, `statusData`, `errno` and `messages` are placed inside the nested parts of the
 * reply. Any other key replaces a whole top-level part.
 */
interface Changes extends Partial<Omit<StorytellerStatus, 'game'>> {
  readonly phase?: number
  readonly statusData?: Sent<StorytellerStatus['game']['statusData']>
  readonly errno?: number
  readonly round?: number
  /** Log entries, oldest first. */
  readonly messages?: readonly GameMessage[]
}

/**
 * `rest` is spread last, so a test that passes `game` replaces the default one, and `phase`,
 * `round` and `statusData` then have no effect. Messages are reversed because replies list the
 * newest entry first.
 */
const poll = ({
  phase = 7000,
  statusData = {},
  errno = 200,
  round = 2,
  messages = [],
  ...rest
}: Changes) =>
  gameCSBack({
    error: { errno, errmsg: '', usermsg: '' },
    zroom: { zId: 1, zType: 2, type: '1', num: 0, lockSeats: [3] },
    game: { gId: 7, status: phase, round, serverTime: 0, overTime: 0, statusData },
    user: { isSelf: 1, userBase: {}, userGame: { seqId: 0, selfRole: 5, canVote: '0' } },
    userList: { userNum: 8, user: [] },
    msgList: { msgNum: messages.length, msg: [...messages].reverse() },
    lastMId: 0,
    nextGId: 0,
    ...rest,
  } as never)

const answer = (data: unknown) => ({ code: 200, message: '', data: data as never })
const votes = vi.spyOn($API.chat, 'OstravelGameVoteDataRequest')

// Wait for the requests that follow the last status: they are sent a frame later.
afterEach(framePainted)

// The spies outlive a test, so their recorded calls are cleared here; otherwise the counts below
// would include earlier tests.
beforeEach(() => {
  vi.clearAllMocks()
  localStorage.clear()
  setActivePinia(createPinia())
  useGame().setGameId(7)
  votes.mockResolvedValue(answer([]))
  vi.spyOn($API.chat, 'getGameChatList').mockResolvedValue(answer([]))
})

// The refused reply also says that the player was kicked out. `bolKickOut` stays 0 because
// `gameCSBack` returns before it looks at that.
it('stores the room, the role and the right to vote, but nothing from a refused request', () => {
  const game = useGame()
  poll({ errno: 500, bolKickOut: 1 })
  expect([game.gameStatus, game.bolKickOut]).toEqual(['', 0])
  poll({})
  expect([game.gameStatus, game.roomPlayerNum, game.isPrivate]).toEqual([7000, 8, true])
  expect([game.badPerson, game.canVote, game.lockSeats]).toEqual([true, false, [3]])
})

// Being kicked out takes precedence over being offline, so the first row gives 1 although both
// flags are set. The last row has no `game`: the removal must be stored before the status is given
// up as incomplete.
it.each([
  [1, 1, 1, {}],
  [0, '1', 2, {}],
  [0, 1, 2, { game: undefined }],
])(
  'kicked out %s, offline %s: `bolKickOut` is %s, and the player becomes no spectator',
  (kicked, offline, state, rest) => {
    poll({ bolActiveKickOut: kicked, bolKickOut: offline, bolSpectator: 1, ...rest } as Changes)
    const { bolKickOut, bolSpectator, gameStatus } = useGame()
    expect([bolKickOut, bolSpectator, gameStatus]).toEqual([state, false, ''])
  },
)

it('replaces the log only if it has changed, and requests the votes until the vote is over', async () => {
  const game = useGame()
  const line = (mId: number) => ({ mId, mType: 1, content: `${mId}` })
  poll({ messages: [line(1), line(2)], statusData: { roundExecutionStr: 'a' } })
  const log = game.processBList
  expect(log.map(({ mId }) => mId)).toEqual([1, 2])
  poll({ messages: [line(1), line(2)], statusData: { roundExecutionStr: 'b' } })
  // Compares identity, not content: an unchanged log must keep the same array, while the rest of
  // the status is still applied.
  expect(game.processBList).toBe(log)
  expect(game.statusData).toEqual({ roundExecutionStr: 'b' })
  // If a server sends only the newest entries, the number of entries may stay the same.
  poll({ messages: [line(2), line(3)] })
  // Both logs have two entries, so only the newest id, 3 instead of 2, reveals the change.
  expect(game.processBList.map(({ mId }) => mId)).toEqual([2, 3])
  poll({ phase: 12000 })
  poll({ phase: 12000 })
  // The votes are requested once more when the vote is over.
  poll({ phase: 12100 })
  // The phase stored by now is 12100, so this poll neither belongs to the vote nor directly
  // follows it, and it requests no votes.
  poll({ phase: 9100 })
  await framePainted()
  expect(votes).toHaveBeenCalledTimes(4)
})

it('shows messages that are pushed after the log, even if the server sends no `lastMId`', () => {
  const lines = [3, 4].map((mId) => ({ mId, mType: 4 }) as GameMessage)
  // Without `lastMId`, the newest id of the log, 3, becomes the limit. The push then repeats
  // message 3, which is dropped, and only 4 is shown.
  poll({ messages: lines.slice(0, 1), lastMId: undefined })
  showPushedMessages({ msgList: { msgNum: 2, msg: [...lines].reverse() } })
  expect(useGame().waitDanMuList.map(({ mId }) => mId)).toEqual([4])
})

it('shows the candidates for execution until night, also to players who join during the vote', () => {
  const block = (phase: number, roundPkData?: `${number}`[]) => {
    poll({ phase, statusData: { roundPkData } })
    return useGame().roundPkData
  }
  // The second poll has no `roundPkData`, so the stored seat 3 stays. Phase 14000 lies outside the
  // range from speeches to execution, which empties the list.
  expect([block(12000, ['3']), block(12100), block(14000)]).toEqual([[3], [3], []])
  // If the phone was asleep when the night began, the candidates must disappear with a later phase.
  expect([block(12000, ['3']), block(14200)]).toEqual([[3], []])
})

it('removes the texts of the last day when the game is over', () => {
  const tips = [13000, 15000].map((phase) => {
    poll({ phase, statusData: { roundExecutionStr: '3号玩家被处决' } })
    return useGame().tipB
  })
  // Both polls send the execution text, but the display of phase 15000 ignores it and sets its own
  // tip.
  expect(tips).toEqual(['3号玩家被处决', '即将开始，请准备'])
})

it('allows nominations by phase and time, without a message from the server', () => {
  const nominations = (phase: number, overTime = 0) => {
    const game = { gId: 7, status: phase, round: 2, serverTime: 10, statusStartTime: 0, overTime }
    poll({ game } as Changes)
    return useGame().nominations
  }
  // Nominations open after 20% of the free talk. With an end at 100 and the time at 10, 90 - 0.8 *
  // 100 = 10 remain until then: "soon". With an end at 11, 1 - 0.8 * 11 is negative: "open". Phase
  // 9100 is open regardless of time.
  expect([nominations(9000, 100), nominations(9000, 11), nominations(9100)]).toEqual([
    'soon',
    'open',
    'open',
  ])
  // This status has no `roundExecutionStr`, so the tip of phase 9100 stays, whereas `nominations`
  // falls back to "closed" whenever a phase doesn't set it.
  expect([nominations(13000), useGame().tipB]).toEqual(['closed', '自由发言,距离处决'])
})

it('clears the log and the stored action when a running game is cancelled', () => {
  const game = useGame()
  poll({ phase: 5000, round: 1, messages: [{ mId: 1, mType: 1, content: '' }] })
  storeAction({ gId: 7, round: 1, phase: 5000, roleId: 3, rolelaunch: '' }, [4])
  // The next game has the same id and round, so an action that wasn't forgotten here would count
  // for it too. An empty log in a reply is ignored, so the empty list must come from the clean-up.
  poll({ phase: 1000, round: 0 })
  poll({ phase: 5000, round: 1 })
  expect([game.processBList, game.btnSkillShow]).toEqual([[], true])
})

it("plays the sounds of the winning side and of the player's role after the game", async () => {
  vi.useFakeTimers()
  const result = { gameResult: '2', user: { userGame: { selfRole: 14 } } }
  vi.spyOn($API.short, 'gameCO').mockResolvedValue(answer(result) as never)
  poll({ phase: 15000, nextGId: 8 })
  // The result arrives through a promise, and the sounds start 1000 ms after it. The async variant
  // lets that promise settle while the clock advances.
  await vi.advanceTimersByTimeAsync(1000)
  vi.useRealTimers()
  expect(useGame().gameCBgAudioArray.map(({ filePath }) => filePath)).toEqual([
    '_doc/gamecMusic/good_success.mp3',
    '_doc/gamecMusic/Role-14-15000-1.mp3',
  ])
})

describe('the night', () => {
  const asks = vi.spyOn($API.gameC, 'askRole')
  const learnt = (result: string, errno = 200) =>
    ({ error: { errno, errmsg: '', usermsg: '' }, result }) as never
  const own = (showRole: number, more = {}) =>
    ({ isSelf: 1, userBase: {}, userGame: { seqId: 0, showRole, isDie: 0, ...more } }) as never
  const answers = () => new Promise((resolve) => setTimeout(resolve))
  const prompt = () => useGame().roleInfo?.rolelaunch

  it('requests what a role learns until the server accepts, and ignores a reply after the phase', async () => {
    const game = useGame()
    const night = { phase: 6000, user: own(13) }
    asks.mockRejectedValueOnce('lost').mockResolvedValueOnce(learnt('', 500))
    let answer: (reply: never) => void = () => {}
    asks.mockReturnValueOnce(new Promise((resolve) => (answer = resolve)) as never)
    // The first request fails, the second is refused and the third stays unanswered. The fourth
    // poll must not ask again while the third is pending, hence three calls.
    for (let times = 0; times < 4; times++) {
      poll(night)
      await answers()
    }
    expect([asks.mock.calls.length, game.characterSkillShow, prompt()]).toEqual([3, true, ''])
    asks.mockRejectedValueOnce('lost')
    poll({ phase: 14200, user: own(14) })
    // The late reply belongs to phase 6000, but the phase is now 14200, so its result must not
    // become the prompt.
    answer(learnt('1'))
    await answers()
    expect(prompt()).toBe('')
    asks.mockResolvedValueOnce(learnt('2'))
    poll({ phase: 14200, user: own(14) })
    await answers()
    expect(prompt()).toBe('2')
  })

  it('keeps an action until dawn, also if the player leaves the room and comes back', () => {
    const game = useGame()
    const night = { phase: 14000, user: own(3), round: 3 }
    poll(night)
    expect([game.skillSelection, game.btnSkillShow]).toEqual([true, true])
    storeAction(game.roleInfo!, [4])
    // Stands for leaving the room: the next poll counts as a new phase and has to restore the
    // choice from the stored action.
    game.setGameStatus('')
    poll(night)
    expect([game.skillSelection, game.btnSkillShow, game.selectCharacter]).toEqual([
      false,
      false,
      [4],
    ])
    poll({ phase: 7000, round: 4, user: own(3) })
    expect([game.btnSkillShow, game.characterSkillShow]).toEqual([true, false])
    // The stored action belongs to round 3, so in round 5 the player can choose again.
    poll({ ...night, round: 5 })
    expect(game.skillSelection).toBe(true)

    // After a long sleep of the phone, the next status may show the same phase of another night:
    // then the stored action doesn't count.
    storeAction(game.roleInfo!, [4])
    // The phase is the same as in the last poll, so only the change from round 5 to 7 shows that
    // another night has begun.
    poll({ ...night, round: 7 })
    expect([game.roleInfo?.round, game.btnSkillShow]).toEqual([7, true])
  })
})
