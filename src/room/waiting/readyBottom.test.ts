/*
 * Mounts the panel as the host of a waiting room, taps `.main` and checks whether a start request
 * goes out or a toast appears. The store sets the scene: the phase, the player's own seat and the
 * seat list, all filled in before mounting.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import { $API } from '@/api'
import type { ApiReply, SeatUser } from '@/records'
import { mountPanel } from '@/room/testPanel'
import { useGame } from '@/store'
import ReadyBottom from './readyBottom.vue'

const kit = vi.hoisted(() => ({ toast: vi.fn() }))
vi.mock('@/kit', async (original) => ({ ...(await original<object>()), toast: kit.toast }))

const player = { isEmpty: 0, userGame: { isReady: 1 } } as unknown as SeatUser

it('ignores further taps while the game is starting, and stops waiting when it has started', async () => {
  setActivePinia(createPinia())
  vi.useFakeTimers()
  const game = useGame()
  game.setGameId(7)
  game.setInGame(true)
  game.setGameStatus(1000)
  game.setGameSelf({ isHost: 1 } as SeatUser)
  game.setGameUserList({ userNum: 2, user: [player, player] })
  const submit = vi.spyOn($API.game, 'submitAction')
  // The request never settles, so only the change of phase below can end the waiting.
  submit.mockReturnValue(new Promise<ApiReply>(() => {}))
  const { page, unmount } = mountPanel(ReadyBottom, { fewestPlayers: 2 })
  const start = page.querySelector<HTMLElement>('.main')!
  const waits = () => document.body.textContent?.includes('正在开始游戏')

  start.click()
  // The second tap comes 600 ms after the first, while the request is still open, and must not
  // send another.
  await vi.advanceTimersByTimeAsync(600)
  start.click()
  await vi.advanceTimersByTimeAsync(600)
  expect([submit.mock.calls.length, waits()]).toEqual([1, true])

  // Any phase above the waiting phase counts as started, even though no reply has arrived.
  game.setGameStatus(1500)
  await vi.advanceTimersByTimeAsync(600)
  await nextTick()
  expect([start.getAttribute('aria-busy'), waits()]).toEqual(['false', false])
  expect(kit.toast).not.toHaveBeenCalled()
  unmount()
  vi.useRealTimers()
})

it("shows that a player isn't ready, even if that player is offline", async () => {
  setActivePinia(createPinia())
  vi.useFakeTimers()
  const game = useGame()
  game.setGameStatus(1000)
  game.setGameSelf({ isHost: 1 } as SeatUser)
  // This player is both offline and not ready. The two ready players alone would reach
  // `fewestPlayers`, so the toast shows that the offline one still blocks the start.
  const offline = { isEmpty: 0, userGame: { isReady: 0, isOffline: 1 } } as unknown as SeatUser
  game.setGameUserList({ userNum: 3, user: [player, player, offline] })
  game.setOfflinePlayer([offline])
  const { page, unmount } = mountPanel(ReadyBottom, { fewestPlayers: 2 })
  page.querySelector<HTMLElement>('.main')!.click()
  expect(kit.toast).toHaveBeenCalledWith('有玩家未准备/房间玩家不足')
  unmount()
  vi.useRealTimers()
})

it.each([
  ['can start', [player, player], 1],
  ['has to wait for one more player', [{ isEmpty: 1 } as SeatUser, player], 0],
  [
    'has to wait for the player on the first seat',
    [{ ...player, userGame: { isReady: 0 } } as SeatUser, player],
    0,
  ],
])('a host who counts as ready and sits last %s', async (_, others, starts) => {
  setActivePinia(createPinia())
  const game = useGame()
  game.setGameStatus(1000)
  game.setGameSelf({ isHost: 1 } as SeatUser)
  // The host's own `isReady` is 0: only `isHostReady` makes the host count. Two ready players plus
  // the host give the 3 needed; with an empty seat there are only 2.
  const host = { isSelf: 1, isEmpty: 0, userGame: { isReady: 0 } } as unknown as SeatUser
  game.setGameUserList({ userNum: 3, user: [...others, host] })
  // The reset drops calls recorded by earlier tests on the same spy, which would otherwise count
  // towards `starts`.
  const submit = vi.spyOn($API.game, 'submitAction').mockReset()
  submit.mockReturnValue(new Promise<ApiReply>(() => {}))
  const { page, unmount } = mountPanel(ReadyBottom, { fewestPlayers: 3, isHostReady: true })
  page.querySelector<HTMLElement>('.main')!.click()
  await nextTick()
  expect(submit).toHaveBeenCalledTimes(starts)
  unmount()
})
