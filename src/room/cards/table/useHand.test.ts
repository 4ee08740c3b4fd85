/*
 * Runs `useHand` inside a component that renders nothing and plays the server's part: `setStatus`
 * stores a hand and a turn, while spies on the API decide if and when a move is answered. The main
 * subject is the order in which a status and the reply to a play arrive. Each test starts in round
 * 1, on the turn of seat 0, with five cards including two kings.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { defineComponent, nextTick } from 'vue'
import { $API } from '@/api'
import { setForeground } from '@/kit/pages'
import type { TakenSeat } from '@/records'
import { mountPanel } from '@/room/testPanel'
import { useGame } from '@/store'
import { useHand } from './useHand'

vi.mock('@/kit', async (kit) => ({ ...(await kit<object>()), toast: vi.fn() }))

const onPlay = vi.fn()
let table: ReturnType<typeof useHand>
let unmount: () => void

/** Applies a status with the cards of seat 0, and with the seat whose turn it is. */
const setStatus = async (userCards: string, turn = 0) => {
  const game = useGame()
  const userGame = { seqId: 0, userCards: userCards.split(',') }
  game.setGameSelf({ isSelf: 1, isEmpty: 0, userGame } as unknown as TakenSeat)
  game.setVideoSeqId(turn)
  game.setGameStatus(4000)
  // `useHand` follows the store through watchers, which have run after this tick.
  await nextTick()
}
const cards = () => table.hand.value.map(({ card }) => card).join()
const picked = () => table.hand.value.filter(({ isPicked }) => isPicked).length
/**
 * The item is read from the hand at each step, because a toggle replaces the hand with a new
 * array.
 */
const pick = (...places: number[]) =>
  places.forEach((place) => table.toggle(table.hand.value[place]))
const replyWith = (errno: number) =>
  vi
    .spyOn($API.gameH, 'produce')
    .mockResolvedValueOnce({ error: { errno, errmsg: '', usermsg: '' } })

beforeEach(async () => {
  setActivePinia(createPinia())
  onPlay.mockClear()
  ;({ unmount } = mountPanel(
    defineComponent(() => {
      table = useHand(onPlay)
      return () => null
    }),
  ))
  useGame().setRound(1)
  await setStatus('K,Joker,A,K,Q')
})
afterEach(() => {
  unmount()
  vi.restoreAllMocks()
})

it('plays the picked cards once, even if an outdated status still contains them', async () => {
  pick(0, 1)
  // The cards are equal to those in the hand, so the hand isn't rebuilt and the picks survive.
  await setStatus('K,Joker,A,K,Q')
  expect(picked()).toBe(2)
  const produce = replyWith(200)
  await table.produce()
  expect(produce.mock.calls[0][0]).toMatchObject({ cards: 'K,Joker' })
  expect([cards(), table.canMove.value]).toEqual(['A,K,Q', false])

  // An outdated status: it has five cards in the round of the play, but only three should be left,
  // so it is ignored.
  await setStatus('K,Joker,A,K,Q')
  expect(cards()).toBe('A,K,Q')
  // Three cards confirm the play. The player can move again once the turn is back at seat 0.
  await setStatus('A,K,Q', 1)
  await setStatus('A,K,Q')
  expect([cards(), table.canMove.value]).toEqual(['A,K,Q', true])
  expect(onPlay.mock.calls).toEqual([[['K', 'Joker']]])
})

it('removes one of two equal cards, even if a status arrives before the reply', async () => {
  pick(0)
  vi.spyOn($API.gameH, 'produce').mockImplementationOnce(async () => {
    // The watcher removes the K and reports it while the play still waits for its reply. `produce`
    // then finds four cards instead of five and stops, so `onPlay` isn't called twice.
    await setStatus('Joker,A,K,Q')
    return { error: { errno: 200, errmsg: '', usermsg: '' } }
  })
  await table.produce()
  expect(cards()).toBe('Joker,A,K,Q')
  expect(onPlay.mock.calls).toEqual([[['K']]])
})

it("a play without a reply doesn't lock the next turn", async () => {
  pick(0)
  vi.spyOn($API.gameH, 'produce').mockReturnValueOnce(new Promise(() => {}))
  void table.produce()
  expect(table.choice('produce')).toEqual({ disabled: true, 'aria-busy': true })
  // The change of turn clears the sent move, which unlocks the buttons although the promise never
  // settles.
  await setStatus('Joker,A,K,Q', 1)
  await setStatus('Joker,A,K,Q')
  expect(table.choice('produce')).toEqual({ disabled: false, 'aria-busy': false })
})

it("doesn't challenge a play that the player hasn't seen because another app was open", async () => {
  const question = vi.spyOn($API.gameH, 'question')
  setForeground(false)
  setForeground(true)
  // Not awaited yet, so that a newer status can arrive first. It takes a K from the hand and
  // thereby changes the key that `useHand` passes to `useMove`.
  const challenged = table.question()
  useGame().setNewestStatus({ gId: 1, serverTime: 1 })
  await setStatus('Joker,A,K,Q')
  await challenged
  expect(question).not.toHaveBeenCalled()
})

it('keeps the picked cards after a refused play, and lets the player pick at most three', async () => {
  // The fourth pick exceeds the limit of three and is turned down.
  pick(0, 1, 2, 3)
  expect(picked()).toBe(3)
  replyWith(500)
  await table.produce()
  expect([cards(), picked(), table.canMove.value]).toEqual(['K,Joker,A,K,Q', 3, true])
  expect(onPlay).not.toHaveBeenCalled()
})

it('shows the card that the server has played because the time was up', async () => {
  pick(4)
  // The player had picked the Q, but the status lacks a K. The missing card is what counts as
  // played, and the pick is dropped.
  await setStatus('Joker,A,K,Q', 1)
  expect([cards(), picked()]).toEqual(['Joker,A,K,Q', 0])
  expect(onPlay.mock.calls).toEqual([[['K']]])
})
