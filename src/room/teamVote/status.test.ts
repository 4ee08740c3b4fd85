/*
 * Feeds replies of the status poll to `gameSBack` one after another and checks what the store
 * holds afterwards. Most behaviour depends on the difference between two replies: a new
 * combination of game, phase and captain is announced, while a repeated one only corrects what is
 * shown. The flagship variant opens panels at once; the tests with the face-to-face variant use
 * fake timers to look at the store before and after its delay. Sounds aren't played but read from
 * the store's queues.
 */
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
  /** Messages, the newest last. */
  readonly messages?: readonly GameMessage[]
  readonly status?: Partial<TeamVoteStatus>
}

/** Applies a status of a three-player game in the given phase; `Changes` replace parts of it. */
const poll = (phase: number, { data = {}, game, captain, messages = [], status }: Changes = {}) => {
  // Without `captain`, no seat has the flag, so the status names no captain. Seat 0 also serves as
  // the player's own seat below.
  const user = [0, 1, 2].map((seqId) => seat(seqId, { isCaptain: seqId === captain ? 1 : 0 }))
  // By default 30 seconds are left (130 - 100). The message list is reversed because the server's
  // order is newest first, while tests write the newest last.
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
  // The call is synchronous, so the store can be checked right after a poll, except for what waits
  // for a timer.
  gameSBack({ code: 200, message: '', data: reply as unknown as TeamVoteStatus })
}

const message = (mId: number, mType: number): GameMessage => ({ mId, mType, content: `${mId}` })
/**
 * Reading doesn't empty this queue; tests that look for new lines only set it to an empty array
 * first.
 */
const lines = () => useGame().gameCBgAudioArray.map(({ filePath }) => filePath)

beforeEach(() => {
  setActivePinia(createPinia())
  storage.clear()
  storage.set('uid', 'me')
})

it('reads flags and seats that the server sends as text', () => {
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
  // `takeSpeaker` compares seat numbers strictly, so '2' finds a speaker only if it has become a
  // number before. Seats count from 0, hence the tip names player 3.
  speaks('2', '1')
  expect([game.isMember, game.toSayTolvaneId, game.tip]).toEqual([1, 102, '3号玩家开始发言'])
  const { gameUserList } = game
  speaks(2, 1)
  // Once the text is converted, both seat lists are equal, and the store must keep the same object
  // rather than a copy.
  expect(game.gameUserList).toBe(gameUserList)
})

describe('a new captain', () => {
  it('is announced once, and again in the next game', () => {
    const game = useGame()
    poll(Phase.captainPicks, { captain: 2, data: { teamNum: 3 } })
    expect([game.tip, ...lines()]).toEqual(['队长请组队', '2player.mp3', 'set_team.mp3'])
    expect([game.chooseTeamerLimit, game.showLeaderSelAll]).toEqual([3, true])

    game.setGameCBgAudioArray([])
    // Same game, phase and captain as before, so nothing is announced.
    poll(Phase.captainPicks, { captain: 2 })
    expect(lines()).toEqual([])

    // The waiting phase replaces the remembered announcement; without it, captain 2 would look
    // like the one already announced.
    poll(Phase.waiting)
    poll(Phase.captainPicks, { captain: 2 })
    expect(lines()).toContain('2player.mp3')
  })

  it('is announced in the next game, even if the phone missed the phases between', () => {
    poll(Phase.captainPicks, { captain: 2, game: { gId: 7 } })
    useGame().setGameCBgAudioArray([])
    // Only the game id differs between these two statuses, so it must be part of the comparison.
    poll(Phase.captainPicks, { captain: 2, game: { gId: 8 } })
    expect(lines()).toContain('2player.mp3')
  })

  it('restarts a phase, even if the phone slept since the same phase of the last captain', () => {
    const game = useGame()
    poll(Phase.speeches, { captain: 1, data: { videoSeqId: 0 } })
    game.setGameCBgAudioArray([])
    // The phase is unchanged, but captain 2 makes it count as new. The later `captainPicks` is new
    // again, because its phase differs.
    poll(Phase.speeches, { captain: 2, data: { videoSeqId: 0 } })
    expect([game.currentCaptain, ...lines()]).toEqual([2, 'team_talk.mp3'])
    poll(Phase.captainPicks, { captain: 2 })
    expect(lines()).toContain('set_team.mp3')
  })

  it('in a forced round gets a special sound if the team is voted down', () => {
    poll(Phase.captainPicks, { captain: 1, game: { bolForceTeamRound: 1 } })
    expect(useGame().tip).toBe('强制轮，组队失败坏人胜')
    poll(Phase.teamVoteResult, { data: { teamResult: 0 } })
    expect(lines()).toEqual(['qiangzhilun_fail.mp3'])
    // After another vote phase the forced round no longer counts, so the same result gets the
    // ordinary sound. The exact match also requires that no earlier line is left in the queue.
    poll(Phase.teamVote)
    poll(Phase.teamVoteResult, { data: { teamResult: 0 } })
    expect(lines()).toEqual(['team_fail.mp3'])
  })
})

it('an extended speech restarts the countdown once, and the next phase ends it', () => {
  const game = useGame()
  const speech = (bolExtraTime: 0 | 1, left: number) =>
    poll(Phase.speeches, {
      data: { videoSeqId: 0 },
      game: { overTime: 100 + left },
      status: { bolExtraTime },
    })
  speech(0, 30)
  expect([game.tip, game.toSayTolvaneId, game.timerTime]).toEqual(['1号玩家开始发言', 100, 30])
  // The first status with extra time restarts the countdown at 60 and uses up the permission to do
  // so.
  speech(1, 60)
  expect(game.timerTime).toBe(60)
  // The permission is gone, and 60 isn't more than 59 + 1, so the countdown isn't corrected
  // either.
  speech(1, 59)
  expect(game.timerTime).toBe(60)
  poll(Phase.captainConfirms, { game: { overTime: 100 } })
  expect(game.timerTime).toBe(0)
})

it('corrects a countdown that shows too much time, but ignores late replies with more time', () => {
  const left = (seconds: number) => {
    poll(Phase.teamVote, { game: { overTime: 100 + seconds } })
    return useGame().timerTime
  }
  // One second of difference is tolerated: 20 stays at 19 left. At 12 left, 20 exceeds 13 and is
  // corrected; at 18 left, 12 is kept, because such a reply may be late.
  expect([left(20), left(19), left(12), left(18)]).toEqual([20, 20, 12, 12])
})

it('shows the announcement of the assassination discussion first, then who is speaking', () => {
  // In the first status the phase's announcement is set after the speaker's tip and overwrites it.
  // The second status announces nothing, so the speaker's tip stays.
  const tips = [0, 1].map(() => {
    poll(Phase.evilDiscussion, { data: { videoSeqId: 0 } })
    return useGame().tip
  })
  expect(tips).toEqual(['坏人刺杀讨论阶段', '1号玩家开始发言'])
})

describe('a phone that announces the phases', () => {
  const mission = { taskResult: { 1: { isSuccess: 2 } } } as unknown as Partial<TeamVoteGame>
  // Empties the queue as it reads, so each call returns the clips added since the last one; '!'
  // marks those with `force`.
  const clips = () => {
    const queued = useGame().waitPlayAudio
    useGame().clearWaitPlayAudio()
    return queued.map(({ src, force }) => src.split('/').at(-1) + (force ? '!' : ''))
  }
  beforeEach(() => {
    vi.useFakeTimers()
    setVariant(faceToFace)
  })
  // The variant and the fake timers outlast a test, so both must be put back for the tests that
  // follow.
  afterEach(() => {
    setVariant(flagship)
    vi.useRealTimers()
  })

  it('announces a phase once, and opens its panels a second later', () => {
    const game = useGame()
    poll(Phase.missionResult, { game: mission })
    expect(game.tip).toBe('任务失败')
    vi.advanceTimersByTime(999)
    // A repeated status must neither start the wait again nor store the missions early: they are
    // updated directly only if the phase is already open.
    poll(Phase.missionResult, { game: mission })
    expect([game.gameStatus, game.taskResult]).toEqual(['', null])
    vi.advanceTimersByTime(1)
    expect([game.gameStatus, game.taskResult]).toEqual([Phase.missionResult, mission.taskResult])
    expect(clips()).toEqual(['task_fail_bgm.mp3!', 'task_fail.mp3'])

    // Forgetting the announcement makes the same phase new again. Its sounds are queued a second
    // time, while `gameStatus` keeps its value during the wait.
    game.setAnnouncedPhase('')
    poll(Phase.missionResult, { game: mission })
    vi.advanceTimersByTime(1)
    expect(game.gameStatus).toBe(Phase.missionResult)
    expect(clips()).toHaveLength(2)
  })

  it("hides the button of a discussion at once, although the next phase's panels open later", async () => {
    const { page, unmount } = mountPanel(EndSpeeches, { lit: true })
    const hasButton = async () => {
      // Vue updates the page after the current tick, so the button can be looked up only then.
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
    // Three values per phase: the open phase and the button after 900 ms, then the button after
    // 1000 ms. In the second half `speeches` is still open at 900 ms, but is marked as past, which
    // hides the button.
    expect(shown).toEqual([-1, false, true, Phase.speeches, false, false])
    unmount()
  })

  it('keeps the topic of a discussion as its tip, because it names no speaker', () => {
    // The second 0 is a status without a new phase, and the 1 is a change of speaker; neither may
    // replace the topic.
    for (const videoSeqId of [0, 0, 1]) {
      poll(Phase.evilDiscussion, { data: { videoSeqId } })
      expect(useGame().tip).toBe('坏人刺杀讨论阶段')
    }
  })

  it.each([
    ['', Phase.start],
    [', even if the player missed its first phase', Phase.speeches],
  ])('starts the chat log with the game%s', (_, phase) => {
    const game = useGame()
    setVariant(typed)
    const written = (mId: number) => message(mId, MessageType.publicChat)
    poll(Phase.waiting, { messages: [written(1)] })
    poll(phase, { messages: [written(2)] })
    // Message 1 is cleared when the game starts. Message 2 survives although it comes with that
    // very status, because the log is filled after the clearing.
    expect(game.processBList.map(({ mId }) => mId)).toEqual([2])
  })

  it("shows a new captain's banner a second after the announcement", () => {
    const game = useGame()
    poll(Phase.captainPicks, { captain: 1 })
    expect([game.tip, game.showLeaderSelAll]).toEqual(['队长请组队', false])
    vi.advanceTimersByTime(1000)
    expect([game.gameStatus, game.showLeaderSelAll]).toEqual([Phase.captainPicks, true])
  })

  it('keeps a team vote on the screen until a second after the next captain is announced', () => {
    const game = useGame()
    poll(Phase.teamVote, { captain: 1 })
    vi.advanceTimersByTime(1000)
    poll(Phase.captainPicks, { captain: 0 })
    // Seat 0 is the player's own. Its new captaincy must wait together with the phase, or the old
    // vote would be shown with the new captain's rights.
    expect([game.gameStatus, game.isCaptain]).toEqual([Phase.teamVote, 0])
    vi.advanceTimersByTime(1000)
    expect([game.gameStatus, game.isCaptain]).toEqual([Phase.captainPicks, 1])
  })

  it('a team vote is over as soon as the captain changes, but not if it is only announced again', () => {
    const game = useGame()
    poll(Phase.teamVote, { captain: 1 })
    vi.advanceTimersByTime(1000)
    const isPast = [1, 2].map((captain) => {
      // Makes each status count as new, so that only the comparison of phase and captain decides
      // whether the old phase is past.
      game.setAnnouncedPhase('')
      poll(Phase.teamVote, { captain })
      return game.isPhasePast
    })
    expect(isPast).toEqual([false, true])
  })

  it('opens no panels for a phase that is over, or for a room that the player has left', () => {
    poll(Phase.speeches)
    vi.advanceTimersByTime(600)
    poll(Phase.teamVoteResult, { data: { teamResult: 0 } })
    // This is 1100 ms after the speeches began: their timer has run, but found another announced
    // phase and opened nothing.
    vi.advanceTimersByTime(500)
    expect(useGame().gameStatus).toBe(Phase.teamVoteResult)
    poll(Phase.captainPicks, { captain: 1 })
    // Leaving the room doesn't stop the pending timer; it must find a changed game or phase and do
    // nothing.
    clearAllStatus()
    vi.advanceTimersByTime(2000)
    expect(useGame().gameStatus).toBe('')
  })

  it("plays no file for a seat that isn't a digit", () => {
    // The seat number becomes part of a file name, so this text may add no clip; the phase's three
    // fixed ones remain.
    poll(Phase.goddessPick, { data: { curGoddessSeqId: '../1' as unknown as number } })
    vi.advanceTimersByTime(1)
    expect(clips()).toEqual(['god.mp3!', 'sel_player.mp3', 'god_bgm.mp3'])
  })

  it('plays the sound of a result once, even if the result arrives twice', () => {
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
  // The phase isn't new, so its data isn't stored again and 1 stays.
  poll(Phase.goddessResult, { data: { showCheckSeqId: 2 } })
  expect(useGame().statusData).toEqual({ showCheckSeqId: 1 })
  poll(Phase.captainPicks, { data: { teamNum: 4 } })
  expect(useGame().statusData).toEqual({ teamNum: 4 })
})

it('shows whom the player knows until the game ends, even if later statuses leave it out', () => {
  const text = () => useGame().roleShowText
  poll(Phase.speeches, { game: { roleShowText: '3号（坏人）' } })
  poll(Phase.captainConfirms, { game: { roleShowText: '' } })
  expect(text()).toBe('3号（坏人）')
  // `roleDeal` accepts even an empty text, which removes what the player knew in an earlier game.
  poll(Phase.roleDeal, { game: { roleShowText: '' } })
  expect(text()).toBe('')
})

describe('the end of a game', () => {
  it('loads the result once, before the next game replaces the old one', () => {
    const game = useGame()
    // The request never settles, so the test covers only when the result is asked for, not how it
    // is shown.
    const result = vi.spyOn($API.short, 'gameO').mockReturnValue(new Promise(() => {}))
    game.setGameId(7)
    poll(Phase.over, { status: { nextGId: 8 } })
    expect(result.mock.calls).toEqual([[expect.objectContaining({ gameId: 7 })]])
    expect(game.newGameId).toBe(8)

    // The next game has begun: a late status of the old game must not load the old result again.
    game.setGameId(8)
    game.setNewGameId('')
    poll(Phase.over, { status: { nextGId: 8 } })
    expect(result).toHaveBeenCalledOnce()
  })
})

describe('messages', () => {
  it('fill the whole log when the player enters a room, but open no earlier proposal', () => {
    const game = useGame()
    poll(Phase.captainPicks, { messages: [message(1, 1), message(2, 5), message(3, 1)] })
    expect(game.processList.map(({ mId }) => mId)).toEqual([1, 3])
    expect(game.killModalType).toBe('')

    // Message 3 arrives a second time but is listed once. Message 5 is newer than the first
    // status, so it may open its dialog.
    poll(Phase.captainPicks, { messages: [message(3, 1), message(4, 1), message(5, 6)] })
    expect(game.processList.map(({ mId }) => mId)).toEqual([1, 3, 4])
    expect(game.killModalType).toBe('fKillFail')
  })

  it('open only the later of two dialogs', () => {
    const game = useGame()
    poll(Phase.captainPicks, { messages: [message(1, 1)] })
    poll(Phase.captainPicks, { messages: [message(2, 5), message(3, 7)] })
    expect(game.killModalType).toBe('fKillNotice')
  })
})

it("a notice that arrives with the end of the game doesn't open over the result", () => {
  // Uses up the first status of the visit, whose messages open no dialog anyway; otherwise the
  // test would pass without checking the end of the game.
  poll(Phase.missionResult, { messages: [message(1, 1)] })
  poll(Phase.over, { messages: [message(2, 7)] })
  expect(useGame().killModalType).toBe('')
})

it('shows only tips that arrive while the player is in the room', () => {
  vi.useFakeTimers()
  // Newest first, like the server's list: `slice(-1)` gives the tip with id 1 alone, `slice(-2)`
  // adds the newer one before it.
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

it("continues with the next status after one that can't be read", () => {
  vi.spyOn(console, 'error').mockReturnValueOnce()
  // Without a seat list, processing fails before a phase is stored. The failure must not leave the
  // store locked, or the next status would be skipped.
  poll(Phase.speeches, { status: { userList: undefined } })
  expect(useGame().gameStatus).toBe('')
  poll(Phase.speeches, { data: { videoSeqId: 1 } })
  expect(useGame().gameStatus).toBe(Phase.speeches)
})

it.each([
  [440, 1],
  [441, 2],
  [500, 0],
])('code %i is stored as the way in which the player was removed: %i', (code, kick) => {
  // The data isn't a status, so only the code may have an effect and no phase is stored.
  gameSBack({ code, message: '', data: 'ping' })
  expect([useGame().bolKickOut, useGame().gameStatus]).toEqual([kick, ''])
})
