/*
 * Runs the logic of the assassination sheet inside an empty component, with queued server answers
 * and fake timers, and checks what the player would see: whether the sheet is open, its mode and
 * whether the target is locked. The sheet is mounted before a test calls `begin`, since it opens
 * when the phase changes. The timer steps follow the sheet's own delays: 1500 ms until the payment
 * is asked for and a few seconds until the result closes.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { defineComponent, nextTick } from 'vue'
import { $API } from '@/api'
import { storage } from '@/kit'
import { type SeatUser, TeamVotePhase as Phase } from '@/records'
import { type SeatPick, useGame } from '@/store'
import { mountPanel } from '@/room/testPanel'
import { ownPickRule } from './seatRules'
import { useAssassination } from './useAssassination'

const target: SeatPick = { index: 3, avat: '', border: '', id: 103 }

let assassination: ReturnType<typeof useAssassination>
let unmount: () => void
let account = 0

/**
 * Queues one reply per code, in order. A second call in the same test returns the same spy, so its
 * calls add up.
 */
const answers = (...codes: number[]) => {
  const attack = vi.spyOn($API.game, 'attack')
  for (const errno of codes)
    attack.mockResolvedValueOnce({ error: { errno, errmsg: '', usermsg: '' } })
  return attack
}

const begin = async (attackCoin: number) => {
  const game = useGame()
  // An `attackCoin` of 0 makes the choice free; above that, the sheet asks for the payment first.
  game.setGameSelf({ userGame: { seqId: 0, selfRole: 4, attackCoin } } as SeatUser)
  game.setGameStatus(Phase.assassinationPick)
  // Lets the sheet react to the phase and open before the player chooses.
  await nextTick()
  game.setCurrentSelKillUser(target)
}

beforeEach(() => {
  vi.useFakeTimers()
  setActivePinia(createPinia())
  storage.clear()
  storage.set('uid', `player ${++account}`)
  vi.spyOn($API.user, 'getUserInfo').mockRejectedValue(undefined)
  vi.spyOn($API.statistics, 'submit').mockResolvedValue(undefined)
  const Sheet = defineComponent(() => {
    assassination = useAssassination(() => {})
    return () => null
  })
  ;({ unmount } = mountPanel(Sheet))
})
afterEach(() => {
  unmount()
  vi.useRealTimers()
  vi.restoreAllMocks()
})

it('keeps a target that costs diamonds until it is paid, even with gold diamonds', async () => {
  const attack = answers(435, 200)
  await begin(10)
  void assassination.sureKill()
  // The sheet closes at once and the payment is due at 1500 ms: nothing may be sent in between.
  await vi.advanceTimersByTimeAsync(1000)
  expect([assassination.allShow.value, attack.mock.calls.length]).toEqual([false, 0])

  await vi.advanceTimersByTimeAsync(500)
  expect([assassination.show.value, assassination.mode.value]).toEqual([true, 'killPay'])
  await assassination.sureKillPay()
  await vi.advanceTimersByTimeAsync(400)
  // The reply 435 leads to this dialog; its button repeats the request for the same seat, which
  // gives the two calls with 3.
  document.querySelector<HTMLElement>('.mixed-payment button')!.click()
  await vi.advanceTimersByTimeAsync(0)

  expect(attack.mock.calls.map(([{ seqId }]) => seqId)).toEqual([3, 3])
  expect([assassination.mode.value, useGame().isLockKill]).toEqual(['selKill', true])
  expect(useGame().currentSelKillUser).toEqual(target)
})

it('a player who cancels the payment can choose and pay for another target', async () => {
  const attack = answers(200)
  await begin(10)
  void assassination.sureKill()
  // The player's pick counts as done while the payment is pending, and is open again after the
  // cancel.
  expect(ownPickRule()?.isDone?.()).toBe(true)
  await vi.advanceTimersByTimeAsync(1500)
  assassination.closeKill()
  expect(ownPickRule()?.isDone?.()).toBe(false)
  // No timer left over from `sureKill` may close or switch the sheet after the cancel.
  await vi.advanceTimersByTimeAsync(1000)
  expect([assassination.show.value, assassination.mode.value]).toEqual([true, 'selKill'])

  useGame().setCurrentSelKillUser({ ...target, index: 1 })
  void assassination.sureKill()
  await vi.advanceTimersByTimeAsync(1500)
  await assassination.sureKillPay()
  expect(attack.mock.calls.map(([{ seqId }]) => seqId)).toEqual([1])
})

it('sends a free choice at once, and the player can send it again if the reply is lost', async () => {
  const attack = answers().mockRejectedValueOnce(new Error('no answer'))
  await begin(0)
  const sent = assassination.sureKill()
  expect(assassination.choice('target')).toEqual({ disabled: true, 'aria-busy': true })
  await sent
  expect(assassination.choice('target').disabled).toBe(false)
  answers(200)
  await assassination.sureKill()
  expect([attack.mock.calls.length, useGame().isLockKill]).toEqual([2, true])
})

it('a paid choice whose reply was lost is locked when a status says that it is final', async () => {
  answers().mockRejectedValueOnce(new Error('no answer'))
  await begin(10)
  void assassination.sureKill()
  await vi.advanceTimersByTimeAsync(1500)
  await assassination.sureKillPay()
  const tell = async (launchPreAttackFlag: 0 | 1) => {
    const mark = { launchAttackSeqId: 0, launchPreAttackFlag }
    const userGame = { seqId: 3, attackData: [mark] }
    const seat = { isEmpty: 0, userBase: { tolvaneId: 103 }, userGame }
    useGame().setGameUserList({ userNum: 1, user: [seat as unknown as SeatUser] })
    await nextTick()
    return [assassination.mode.value, useGame().isLockKill]
  }
  // Flag 1 means that the target isn't final, so the sheet keeps asking for the payment; flag 0
  // locks it without a reply to the request.
  expect(await tell(1)).toEqual(['killPay', false])
  expect(await tell(0)).toEqual(['selKill', true])
})

it('paying again after a lost reply is no consent to pay with gold diamonds', async () => {
  storage.set('userInfo', { userBase: {}, userAsset: { coinNum: 0, goldCoinNum: 50 } } as never)
  const attack = answers().mockRejectedValueOnce(new Error('no answer'))
  await begin(10)
  void assassination.sureKill()
  await vi.advanceTimersByTimeAsync(1500)
  await assassination.sureKillPay()
  // Must stop before the request: the balance is 0 diamonds and 50 gold ones against a price of
  // 10, and the player hasn't agreed to use gold.
  await assassination.sureKillPay()
  expect(attack).toHaveBeenCalledOnce()
})

it("a late reply doesn't change the sheet with the result of the assassination", async () => {
  let refuse = () => {}
  // The executor runs at once, so `refuse` already rejects this reply when the test calls it.
  answers().mockReturnValueOnce(new Promise((_, reject) => (refuse = () => reject(new Error()))))
  await begin(0)
  const sent = assassination.sureKill()
  useGame().setStatusData({ killResult: 0, killSeqId: -1 })
  useGame().setGameStatus(Phase.assassinationResult)
  await nextTick()
  refuse()
  await sent
  expect([assassination.show.value, assassination.mode.value]).toEqual([true, 'killRes'])
  // The result is shown for 5 seconds; the rest leaves time for the closing.
  await vi.advanceTimersByTimeAsync(6000)
  expect(assassination.show.value).toBe(false)
})
