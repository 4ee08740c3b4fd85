/*
 * Mounts the panels of the team-vote room one by one, or two together, and drives them through the
 * game store, taps and a fake clock. A test sets the phase, lets timers and Vue updates run, and
 * then looks for a `.sheet` in the page or reads `killModalType`. Requests to `$API.game` are
 * replaced by spies, so a test decides when a reply comes, whether it is lost and what it says.
 * Each mounted panel hands its `unmount` to a shared variable, which the cleanup calls after every
 * test.
 */
import { readFileSync } from 'node:fs'
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { h, nextTick } from 'vue'
import { $API } from '@/api'
import { toast } from '@/kit'
import { pressBack } from '@/kit/pages'
import { type GameOverRes, type SeatUser, TeamVotePhase as Phase } from '@/records'
import { useGame } from '@/store'
import GameOver from '@/room/result/gameOver.vue'
import { teamVoteResult } from '../resultKind'
import { mountPanel } from '@/room/testPanel'
import { toggleAssassinationDialog } from '../toggleAssassinationDialog'
import { flagship } from '../variant'
import ChooseTeamer from './chooseTeamer.vue'
import GodModal from './godModal.vue'
import KillBottomModal from './killBottomModal.vue'
import RoleDetail from './roleDetail.vue'
import TeamResults from './teamResults.vue'

// The rest of the kit stays real, because the panels are rendered with it; just `toast` is
// replaced, so that its text can be checked.
vi.mock('@/kit', async (original) => ({ ...(await original<object>()), toast: vi.fn() }))

/**
 * Does nothing until a test mounts a panel and puts the panel's own function here.
 */
let unmount = () => {}

beforeEach(() => {
  // The clock must be fake before a panel is mounted, or the panel's timers would run in real time
  // and `advanceTimersByTimeAsync` wouldn't move them.
  vi.useFakeTimers()
  // A new store for each test, so that no phase or dialog is left from the test before.
  setActivePinia(createPinia())
})
afterEach(() => {
  unmount()
  vi.useRealTimers()
  vi.restoreAllMocks()
})

describe('the team panel', () => {
  let page: HTMLElement
  let sent: string[]

  // Five occupied seats, 0 to 4, whose players have the ids 100 to 104. A captain of -1 matches no
  // seat, so nobody is captain.
  const seats = (captain: number, members: readonly number[]) =>
    useGame().setGameUserList({
      userNum: 5,
      user: [0, 1, 2, 3, 4].map(
        (seqId) =>
          ({
            isEmpty: 0,
            userBase: { tolvaneId: 100 + seqId },
            userGame: {
              seqId,
              isCaptain: Number(seqId === captain),
              isMember: Number(members.includes(seqId)),
            },
          }) as SeatUser,
      ),
    })

  // The player sits on seat 0: `setIsCaptain` gets 1 just when seat 0 is the captain. The tick at
  // the end lets Vue render the new phase before the test taps.
  const enter = async (phase: number, captain: number, members: readonly number[] = []) => {
    const game = useGame()
    seats(captain, members)
    game.setChooseTeamerLimit(2)
    game.setIsCaptain(captain === 0 ? 1 : 0)
    game.setCurrentCaptain(captain)
    game.setGameStatus(phase)
    await nextTick()
  }
  const tap = async (text: string) => {
    const buttons = [...page.querySelectorAll('button')]
    // The text must match the whole label. If the button is missing, the click throws and the test
    // fails here.
    buttons.find((button) => button.textContent?.trim() === text)!.click()
    await vi.advanceTimersByTimeAsync(300)
  }

  beforeEach(() => {
    sent = []
    vi.spyOn($API.game, 'tSubmit').mockImplementation(async (move) => {
      // Records the action with its seats, or with the vote if there are no seats, for example
      // 'tmconfirm 0,2' or 'tmvote 2'.
      sent.push(`${move.actionType} ${move.seqIds ?? move.vote}`)
      return { error: { errno: 200, errmsg: '', usermsg: '' } }
    })
    ;({ page, unmount } = mountPanel(ChooseTeamer))
  })

  it('only confirms an unchanged team, but sends a changed one first', async () => {
    await enter(Phase.captainConfirms, 0, [0, 2])
    await tap('确定')
    // `splice(0)` returns the moves and empties the list, so the checks below start from nothing.
    expect(sent.splice(0)).toEqual(['tmconfirm 0,2'])

    // Leaves the phase and enters it again, so that the second half starts with a fresh panel.
    await enter(Phase.waiting, -1)
    await enter(Phase.captainConfirms, 0, [0, 2])
    await tap('修改')
    await tap('确定')
    // The captain has asked for a change but picked nobody yet, so confirming must send nothing.
    expect(sent).toEqual([])
    useGame().setIsChangeTeam(true)
    // Picks seat 4 before seat 1: the request keeps the order of the picks and doesn't sort them.
    for (const index of [4, 1]) {
      useGame().pushChooseTeamerId(100 + index)
      useGame().pushChooseTeamer({ index, avat: '', border: '', id: 100 + index })
    }
    await tap('确定')
    expect(sent).toEqual(['tmsubmit 4,1', 'tmconfirm 4,1'])
    expect(page.querySelector('.sheet')).toBeNull()
  })

  it('locks both votes until the reply, and unlocks them if it is lost', async () => {
    await enter(Phase.teamVote, 1, [1, 2])
    let lose = () => {}
    const lost = new Promise<never>((_, reject) => (lose = () => reject(new Error())))
    // Replaces just the next call. It bypasses the recorder, so this vote doesn't appear in
    // `sent`; later calls are recorded again.
    const submit = vi.mocked($API.game.tSubmit).mockReturnValueOnce(lost)
    await tap('同意')
    await tap('反对')
    // The first vote is still waiting for its reply, so the second tap must not reach the server.
    expect(submit).toHaveBeenCalledOnce()
    lose()
    await vi.advanceTimersByTimeAsync(0)
    // The first vote has counted, although its reply was lost.
    submit.mockResolvedValueOnce({ error: { errno: 500, errmsg: '你已经投过票了', usermsg: '' } })
    // The failed request has unlocked the buttons, so this tap is sent. The server refuses it, and
    // its message must reach the player.
    await tap('反对')
    expect(toast).toHaveBeenLastCalledWith('你已经投过票了')
    await tap('反对')
    // The refusal unlocks the buttons too. The two earlier votes had one-time replies, so the list
    // holds just this last one.
    expect(sent).toEqual(['tmvote 2'])
  })

  it('asks for one vote on each team, even if the phone missed the phases between two votes', async () => {
    await enter(Phase.teamVote, 1, [1, 2])
    await tap('反对')
    expect(sent).toEqual(['tmvote 2'])
    // The same phase with the same captain is still the same vote, so the sheet stays closed.
    // Captain 3 below makes it a new vote, although the phase number never changed.
    await enter(Phase.teamVote, 1, [1, 2])
    expect(page.querySelector('.sheet')).toBeNull()
    await enter(Phase.teamVote, 3, [3, 2])
    expect(page.querySelector('.sheet')).not.toBeNull()
  })
})

describe('a reply that arrives in the next phase', () => {
  // Keeps the next reply of a mocked request open, and returns a function that delivers it as a
  // success. Call it before the tap that sends the request.
  const late = <Reply>(send: { mockReturnValueOnce: (reply: Promise<Reply>) => unknown }) => {
    let answer = () => {}
    send.mockReturnValueOnce(
      new Promise((resolve) => {
        answer = () => resolve({ error: { errno: 200, errmsg: '', usermsg: '' } } as Reply)
      }),
    )
    // A promise runs its executor at once, so `answer` already holds the real resolver here.
    return () => answer()
  }
  const tapFirst = async (page: HTMLElement, text: string) => {
    await vi.advanceTimersByTimeAsync(500)
    const buttons = [...page.querySelectorAll('button')]
    buttons.find((button) => button.textContent?.trim() === text)!.click()
    await vi.advanceTimersByTimeAsync(600)
  }

  // Each row gives the panel, the phase in which the player confirms, the phase that follows, and
  // the request whose reply comes late. That reply must not close the sheet which the next phase
  // has opened in the same panel.
  it.each([
    ['vote', ChooseTeamer, Phase.captainConfirms, Phase.teamVote, 'tSubmit'],
    ['result of the check', GodModal, Phase.goddessPick, Phase.goddessResult, 'godCheck'],
  ] as const)('leaves the %s open', async (_, panel, asked, next, request) => {
    const answer = late(vi.spyOn($API.game, request))
    const game = useGame()
    game.setIsCaptain(1)
    game.setGameSelf({ userGame: { isGoddess: 1 } } as SeatUser)
    game.setCurrentGodSelUser({ index: 2, avat: '', border: '', id: 102 })
    game.setStatusData({ showCheckSeqId: 2 })
    game.setGameStatus(asked)
    const mounted = mountPanel(panel)
    unmount = mounted.unmount
    await tapFirst(mounted.page, '确定')
    expect($API.game[request]).toHaveBeenCalledOnce()
    // The order matters: the phase moves on while the request is still open, and the reply follows
    // 600 ms later.
    game.setGameStatus(next)
    await vi.advanceTimersByTimeAsync(600)
    answer()
    await vi.advanceTimersByTimeAsync(600)
    expect(mounted.page.querySelector('.sheet')).not.toBeNull()
  })

  // This dialog depends on `killModalType` and not on the phase, so here a late reply must still
  // close it.
  it("closes the vote on an early assassination, which doesn't end with the phase", async () => {
    const answer = late(vi.spyOn($API.game, 'submitAction'))
    const game = useGame()
    const dialog = mountPanel(KillBottomModal)
    unmount = dialog.unmount
    game.setStart(true)
    game.setGameStatus(Phase.teamVote)
    game.setKillModalType('fKillQuestion')
    await tapFirst(dialog.page, '同意')
    game.setGameStatus(Phase.missionCards)
    answer()
    await vi.advanceTimersByTimeAsync(600)
    expect(game.killModalType).toBe('')
  })
})

it('the result of the check ignores taps that were meant for the seats, and closes on a later tap', async () => {
  const game = useGame()
  game.setStatusData({ showCheckSeqId: 2 })
  game.setGameStatus(Phase.goddessResult)
  const sheet = mountPanel(GodModal)
  unmount = sheet.unmount
  // The waits add up: the taps come 450, 900 and 1500 ms after the start. The first two must leave
  // the sheet open, and the third must close it.
  for (const [wait, stays] of [
    [450, true],
    [450, true],
    [600, false],
  ] as const) {
    await vi.advanceTimersByTimeAsync(wait)
    sheet.page.querySelector<HTMLElement>('.shade')!.click()
    await vi.advanceTimersByTimeAsync(0)
    // A closing sheet can stay in the page with the class `leaving`, so it counts as closed.
    expect(!!sheet.page.querySelector('.sheet:not(.leaving)')).toBe(stays)
  }
})

it.each([
  ['closes for the captain who gives the sword', Phase.swordGive, { isCaptain: 1 }, false],
  ['closes for the captain who confirms it', Phase.swordConfirm, { isCaptain: 1 }, false],
  ['closes for the holder of the sword', Phase.swordCut, { isSwordHolder: 1 }, false],
  ['stays open for other players', Phase.swordGive, {}, true],
])('the role sheet %s (%i)', async (_, phase, own, stays) => {
  const game = useGame()
  // `closesRoleSheet` reads these flags from `gameSelf`. The last row has no flags, so the same
  // sword phase leaves the sheet open.
  game.setGameSelf({ userGame: { selfRole: 8, ...own } } as SeatUser)
  game.setGameStatus(Phase.captainPicks - 1)
  const sheet = mountPanel(RoleDetail)
  unmount = sheet.unmount
  ;(sheet.panel as { changeAllShow: () => void }).changeAllShow()
  await vi.advanceTimersByTimeAsync(500)
  // Makes sure that the sheet was open at first; otherwise the rows that expect it to close would
  // pass without testing anything.
  expect(sheet.page.querySelector('.sheet')).not.toBeNull()
  game.setGameStatus(phase)
  await vi.advanceTimersByTimeAsync(500)
  expect(!!sheet.page.querySelector('.sheet')).toBe(stays)
})

it('a vote on the early assassination closes when the assassination begins; its notice stays open', async () => {
  const game = useGame()
  const dialog = mountPanel(KillBottomModal)
  unmount = dialog.unmount
  game.setStart(true)
  game.setGameStatus(Phase.missionResult)
  game.setKillModalType('fKillQuestion')
  // A whole minute passes within one phase, to show that the question doesn't time out by itself.
  await vi.advanceTimersByTimeAsync(60_000)
  expect(dialog.page.querySelector('.sheet')).not.toBeNull()
  game.setGameStatus(Phase.beforeAssassination)
  await vi.advanceTimersByTimeAsync(300)
  expect(game.killModalType).toBe('')
  // The notice is set after the phase has changed, so the change that closed the question must not
  // close it as well.
  game.setKillModalType('fKillNotice')
  await vi.advanceTimersByTimeAsync(300)
  expect(dialog.page.querySelector('.sheet')).not.toBeNull()
})

it("shows the result of each captain's team vote, even if the phone missed the phases between", async () => {
  const game = useGame()
  const banner = mountPanel(TeamResults)
  unmount = banner.unmount
  game.setStatusData({ teamResult: 0 })
  // The second round sets the same phase again and changes just the captain. The banner must still
  // open, and must be gone 4100 ms later.
  for (const captain of [1, 2]) {
    game.setCurrentCaptain(captain)
    game.setGameStatus(Phase.teamVoteResult)
    await vi.advanceTimersByTimeAsync(100)
    expect(banner.page.querySelector('.sheet')).not.toBeNull()
    await vi.advanceTimersByTimeAsync(4000)
    expect(banner.page.querySelector('.sheet')).toBeNull()
  }
  // The room continues with its next game.
  game.setGameId(8)
  await vi.advanceTimersByTimeAsync(100)
  // Phase and captain are the same as before, so a new game id alone must not bring the banner
  // back.
  expect(banner.page.querySelector('.sheet')).toBeNull()
})

it("a tap outside closes the player's own proposal, but not a vote; a captain can still pick seats", async () => {
  const game = useGame()
  const dialog = mountPanel(KillBottomModal)
  unmount = dialog.unmount
  game.setStart(true)
  game.setGameStatus(Phase.speeches)
  // Returns the dialog type that is left after the tap; '' means that the tap has closed it.
  const tapOutside = async () => {
    dialog.page.querySelector<HTMLElement>('.shade')!.click()
    await vi.advanceTimersByTimeAsync(300)
    return game.killModalType
  }
  toggleAssassinationDialog()
  await nextTick()
  expect(await tapOutside()).toBe('')

  game.setKillModalType('fKillQuestion')
  await nextTick()
  expect(await tapOutside()).toBe('fKillQuestion')
  // The toggle is for the player's own proposal, so it must not close a running vote either.
  toggleAssassinationDialog()
  expect(game.killModalType).toBe('fKillQuestion')

  game.setIsCaptain(1)
  game.setGameStatus(Phase.captainPicks)
  await nextTick()
  // Without a shade over the room, the captain's taps can reach the seats.
  expect(dialog.page.querySelector('.shade')).toBeNull()
})

it("going back closes the player's own proposal when a team vote has opened below it", async () => {
  const style = document.head.appendChild(document.createElement('style'))
  // Loads the app's real layer styles, since the test depends on which of two open sheets lies on
  // top.
  style.textContent = readFileSync('src/styles/layers.css', 'utf8')
  const game = useGame()
  const panels = mountPanel({ render: () => [h(ChooseTeamer), h(KillBottomModal)] })
  // Removes the styles in the cleanup, so that they don't reach later tests even if this one
  // fails.
  unmount = () => {
    panels.unmount()
    style.remove()
  }
  game.setStart(true)
  toggleAssassinationDialog()
  await nextTick()
  game.setGameStatus(Phase.teamVote)
  await nextTick()
  const isOpen = () => [!!game.killModalType, !!panels.page.querySelector('.sheet .team')]
  expect(isOpen()).toEqual([true, true])
  // One press closes one sheet: the proposal goes, and the team vote below it stays.
  pressBack('backbutton')
  await vi.advanceTimersByTimeAsync(300)
  expect(isOpen()).toEqual([false, true])
})

it('a vote on the early assassination can be sent again if its reply is lost', async () => {
  const game = useGame()
  const dialog = mountPanel(KillBottomModal)
  unmount = dialog.unmount
  game.setStart(true)
  game.setGameStatus(Phase.missionResult)
  game.setKillModalType('fKillQuestion')
  const submit = vi.spyOn($API.game, 'submitAction').mockRejectedValueOnce(new Error())
  submit.mockResolvedValueOnce({ error: { errno: 200, errmsg: '', usermsg: '' } })
  // `left` is the dialog type expected after each tap: the lost reply keeps the question open, the
  // second reply closes it.
  for (const left of ['fKillQuestion', '']) {
    await vi.advanceTimersByTimeAsync(500)
    const buttons = [...dialog.page.querySelectorAll('button')]
    buttons.find((button) => button.textContent?.trim() === '同意')!.click()
    await vi.advanceTimersByTimeAsync(600)
    expect(game.killModalType).toBe(left)
  }
})

describe('the game-over card', () => {
  // A good player in a game that the good camp won, so the card shows a victory. `gId` tells one
  // result from another.
  const result = (gId: number) =>
    ({ gameResult: 1, bolSelfEvil: 0, user: { userGame: { gId, seqId: 0 } } }) as GameOverRes
  const show = async (gId: number) => {
    useGame().setGameOverRes(result(gId))
    await nextTick()
  }

  it('shows each result once, although following a player stores it again', async () => {
    const onClose = vi.fn()
    const card = mountPanel(GameOver, { kind: teamVoteResult(flagship), onClose })
    unmount = card.unmount
    await show(1)
    expect(card.page.querySelector('[alt=胜利]')).not.toBeNull()
    await vi.advanceTimersByTimeAsync(9200)
    expect(onClose).toHaveBeenCalledOnce()
    // Stores a new object with the same `gId`, as happens after following a player. The card must
    // not open, and `onClose` must not run a second time.
    await show(1)
    await vi.advanceTimersByTimeAsync(9200)
    expect([card.page.querySelector('.sheet'), onClose.mock.calls.length]).toEqual([null, 1])
    await show(2)
    expect(card.page.querySelector('.sheet')).not.toBeNull()
  })

  it('is not shown to spectators, who get the result table after a pause', async () => {
    const onClose = vi.fn()
    const card = mountPanel(GameOver, { kind: teamVoteResult(flagship), onClose })
    unmount = card.unmount
    useGame().setBolSpectator(true)
    await show(1)
    expect(card.page.querySelector('.sheet')).toBeNull()
    await vi.advanceTimersByTimeAsync(5000)
    expect(onClose).toHaveBeenCalledOnce()

    // The next game has begun before the pause is over.
    await show(2)
    // Clearing the result during the pause must cancel the pending `onClose`, so the count stays
    // at 1.
    useGame().setGameOverRes(null)
    await vi.advanceTimersByTimeAsync(5000)
    expect(onClose).toHaveBeenCalledOnce()
  })
})
