/*
 * Mounts the user card as a panel and checks it through its buttons, the requests it sends, its
 * toasts and the user in the store. `mount` fills the shared `page`, `unmount` and `open`, so a
 * test has to call it before `open`, `tools` or `tap`. Time is faked, and the API methods are
 * replaced by spies whose replies a test chooses or holds back.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import { $API } from '@/api'
import { storage, toast } from '@/kit'
import type { TakenSeat } from '@/records'
import { mountPanel } from '@/room/testPanel'
import { useGame } from '@/store'
import ClickUserData from './clickUserData.vue'

vi.mock('@/kit', async (original) => ({ ...(await original<object>()), toast: vi.fn() }))

let page: HTMLElement
let unmount = () => {}
let open: (user: TakenSeat) => Promise<void>

/**
 * Id 1 is the player who uses the app, because `isSelf` is derived from the id. A `seqId` of -1
 * makes a spectator.
 */
const person = (tolvaneId: number, seqId: number, isHost: 0 | 1 = 0) =>
  ({
    isEmpty: 0,
    isSelf: Number(tolvaneId === 1),
    isHost,
    userBase: { tolvaneId, nickName: `${tolvaneId}` },
    userGame: { seqId },
    userFollow: { hasFollow: 0 },
  }) as TakenSeat

const mount = (props = {}) => {
  const mounted = mountPanel(ClickUserData, props)
  ;({ page, unmount } = mounted)
  const card = mounted.panel as unknown as { changeAllShow(user: TakenSeat): void }
  // Waits for Vue to render, so that the buttons of the new card can be looked up afterwards.
  open = async (user) => {
    card.changeAllShow(user)
    await nextTick()
  }
}
const tools = () => [...page.querySelectorAll('nav button')].map((tool) => tool.textContent)
/**
 * Throws if no button has this name, so a successful tap also proves that the button was there.
 * The 600 ms afterwards let replies be handled, and are longer than the 550 ms after which the
 * buttons are expected to be unlocked below.
 */
const tap = async (name: string) => {
  const buttons = [...page.querySelectorAll('button')]
  buttons.find((button) => button.textContent?.trim() === name)!.click()
  await vi.advanceTimersByTimeAsync(600)
}
const reply = (errno: number) => ({ error: { errno, errmsg: '', usermsg: '' } })

beforeEach(() => {
  vi.useFakeTimers()
  setActivePinia(createPinia())
  vi.spyOn($API.statistics, 'submit').mockResolvedValue(reply(200))
  // With this flag, `askPositionOnce` returns before it asks for a position.
  storage.set('positionAvailableStatusLocation', true)
})
afterEach(() => {
  // Comes first, so that whatever the card does while closing still meets the fake clock and the
  // spies.
  unmount()
  vi.useRealTimers()
  vi.restoreAllMocks()
})

/**
 * The order is that of the buttons on the card. The cases cut the list from its end: two buttons
 * leave out handing over the host's role, one leaves just the report.
 */
const all = ['举报', '踢出', '转交房主']
it.each([
  ['the host before a game', { host: 1, runs: false, seat: 3 }, all],
  ['the host, for a spectator', { host: 1, runs: false, seat: -1 }, all.slice(0, 2)],
  ['the host during a game', { host: 1, runs: true, seat: 3 }, all.slice(0, 1)],
  [
    'the host while the roles are picked',
    { host: 1, runs: false, seat: 3, phase: 3000 },
    all.slice(0, 1),
  ],
  ['a player', { host: 0, runs: false, seat: 3 }, all.slice(0, 1)],
  [
    'the host of a room that removes spectators at any time',
    { host: 1, runs: true, seat: -1, props: { kicksSpectators: true } },
    all.slice(0, 2),
  ],
] as const)(
  'shows the right buttons to %s',
  async (_who, { host, runs, seat, ...rest }, expected) => {
    mount('props' in rest ? rest.props : {})
    useGame().setGameSelf(person(1, 0, host))
    useGame().setStart(runs)
    // Here the game hasn't started according to `setStart`, but the phase alone has to hide the
    // host's buttons.
    if ('phase' in rest) useGame().setGameStatus(rest.phase)
    await open(person(2, seat))
    expect(tools()).toEqual(expected)
    // On the player's own card, even a host gets nothing but the report button.
    await open(person(1, 0, host))
    expect(tools()).toEqual(['举报'])
  },
)

it("locks the host's buttons until quick taps that began on a seat are over", async () => {
  mount()
  useGame().setGameSelf(person(1, 0, 1))
  await open(person(2, 3))
  await vi.advanceTimersByTimeAsync(300)
  page.querySelector('.pane')!.dispatchEvent(new Event('pointerdown', { bubbles: true }))
  // Now 750 ms have passed since the card opened, but just 450 ms since the press: the buttons
  // must still be locked. 100 ms later they must be free. The report button is outside the locked
  // group throughout.
  await vi.advanceTimersByTimeAsync(450)
  const waiting = page.querySelector('nav .tap-locked')!
  expect([...waiting.children].map(({ textContent }) => textContent)).toEqual(['踢出', '转交房主'])
  await vi.advanceTimersByTimeAsync(100)
  expect(page.querySelector('nav .tap-locked')).toBeNull()
})

it("keeps a refused or lost report open, and doesn't close the next card after a sent one", async () => {
  const send = vi.spyOn($API.game, 'interest').mockResolvedValue(reply(500))
  mount()
  await open(person(2, 3))
  await tap('举报')
  // No reason has been chosen yet, so nothing may be sent.
  await tap('提交')
  expect(send).not.toHaveBeenCalled()
  await tap('其他')
  await tap('提交')
  expect(send).toHaveBeenLastCalledWith(expect.objectContaining({ yUId: 2, option: 6 }))
  send.mockRejectedValueOnce('lost')
  // This tap needs the form to be still open after the refusal with 500, and the tap after the
  // next reply needs it to be open after the loss.
  await tap('提交')
  expect(toast).toHaveBeenLastCalledWith('网络状况不佳，请检查后重试')
  send.mockResolvedValue(reply(201))
  await tap('提交')
  await open(person(3, 4))
  // Long enough for a delayed closing of the sent report to hit the card of player 3, if it
  // weren't tied to its own card.
  await vi.advanceTimersByTimeAsync(2000)
  expect(useGame().showUserData?.userBase.tolvaneId).toBe(3)
  expect(page.textContent).not.toContain('举报原因')
})

it('shows whether a player was removed when the reply is lost', async () => {
  const game = useGame()
  const guest = person(2, 3)
  const sit = (...user: TakenSeat[]) => game.setGameUserList({ userNum: user.length, user })
  const send = vi.spyOn($API.game, 'submitAction')
  mount()
  game.setInGame(true)
  game.setGameSelf(person(1, 0, 1))
  sit(guest)
  await open(guest)

  send.mockRejectedValueOnce('lost')
  await tap('踢出')
  // The guest is still in the list of seats, so the lost reply has to end as a failure.
  await vi.advanceTimersByTimeAsync(3000)
  expect(toast).toHaveBeenLastCalledWith('网络状况不佳，请检查后重试')

  // This request never gets a reply. The second tap must not send another: the two expected calls
  // are the lost one and this one.
  send.mockReturnValueOnce(new Promise(() => {}))
  await tap('踢出')
  await tap('踢出')
  expect(send).toHaveBeenCalledTimes(2)
  // The guest's disappearance from the seats is the sole sign that the removal worked.
  sit()
  await vi.advanceTimersByTimeAsync(10)
  expect(toast).toHaveBeenLastCalledWith('踢出房间成功！')
})

it('shows a late reply only on the card that sent the request', async () => {
  let answer: (answer: ReturnType<typeof reply>) => void = () => {}
  // Keeps `resolve`, so that the reply can be sent after another card has opened.
  vi.spyOn($API.game, 'interest').mockReturnValue(new Promise((resolve) => (answer = resolve)))
  mount()
  await open(person(2, 3))
  await tap('关注')
  await open(person(3, 4))
  answer(reply(200))
  await vi.advanceTimersByTimeAsync(10)
  // Compares the whole user, so a `userFollow` meant for player 2 would show up here.
  expect(useGame().showUserData).toEqual(person(3, 4))
})
