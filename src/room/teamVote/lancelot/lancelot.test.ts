/*
 * Tests the Lancelot variant on two levels. The first tests feed rounds and announcements through
 * `takeCamps` into the store, then read sides, refused cards, role lines and the tip. The last two
 * mount the sword sheet for the player in seat 0 and check what the captain can send and what the
 * holder can choose. Each test starts with a new store and with `lancelot` as the current variant.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import { $API } from '@/api'
import { type SeatUser, type TeamVoteStatus, TeamVotePhase as Phase } from '@/records'
import { useGame } from '@/store'
import { mountPanel } from '@/room/testPanel'
import { isEvilNow, setVariant } from '../variant'
import { takeCamps } from './camps'
import SwordSheet from './SwordSheet.vue'
import { lancelot } from './variant'

beforeEach(() => {
  setActivePinia(createPinia())
  setVariant(lancelot)
})

/**
 * Fills in just the fields that `takeCamps` reads. Without `roleChangeRule` the stored rule is
 * empty, so nobody changes sides.
 */
const enterRound = (
  round: number,
  roleChangeRule?: string,
  announce?: string,
  status: number = Phase.swordGive,
) => takeCamps({ game: { status, round, roleChangeRule, announce } } as TeamVoteStatus)

it('the Lancelots change sides before certain missions, and must play the card of their side', () => {
  // The digits of '01001' mark swaps before missions 2 and 5. Role 12 is therefore good in round
  // 1, evil in rounds 2 to 4, and good again in round 5, when the second swap cancels the first.
  // Roles 8 and 4 never change.
  const sides = [1, 2, 3, 4, 5].map((round) => {
    enterRound(round, '01001')
    return [isEvilNow(12), isEvilNow(13), isEvilNow(8), isEvilNow(4)].map(Number).join('')
  })
  expect(sides).toEqual(['0101', '1001', '1001', '1001', '0101'])
  const cards = (role: number) => ([1, 2] as const).map((vote) => lancelot.refuseCard(role, vote))
  expect(cards(13)).toEqual(['坏兰无法投好票', undefined])
  expect(cards(12)).toEqual([undefined, '好兰无法投坏票'])
  expect(cards(8)).toEqual([undefined, '好人无法投坏票'])
  enterRound(5)
  expect(isEvilNow(12)).toBe(false)
})

it('lists the roles that are dealt', () => {
  expect(lancelot.roleLines(8, { 8: '2' })[0]).toBe('坏人：莫甘娜，坏兰斯洛特，黑老大')
  expect(lancelot.roleLines(8, { 8: '7' })[0]).toBe('坏人：莫甘娜，坏兰斯洛特')
  for (const players of lancelot.sizes) {
    const { good, evil, servants } = lancelot.lineUp(players, {})
    expect(good.length + evil.length + servants).toBe(players)
  }
})

it('keeps the tip of a sword phase until the server sends an announcement', () => {
  useGame().setTip('队长分配宝剑中')
  enterRound(1, '', '')
  expect(useGame().tip).toBe('队长分配宝剑中')
  enterRound(1, '', '1号队长')
  // This announcement must be ignored, because a speech phase is not a sword phase.
  enterRound(1, '', '2号队长', Phase.speeches)
  expect(useGame().tip).toBe('1号队长')
})

/**
 * Four seats: 0 to 2 are in the team and 3 is outside it. A `holder` of -1 matches no seat, so
 * nobody has the sword yet.
 */
const seats = (captain: number, holder: number) =>
  [0, 1, 2, 3].map(
    (seqId) =>
      ({
        isEmpty: 0,
        userBase: { tolvaneId: 100 + seqId },
        userGame: {
          seqId,
          isCaptain: Number(seqId === captain),
          isMember: Number(seqId < 3),
          isSwordHolder: Number(seqId === holder),
        },
      }) as SeatUser,
  )

/**
 * `openSheet` replaces this, so that `afterEach` removes the sheet even when an expectation fails.
 */
let unmount = () => {}
afterEach(() => {
  unmount()
  vi.useRealTimers()
  vi.restoreAllMocks()
})

const openSheet = async (phase: number, captain: number, holder: number) => {
  vi.useFakeTimers()
  const game = useGame()
  const user = seats(captain, holder)
  game.setGameUserList({ userNum: 4, user })
  game.setGameSelf(user[0])
  game.setGameStatus(phase)
  const mounted = mountPanel(SwordSheet)
  unmount = mounted.unmount
  await nextTick()
  const { page } = mounted
  const tap = async (name: string) => {
    const buttons = [...page.querySelectorAll('button')]
    buttons.find((one) => one.textContent?.includes(name))!.click()
    await vi.advanceTimersByTimeAsync(600)
  }
  return { page, tap, isOpen: () => !!page.querySelector('.sheet') }
}

it('the captain can give the sword again if the request was refused or its reply lost', async () => {
  const { tap, isOpen } = await openSheet(Phase.swordGive, 0, -1)
  const reply = (errno: number) => ({ error: { errno, errmsg: '', usermsg: 'no' } })
  // The three requests meet a lost reply, a refusal and a success, in this order.
  const send = vi
    .spyOn($API.game, 'seqaction')
    .mockRejectedValueOnce(new Error())
    .mockResolvedValueOnce(reply(500))
    .mockResolvedValue(reply(200))
  await tap('确定')
  // Confirming before a seat is chosen must send nothing.
  expect(send).not.toHaveBeenCalled()
  useGame().setCurrentSwordUser({ index: 2, avat: '', border: '', id: 102 })
  await nextTick()
  await tap('确定')
  await tap('确定')
  expect(isOpen()).toBe(true)
  await tap('确定')
  expect(isOpen()).toBe(false)
  // The choice has to survive both failures: all three requests name seat 2, and only the success
  // clears it.
  expect(send.mock.calls.map(([{ actionType, seqId }]) => [actionType, seqId])).toEqual(
    Array(3).fill(['swordsubmit', 2]),
  )
  expect(useGame().currentSwordUser).toBeNull()
})

it('the holder of the sword can choose among the cards of the other members', async () => {
  const { page } = await openSheet(Phase.swordCut, 1, 0)
  const cards = [...page.querySelectorAll('.cards button')].map((card) =>
    card.getAttribute('aria-label'),
  )
  // The player's own card (1号) and seat 3, which is outside the team, are missing. Labels count
  // from 1, so seats 1 and 2 read 2号 and 3号.
  expect(cards).toEqual(['2号的任务票', '3号的任务票'])
  expect(page.querySelectorAll('footer button')).toHaveLength(1)
})
