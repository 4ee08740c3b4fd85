/*
 * Tests the prompts that can come between a player and a room: on which page they appear, when
 * they go away, and what is sent to the server after the answer. The real app frame is mounted
 * with a few small pages. Two of them put the result of `useRoomEntry` into `entries`, through
 * which a test enters rooms as a page would. Requests are replaced by spies, and the stored
 * real-name status decides whether the entry check has to ask the server.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { type App, createApp, h, ref } from 'vue'
import { $API } from '@/api'
import {
  AppFrame,
  navigateBack,
  navigateTo,
  reLaunch,
  registerPages,
  storage,
  switchTab,
} from '@/kit'
import { pressBack, setForeground } from '@/kit/pages'
import type { ApiReply, RoomReply, SyncStatus } from '@/records'
import { useRoomEntry } from '@/room/entry/useRoomEntry'
import { useDialogue, useGame } from '@/store'
import EntryPrompts from './EntryPrompts.vue'

/**
 * Stands for any other pop-up of a page. It is a ref, so that a waiting prompt notices when it
 * closes.
 */
const hasOtherPopUp = ref(false)
/**
 * Filled by path when a page is set up, so a page that was not yet opened has no entry.
 */
const entries: Record<string, ReturnType<typeof useRoomEntry>> = {}
const withRoomEntry = (path: string) => ({
  path,
  load: async () => ({
    default: () =>
      h({
        // Calls the composable during `setup`, where it can attach to the component, and then
        // returns a render function that draws nothing.
        setup: () => (
          (entries[path] = useRoomEntry('chat', { hasOtherPopUp: () => hasOtherPopUp.value })),
          () => null
        ),
      }),
  }),
})
const plain = (path: string) => ({ path, load: async () => ({ default: () => null }) })
const tab = (path: string) => ({ path, text: '', icon: '', selectedIcon: '' })
registerPages(
  [
    withRoomEntry('home'),
    withRoomEntry('leisure'),
    plain('minors'),
    plain('pages/affair/game/game'),
  ],
  [tab('home'), tab('leisure')],
)

const error = (errno: number) => ({ errno, errmsg: '游戏进行中', usermsg: '' })
const room = { gId: 31, zId: 8264, zType: 0, gameType: 1 }
/**
 * Has no default reply, unlike the two spies below: a test that gets as far as the real-name
 * request must provide one.
 */
const sync = vi.spyOn($API.game, 'checkStartGame')
const submit = vi.spyOn($API.game, 'submitAction')
const search = vi.spyOn($API.game, 'roomAction')
const found = {
  error: error(200),
  zroom: { ...room, isFull: 0, isStarted: 0 },
} as ApiReply<RoomReply>
/**
 * With status 1 the player may go on; 0 leads to the real-name prompt.
 */
const status = (realNameStatus: number) =>
  ({ error: error(200), realNameStatus }) as ApiReply<SyncStatus>

/** Returns the prompts that the player sees. */
const shownPrompts = () =>
  [...document.querySelectorAll<HTMLElement>('#frame [role=dialog]')]
    .filter(({ style }) => style.display !== 'none')
    .map(({ textContent }) => /实名认证|退出当前|青少年/.exec(textContent)?.[0])
/**
 * Compares the whole list, so a call without arguments waits until no prompt is visible.
 */
const expectShownPrompts = (...questions: string[]) =>
  vi.waitFor(() => expect(shownPrompts()).toEqual(questions))
const tap = (text: string) =>
  [...document.querySelectorAll('button')].find((button) => button.textContent === text)!.click()

let app: App
beforeEach(async () => {
  vi.clearAllMocks()
  document.body.innerHTML = '<div id="frame"></div>'
  const pinia = createPinia()
  setActivePinia(pinia)
  storage.clear()
  hasOtherPopUp.value = false
  submit.mockResolvedValue({ error: error(200) })
  search.mockResolvedValue(found)
  app = createApp(() => h(AppFrame, () => h(EntryPrompts))).use(pinia)
  app.mount('#frame')
  await reLaunch('/home')
  // Pages load asynchronously, so the home page's entry may not exist yet when `reLaunch`
  // resolves.
  await vi.waitFor(() => expect(entries.home).toBeTruthy())
})

afterEach(() => app.unmount())

test('a late prompt shows only on its own page, and keeps the typed name until the player signs out', async () => {
  let sendReply: (reply: ApiReply<SyncStatus>) => void = () => {}
  sync.mockReturnValue(new Promise((resolve) => (sendReply = resolve)))
  // Must not be awaited yet: the entry waits for the reply, which is only sent after the change of
  // page.
  const entering = entries.home.enter((rooms) => rooms.joinRoom(room))
  await switchTab('/leisure')
  sendReply(status(0))
  await entering
  await expectShownPrompts()
  await switchTab('/home')
  await expectShownPrompts('实名认证')
  const name = () => document.querySelector('input')
  name()!.value = '小明'
  name()!.dispatchEvent(new Event('input'))
  await navigateTo('/minors')
  await expectShownPrompts()
  await navigateBack()
  await expectShownPrompts('实名认证')
  expect(name()!.value).toBe('小明')
  // Signing out must remove the form and not just hide it, or the typed name would be left for the
  // next player.
  useDialogue().forget()
  await expectShownPrompts()
  expect(name()).toBeNull()
})

test.each(['entry check', 'room search'])(
  "a player who leaves the page during the %s doesn't enter the room",
  async (step) => {
    let sendReply = () => {}
    // Returns a promise that stays pending until the test calls `sendReply`.
    const late = <T>(reply: T) => new Promise<T>((resolve) => (sendReply = () => resolve(reply)))
    if (step === 'entry check') sync.mockReturnValue(late(status(1)))
    else {
      // With a stored status the entry check needs no request, so the player leaves during the
      // search instead.
      storage.set('realNameStatus', 1)
      search.mockReturnValue(late(found))
    }
    const entering = entries.home.enter((rooms) => rooms.searchRoom(8264))
    await switchTab('/leisure')
    sendReply()
    await entering
    expect(submit).not.toHaveBeenCalled()
  },
)

test('the end of play time shows only on pages with a room entry, after other pop-ups of the page', async () => {
  await navigateTo('/minors')
  useDialogue().setChenmiShow(true)
  await expectShownPrompts()
  // Set before going back, so that the page returns with its pop-up already open and the prompt
  // has to wait.
  hasOtherPopUp.value = true
  await navigateBack()
  await expectShownPrompts()
  hasOtherPopUp.value = false
  await expectShownPrompts('青少年')
})

// The old room must be left before the new one is joined. If the server refuses that, as with code
// 451, no 'join' may follow; without consent nothing is sent at all.
test.each([
  ['确定', 200, ['spectateout', 'join']],
  ['确定', 451, ['spectateout']],
  ['取消', 200, []],
  ['back key', 200, []],
])(
  'with another room minimised, after %s and reply code %i the app sends %j',
  async (choice, errno, moves) => {
    storage.set('realNameStatus', 1)
    const game = useGame()
    game.setHangingRoom({ gId: 7, zId: 12 })
    game.setMyInitLevitatedSphere({ hide: vi.fn() })
    // The player only watches in the minimised room, hence 'spectateout' as the action that leaves
    // it.
    game.setBolSpectator(true)
    await entries.home.enter((rooms) => rooms.joinRoom(room))
    await expectShownPrompts('退出当前')
    // Remove the stored real-name status: if the entry checks ran again, they would request it.
    storage.remove('realNameStatus')
    // Applies to the first action only, which is the leaving; a 'join' after it gets the default
    // reply 200.
    submit.mockResolvedValueOnce({ error: error(errno) })
    // True means that the key press was used up, here by closing the prompt.
    if (choice === 'back key') expect(pressBack('backbutton')).toBe(true)
    else tap(choice)
    await expectShownPrompts()
    await vi.waitFor(() =>
      expect(submit.mock.calls.map(([{ actionType }]) => actionType)).toEqual(moves),
    )
    expect(sync).not.toHaveBeenCalled()
  },
)

test('in teen mode, a player who came too early can play after returning in the permitted hour', async () => {
  storage.set('realNameStatus', 1)
  storage.set('youngStatus', 1)
  // Changes the time while the app is in the background, so that the check on return sees the new
  // time. Only `Date` is faked, so the real timers behind `vi.waitFor` keep running.
  const returnAt = async (time: string) => {
    await setForeground(false)
    vi.setSystemTime(time)
    await setForeground(true)
  }
  // A Friday, on which teenagers may play from 20:00 to 21:00.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-01-02T19:58') })
  // 19:58 is two minutes too early, so the prompt appears. It must still be there at 19:59, and go
  // at 20:01.
  await entries.home.enter((rooms) => rooms.joinRoom(room))
  await expectShownPrompts('青少年')
  await returnAt('2026-01-02T19:59')
  await expectShownPrompts('青少年')
  await returnAt('2026-01-02T20:01')
  await expectShownPrompts()

  // The server says that the player's time for today is used up.
  useDialogue().setYoung(false)
  useDialogue().setChenmiShow(true)
  // This is within the permitted hour, but the prompt stays because the time is used up. On the
  // next day that no longer counts.
  await returnAt('2026-01-02T20:30')
  await expectShownPrompts('青少年')
  await returnAt('2026-01-03T20:30')
  await expectShownPrompts()
  vi.useRealTimers()
})
