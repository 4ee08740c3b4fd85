/*
 * Mounts the room page with a mocked voice composable, so that a test can start the player's turn
 * to speak by setting one shared ref, and checks what the page closes, locks and focuses in
 * response. A fresh store with a single private chat is filled before each mount. Fake timers let
 * the tests look at the page both while taps are still locked and after the lock has ended.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { nextTick, ref } from 'vue'
import { mountPanel } from '@/room/testPanel'
import { useGame } from '@/store'
import AutoStorytellerRoom from './AutoStorytellerRoom.vue'

/**
 * Vitest hoists `vi.mock` above this declaration. That works because the mocked function reads the
 * ref only when the page is mounted. All tests share the ref, so `beforeEach` resets it.
 */
const isTurnToSpeak = ref(false)
vi.mock('./useAutoStorytellerRoom', () => ({
  useAutoStorytellerRoom: () => ({
    isReady: ref(true),
    leadsBack: () => true,
    moveTo: () => {},
    voice: {
      isSay: ref(false),
      isMicrophoneLocked: ref(false),
      ifAudioPlay: ref(false),
      isTurnToSpeak,
    },
  }),
}))
vi.mock('@/room/gifts/giftsList.vue', () => ({ default: () => null }))

let page: HTMLElement
let unmount: () => void
beforeEach(() => {
  vi.useFakeTimers()
  isTurnToSpeak.value = false
  setActivePinia(createPinia())
  const game = useGame()
  game.setGameStatus(8000)
  game.setStart(true)
  game.setGameChatPlayerList([{ talk_type: 2, receiver_id: 7, unread_num: 0 }] as never)
  game.setLocalChatDataSon({ key: 7, data: [] })
  ;({ page, unmount } = mountPanel(AutoStorytellerRoom))
})
afterEach(() => {
  unmount()
  vi.useRealTimers()
})

const rest = () => vi.advanceTimersByTimeAsync(600)
/**
 * Finds a button by its text or its aria-label, and throws if there is none. `click()` alone
 * doesn't move the focus, so the button is focused first.
 */
const open = async (name = '私聊') => {
  const button = [...page.querySelectorAll('button')].find((it) =>
    [it.textContent, it.getAttribute('aria-label')].join().includes(name),
  )!
  button.focus()
  button.click()
  await rest()
}

it("closes the private chat when the player's turn to speak begins, and keeps the draft", async () => {
  const field = () => page.querySelector<HTMLInputElement>('.game-chat input')

  await open()
  field()!.focus()
  field()!.value = '今晚毒谁'
  field()!.dispatchEvent(new Event('input'))
  isTurnToSpeak.value = true
  // Only half of `rest`: the chat must already be gone while the tap lock still holds.
  await vi.advanceTimersByTimeAsync(300)
  expect(field()).toBeNull()
  // Taps and keys meant for the closed chat must not hit anything in the room.
  expect(page.querySelector('.story-room')!.matches('.tap-locked')).toBe(true)
  expect(document.activeElement).toBe(document.body)
  await rest()
  expect(page.querySelector('.tap-locked')).toBeNull()

  await open()
  expect(field()!.value).toBe('今晚毒谁')
  // The end of a turn must not close a chat that was opened during it.
  isTurnToSpeak.value = false
  await rest()
  expect(field()).not.toBeNull()

  // An input on a page above the room keeps its focus.
  const elsewhere = document.body.appendChild(document.createElement('input'))
  elsewhere.focus()
  isTurnToSpeak.value = true
  await rest()
  expect(field()).toBeNull()
  expect(document.activeElement).toBe(elsewhere)
  elsewhere.remove()
})

it.each([
  ['the guide', ['攻略'], '.strategy'],
  ['the rules of the wheel', ['大转盘', '玩法'], '.sheet'],
])(
  'closes %s when the player has to speak or choose targets, and locks taps only if it was open',
  async (_, way, panel) => {
    const isThere = () => !!page.querySelector(panel)
    const takesTaps = () => !page.querySelector('.tap-locked')
    const openIt = async () => {
      for (const name of way) await open(name)
      expect(isThere()).toBe(true)
    }
    // With nothing open, the beginning of a turn must not lock taps.
    isTurnToSpeak.value = true
    await nextTick()
    expect(takesTaps()).toBe(true)
    isTurnToSpeak.value = false

    await openIt()
    isTurnToSpeak.value = true
    await nextTick()
    expect(takesTaps()).toBe(false)
    await rest()
    expect(isThere()).toBe(false)

    // `isTurnToSpeak` is still true and doesn't change here, so only the skill selection can close
    // the panel this time.
    await openIt()
    useGame().setSkillSelection(true)
    await rest()
    expect(isThere()).toBe(false)
  },
)

it('screen readers announce the speaker, but not every second of the countdown', async () => {
  const game = useGame()
  game.setTipB('顺序发言：3号玩家发言')
  game.setVoteCountDownTime(30)
  await nextTick()
  const board = page.querySelector('.story-board')!
  expect(board.textContent).toContain('30')
  // An exact match: if the countdown were inside the status region, the text would also contain
  // 30.
  expect(board.querySelector('[role="status"]')?.textContent).toBe('顺序发言：3号玩家发言')
})
