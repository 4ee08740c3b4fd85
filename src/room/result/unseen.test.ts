/*
 * Checks when the result card, the result table and the ranking open and close, in fake time. A
 * result enters through `setGameOverRes`, and null stands for the start of the next game. The
 * foreground state is not part of the store, so a new Pinia doesn't reset it and `afterEach` has
 * to.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import { setForeground } from '@/kit/pages'
import type { GameOverRes } from '@/records'
import GameFinish from '@/room/cards/screen/GameFinish.vue'
import { autoStorytellerResult } from '@/room/storyteller/resultKind'
import { teamVoteResult } from '@/room/teamVote/resultKind'
import { flagship } from '@/room/teamVote/variant'
import { mountPanel } from '@/room/testPanel'
import { useGame } from '@/store'
import GameOver from './gameOver.vue'
import GameRes from './gameRes.vue'

const result = { gameResult: 1, user: { userGame: { gId: 7 } } } as unknown as GameOverRes

beforeEach(() => {
  vi.useFakeTimers()
  setActivePinia(createPinia())
})
afterEach(() => {
  void setForeground(true)
  vi.useRealTimers()
})

it.each([
  ['card', GameOver, { kind: autoStorytellerResult }],
  ['table', GameRes, { kind: autoStorytellerResult }],
  ['ranking', GameFinish, {}],
])(
  'the %s stays open while another app is open, and closes with the next game',
  async (_, part, props) => {
    const { page, panel, unmount } = mountPanel(part, props)
    const isOpen = () => !!page.querySelector('[role="dialog"]')
    const end = async () => {
      useGame().setGameOverRes(result)
      await nextTick()
      // The table is opened by this call, while the card and the ranking need only the result.
      if (part === GameRes) (panel as { changeAllShow(): void }).changeAllShow()
      await vi.advanceTimersByTimeAsync(2000)
    }
    await end()
    void setForeground(false)
    // These 30 s must not use up the display time: the part is still open 2.9 s after the return,
    // and closed after 3.3 s.
    await vi.advanceTimersByTimeAsync(30_000)
    void setForeground(true)
    await vi.advanceTimersByTimeAsync(2900)
    expect(isOpen()).toBe(true)
    await vi.advanceTimersByTimeAsync(400)
    expect(isOpen()).toBe(false)

    // After null, a second result must open the part again. The next null closes it within 300 ms,
    // without waiting for its display time.
    useGame().setGameOverRes(null)
    await nextTick()
    await end()
    expect(isOpen()).toBe(true)
    useGame().setGameOverRes(null)
    await vi.advanceTimersByTimeAsync(300)
    expect(isOpen()).toBe(false)
    unmount()
  },
)

// In these rows only seat -1 together with role 0 skips the card. A seat or a known role is enough
// to show it.
it.each([
  ['a spectator who has taken a seat since', { seqId: -1, selfRole: 0 }, false],
  ['a player whose role is unknown', { seqId: 2, selfRole: 0 }, true],
  ['a player who has left the seat', { seqId: -1, selfRole: 3 }, true],
])('%s, %o, sees the result card: %s', async (_, own, isShown) => {
  const onClose = vi.fn()
  const { page, unmount } = mountPanel(GameOver, { kind: autoStorytellerResult, onClose })
  const user = { userGame: { gId: 7, ...own } }
  useGame().setGameOverRes({ ...result, user, bolSelfBad: 0 } as GameOverRes)
  await vi.advanceTimersByTimeAsync(200)
  expect(!!page.querySelector('[role="dialog"]')).toBe(isShown)
  // `close` opens the result table. If the card is skipped, `tablePause` delays `close`.
  expect(onClose).toHaveBeenCalledTimes(isShown ? 0 : 1)
  unmount()
})

it('the result table stays open while the player reads the code of the prize', async () => {
  const kind = teamVoteResult(flagship)
  const { page, panel, unmount } = mountPanel(GameRes, { kind })
  const tap = (name: string) =>
    [...page.querySelectorAll('button')].find(({ textContent }) => textContent === name)!.click()
  // Seat 2 equals `niceMvpSeqId` and the player isn't evil, so he is the MVP and gets the prize
  // button.
  const user = { userGame: { gId: 7, seqId: 2 } }
  useGame().setGameOverRes({ ...result, user, bolSelfEvil: 0, niceMvpSeqId: 2 } as GameOverRes)
  ;(panel as { changeAllShow(): void }).changeAllShow()
  await nextTick()
  tap('进群领mvp奖励')
  // Almost four times `tableTime` passes while the code is shown. After 取消 a full `tableTime`
  // runs: the result is still there 100 ms before its end, and null at the end.
  await vi.advanceTimersByTimeAsync(4 * kind.tableTime - 100)
  expect(page.textContent).toContain('领奖码：7')
  tap('取消')
  await vi.advanceTimersByTimeAsync(kind.tableTime - 100)
  expect(useGame().gameOverRes).not.toBeNull()
  await vi.advanceTimersByTimeAsync(100)
  expect(useGame().gameOverRes).toBeNull()
  unmount()
})
