import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import { $API } from '@/api'
import { storage } from '@/kit'
import {
  type GameMessage,
  type GameOverRes,
  MessageType,
  type TakenSeat,
  TeamVotePhase as Phase,
  type TeamVoteGame,
  type TeamVoteStatus,
  type TeamVoteStatusData,
} from '@/records'
import { useGame } from '@/store'
import { clearAllStatus } from '@/room/session/clearAllStatus'
import { mountPanel } from '@/room/testPanel'
import { faceToFace } from './faceToFace/variant'
import { gameOBack } from './result'
import EndSpeeches from './screen/EndSpeeches.vue'
import { gameSBack } from './status'
import { typed } from './typed/variant'
import { flagship, setVariant } from './variant'

const seat = (seqId: number, own: object = {}) =>
  ({
    isSelf: 0,
    isEmpty: 0,
    isHost: 0,
    userBase: { tolvaneId: 100 + seqId },
    userGame: { seqId, isCaptain: 0, isMember: 0, selfRole: 0, ...own },
  }) as TakenSeat

interface Changes {
  readonly data?: TeamVoteStatusData
  readonly game?: Partial<TeamVoteGame>
  readonly captain?: number
  /** Newest last. */
  readonly messages?: readonly GameMessage[]
  readonly status?: Partial<TeamVoteStatus>
}

/** Applies a status in the given phase; other values are by default those of a quiet game. */
const poll = (phase: number, { data = {}, game, captain, messages = [], status }: Changes = {}) => {
  const user = [0, 1, 2].map((seqId) => seat(seqId, { isCaptain: seqId === captain ? 1 : 0 }))
  const reply = {
    lastMId: messages.at(-1)?.mId ?? 0,
    bolSpectator: 0,
    bolExtraTime: 0,
    nextGId: 0,
    zroom: { zId: 8264, zType: 0, type: 0, num: 3, lockSeats: [] },
    game: {
      status: phase,
      serverTime: 100,
      overTime: 130,
      taskResult: {},
      statusData: data,
      ...game,
    },
    user: user[0],
    userList: { userNum: 3, user },
    msgList: { msgNum: messages.length, msg: [...messages].reverse() },
    ...status,
  }
  gameSBack({ code: 200, message: '', data: reply as unknown as TeamVoteStatus })
}

const message = (mId: number, mType: number): GameMessage => ({ mId, mType, content: `${mId}` })
const lines = () => useGame().gameCBgAudioArray.map(({ filePath }) => filePath)

beforeEach(() => {
  setActivePinia(createPinia())
  storage.clear()
  storage.set('uid', 'me')
})

it('takes flags and seats that come as texts for what they mean', () => {
  const game = useGame()
  const seats = (member: unknown) => ({
    userNum: 1,
    user: [seat(0), seat(1), seat(2, { isMember: member })],
  })
  const speaks = (videoSeqId: unknown, member: unknown) =>
    poll(Phase.speeches, {
      data: { videoSeqId } as TeamVoteStatusData,
      status: { user: seat(0, { isMember: member }), userList: seats(member) },
    })
  speaks('2', '1')
  expect([game.isMember, game.toSayTolvaneId, game.tip]).toEqual([1, 102, '3号玩家开始发言'])
  const { gameUserList } = game
  speaks(2, 1)
  expect(game.gameUserList).toBe(gameUserList)
})

describe('a proposal', () => {
  it('is announced once for each captain, and anew in the next game', () => {
    const game = useGame()
    poll(Phase.captainPicks, { captain: 2, data: { teamNum: 3 } })
    expect([game.tip, ...lines()]).toEqual(['队长请组队', '2player.mp3', 'set_team.mp3'])
    expect([game.chooseTeamerLimit, game.showLeaderSelAll]).toEqual([3, true])

    game.setGameCBgAudioArray([])
    poll(Phase.captainPicks, { captain: 2 })
    expect(lines()).toEqual([])

    poll(Phase.waiting)
    poll(Phase.captainPicks, { captain: 2 })
    expect(lines()).toContain('2player.mp3')
  })

  it('is announced in a game that begins as the last one did, for a phone that missed the wait', () => {
    poll(Phase.captainPicks, { captain: 2, game: { gId: 7 } })
    useGame().setGameCBgAudioArray([])
    poll(Phase.captainPicks, { captain: 2, game: { gId: 8 } })
    expect(lines()).toContain('2player.mp3')
  })

  it('begins its phases anew for a phone that slept through the last one', () => {
    const game = useGame()
    poll(Phase.speeches, { captain: 1, data: { videoSeqId: 0 } })
    game.setGameCBgAudioArray([])
    poll(Phase.speeches, { captain: 2, data: { videoSeqId: 0 } })
    expect([game.currentCaptain, ...lines()]).toEqual([2, 'team_talk.mp3'])
    poll(Phase.captainPicks, { captain: 2 })
    expect(lines()).toContain('set_team.mp3')
  })

  it('that is forced and fails ends with a line of its own', () => {
    poll(Phase.captainPicks, { captain: 1, game: { bolForceTeamRound: 1 } })
    expect(useGame().tip).toBe('强制轮，组队失败坏人胜')
    poll(Phase.teamVoteResult, { data: { teamResult: 0 } })
    expect(lines()).toEqual(['qiangzhilun_fail.mp3'])
    poll(Phase.teamVote)
    poll(Phase.teamVoteResult, { data: { teamResult: 0 } })
    expect(lines()).toEqual(['team_fail.mp3'])
  })
})

it('counts a speech anew when it is extended, once, and no longer than it lasts', () => {
  const game = useGame()
  const speech = (bolExtraTime: 0 | 1, left: number) =>
    poll(Phase.speeches, {
      data: { videoSeqId: 0 },
      game: { overTime: 100 + left },
      status: { bolExtraTime },
    })
  speech(0, 30)
  expect([game.tip, game.toSayTolvaneId, game.timerTime]).toEqual(['1号玩家开始发言', 100, 30])
  speech(1, 60)
  expect(game.timerTime).toBe(60)
  speech(1, 59)
  expect(game.timerTime).toBe(60)
  poll(Phase.captainConfirms, { game: { overTime: 100 } })
  expect(game.timerTime).toBe(0)
})

it('takes back the time that a phase lost before it was heard of, and counts no slow answer', () => {
  const left = (seconds: number) => {
    poll(Phase.teamVote, { game: { overTime: 100 + seconds } })
    return useGame().timerTime
  }
  expect([left(20), left(19), left(12), left(18)]).toEqual([20, 20, 12, 12])
})

it('tells who joins a talk about the assassination who speaks, once it is announced', () => {
  const tips = [0, 1].map(() => {
    poll(Phase.evilDiscussion, { data: { videoSeqId: 0 } })
    return useGame().tip
  })
  expect(tips).toEqual(['坏人刺杀讨论阶段', '1号玩家开始发言'])
})

describe('a phone that narrates', () => {
  const mission = { taskResult: { 1: { isSuccess: 2 } } } as unknown as Partial<TeamVoteGame>
  const clips = () => {
    const queued = useGame().waitPlayAudio
    useGame().clearWaitPlayAudio()
    return queued.map(({ src, force }) => src.split('/').at(-1) + (force ? '!' : ''))
  }
  beforeEach(() => {
    vi.useFakeTimers()
    setVariant(faceToFace)
  })
  afterEach(() => {
    setVariant(flagship)
    vi.useRealTimers()
  })

  it('tells a phase once, and opens its panels a moment later', () => {
    const game = useGame()
    poll(Phase.missionResult, { game: mission })
    expect(game.tip).toBe('任务失败')
    vi.advanceTimersByTime(999)
    poll(Phase.missionResult, { game: mission })
    expect([game.gameStatus, game.taskResult]).toEqual(['', null])
    vi.advanceTimersByTime(1)
    expect([game.gameStatus, game.taskResult]).toEqual([Phase.missionResult, mission.taskResult])
    expect(clips()).toEqual(['task_fail_bgm.mp3!', 'task_fail.mp3'])

    game.setAnnouncedPhase('')
    poll(Phase.missionResult, { game: mission })
    vi.advanceTimersByTime(1)
    expect(game.gameStatus).toBe(Phase.missionResult)
    expect(clips()).toHaveLength(2)
  })

  it('ends a talk at once, though the panels of the next phase wait', async () => {
    const { page, unmount } = mountPanel(EndSpeeches, { lit: true })
    const hasButton = async () => {
      await nextTick()
      return !!page.querySelector('button')
    }
    const shown = []
    for (const phase of [Phase.speeches, Phase.teamVote]) {
      poll(phase)
      vi.advanceTimersByTime(900)
      shown.push(useGame().phase)
      shown.push(await hasButton())
      vi.advanceTimersByTime(100)
      shown.push(await hasButton())
    }
    expect(shown).toEqual([-1, false, true, Phase.speeches, false, false])
    unmount()
  })

  it('says throughout what is talked about, since it names no speaker', () => {
    for (const videoSeqId of [0, 0, 1]) {
      poll(Phase.evilDiscussion, { data: { videoSeqId } })
      expect(useGame().tip).toBe('坏人刺杀讨论阶段')
    }
  })

  it.each([
    ['', Phase.start],
    [', also for who missed its first phase', Phase.speeches],
  ])('begins a written log with the game%s', (_, phase) => {
    const game = useGame()
    setVariant(typed)
    const written = (mId: number) => message(mId, MessageType.publicChat)
    poll(Phase.waiting, { messages: [written(1)] })
    poll(phase, { messages: [written(2)] })
    expect(game.processBList.map(({ mId }) => mId)).toEqual([2])
  })

  it('shows a new captain when the last result has gone', () => {
    const game = useGame()
    poll(Phase.captainPicks, { captain: 1 })
    expect([game.tip, game.showLeaderSelAll]).toEqual(['队长请组队', false])
    vi.advanceTimersByTime(1000)
    expect([game.gameStatus, game.showLeaderSelAll]).toEqual([Phase.captainPicks, true])
  })

  it('leaves the vote on a team as it is until the next captain has his turn', () => {
    const game = useGame()
    poll(Phase.teamVote, { captain: 1 })
    vi.advanceTimersByTime(1000)
    poll(Phase.captainPicks, { captain: 0 })
    expect([game.gameStatus, game.isCaptain]).toEqual([Phase.teamVote, 0])
    vi.advanceTimersByTime(1000)
    expect([game.gameStatus, game.isCaptain]).toEqual([Phase.captainPicks, 1])
  })

  it('knows at once that the vote on a team is over, and that one told again still runs', () => {
    const game = useGame()
    poll(Phase.teamVote, { captain: 1 })
    vi.advanceTimersByTime(1000)
    const isPast = [1, 2].map((captain) => {
      game.setAnnouncedPhase('')
      poll(Phase.teamVote, { captain })
      return game.isPhasePast
    })
    expect(isPast).toEqual([false, true])
  })

  it('opens no panels of a phase that is over, or of a room that was left', () => {
    poll(Phase.speeches)
    vi.advanceTimersByTime(600)
    poll(Phase.teamVoteResult, { data: { teamResult: 0 } })
    vi.advanceTimersByTime(500)
    expect(useGame().gameStatus).toBe(Phase.teamVoteResult)
    poll(Phase.captainPicks, { captain: 1 })
    clearAllStatus()
    vi.advanceTimersByTime(2000)
    expect(useGame().gameStatus).toBe('')
  })

  it('calls seats and nothing else by the numbers of a reply', () => {
    poll(Phase.goddessPick, { data: { curGoddessSeqId: '../1' as unknown as number } })
    vi.advanceTimersByTime(1)
    expect(clips()).toEqual(['god.mp3!', 'sel_player.mp3', 'god_bgm.mp3'])
  })

  it('plays the sound of a result once, by whatever ways it comes', () => {
    useGame().setGameId(7)
    const result = { gameResult: 1, user: { userGame: { gId: 7 } } } as unknown as GameOverRes
    gameOBack(result)
    gameOBack(result)
    vi.advanceTimersByTime(1001)
    expect(clips()).toEqual(['good_success.mp3'])
  })
})

it('keeps the data of a phase until the next one begins', () => {
  poll(Phase.goddessResult, { data: { showCheckSeqId: 1 } })
  poll(Phase.goddessResult, { data: { showCheckSeqId: 2 } })
  expect(useGame().statusData).toEqual({ showCheckSeqId: 1 })
  poll(Phase.captainPicks, { data: { teamNum: 4 } })
  expect(useGame().statusData).toEqual({ teamNum: 4 })
})

it('tells whom the player knows until the game ends, also when he comes back later', () => {
  const text = () => useGame().roleShowText
  poll(Phase.speeches, { game: { roleShowText: '3号（坏人）' } })
  poll(Phase.captainConfirms, { game: { roleShowText: '' } })
  expect(text()).toBe('3号（坏人）')
  poll(Phase.roleDeal, { game: { roleShowText: '' } })
  expect(text()).toBe('')
})

describe('the end of a game', () => {
  it('fetches its result once, before the next game takes its place', () => {
    const game = useGame()
    const result = vi.spyOn($API.short, 'gameO').mockReturnValue(new Promise(() => {}))
    game.setGameId(7)
    poll(Phase.over, { status: { nextGId: 8 } })
    expect(result.mock.calls).toEqual([[expect.objectContaining({ gameId: 7 })]])
    expect(game.newGameId).toBe(8)

    // The page has the next game's id: late replies about the old game must not register it again.
    game.setGameId(8)
    game.setNewGameId('')
    poll(Phase.over, { status: { nextGId: 8 } })
    expect(result).toHaveBeenCalledOnce()
  })
})

describe('messages', () => {
  it('bring the whole log on entering, but no proposal from before', () => {
    const game = useGame()
    poll(Phase.captainPicks, { messages: [message(1, 1), message(2, 5), message(3, 1)] })
    expect(game.processList.map(({ mId }) => mId)).toEqual([1, 3])
    expect(game.killModalType).toBe('')

    poll(Phase.captainPicks, { messages: [message(3, 1), message(4, 1), message(5, 6)] })
    expect(game.processList.map(({ mId }) => mId)).toEqual([1, 3, 4])
    expect(game.killModalType).toBe('fKillFail')
  })

  it('open the later of two dialogs', () => {
    const game = useGame()
    poll(Phase.captainPicks, { messages: [message(1, 1)] })
    poll(Phase.captainPicks, { messages: [message(2, 5), message(3, 7)] })
    expect(game.killModalType).toBe('fKillNotice')
  })
})

it('a proposal whose message comes with the end of the game opens nothing over the result', () => {
  poll(Phase.missionResult, { messages: [message(1, 1)] })
  poll(Phase.over, { messages: [message(2, 7)] })
  expect(useGame().killModalType).toBe('')
})

it('shows only tips that come while the player is there', () => {
  vi.useFakeTimers()
  const guide = [2, 1].map((gmsg_id) => ({ gmsg_id, content: '' }))
  const tell = (count: number) => {
    poll(Phase.speeches, { status: { guideList: { guide: guide.slice(-count) } } })
    vi.advanceTimersByTime(1000)
    return useGame().tipObj.gmsg_id
  }
  // The first tip is older than the player's visit, so it doesn't show.
  expect([tell(1), tell(2)]).toEqual([undefined, 2])
  vi.useRealTimers()
})

it('goes on with the next reply after one that cannot be read', () => {
  vi.spyOn(console, 'error').mockReturnValueOnce()
  poll(Phase.speeches, { status: { userList: undefined } })
  expect(useGame().gameStatus).toBe('')
  poll(Phase.speeches, { data: { videoSeqId: 1 } })
  expect(useGame().gameStatus).toBe(Phase.speeches)
})

it.each([
  [440, 1],
  [441, 2],
  [500, 0],
])('code %i tells how the player was removed: %i', (code, kick) => {
  gameSBack({ code, message: '', data: 'ping' })
  expect([useGame().bolKickOut, useGame().gameStatus]).toEqual([kick, ''])
})
