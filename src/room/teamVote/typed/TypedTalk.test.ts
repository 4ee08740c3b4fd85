/*
 * Drives the typed message field through its page and replaces the API calls with spies, so that
 * each test decides when a request is answered and how. The tests cover the path of a message from
 * the field to the server and, if it is lost, back to the field, checked against the log in the
 * store. They also cover text that is still being composed and the button that ends a speech. A
 * fresh store for each test keeps logs and seats apart.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import { $API } from '@/api'
import { followComposing } from '@/kit/frame/composing'
import type { ApiReply, SeatUser } from '@/records'
import { TeamVotePhase as Phase } from '@/records'
import { mountPanel } from '@/room/testPanel'
import { useGame } from '@/store'
import TypedTalk from './TypedTalk.vue'

const reply = (errno: number) => ({ error: { errno, errmsg: '', usermsg: '' } }) as ApiReply
/**
 * Waits for one round of timers, so that replies which themselves wait with `settle` have been
 * given before the caller goes on.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve))

const mount = () => {
  const { page, panel } = mountPanel(TypedTalk)
  return { page, talk: panel as { write(): unknown } }
}

const write = async (page: HTMLElement, text: string) => {
  const input = page.querySelector('input')!
  input.value = text
  input.dispatchEvent(new Event('input'))
  page.querySelector('form')!.dispatchEvent(new Event('submit'))
  await nextTick()
  return input
}

beforeEach(() => setActivePinia(createPinia()))
afterEach(() => void vi.useRealTimers())

it.each([
  ['accepted', 200, ''],
  ['refused', 500, ''],
  ['not processed', 503, '我同意'],
  ['lost', 0, '我同意'],
])('a message that is %s is sent once; code %i leaves "%s" in the field', async (_, code, left) => {
  const post = vi.spyOn($API.gameD, 'spublic').mockImplementation(async () => {
    await settle()
    if (!code) throw new Error('lost')
    return reply(code)
  })
  // The spy may be shared with earlier cases and keep their calls: count from zero.
  post.mockClear()
  const { page, talk } = mount()
  await talk.write()
  const input = await write(page, '我同意')
  expect(input.value).toBe('')
  // The field is empty by now, so this second submit must send nothing.
  page.querySelector('form')!.dispatchEvent(new Event('submit'))
  await settle()
  await settle()
  expect(post).toHaveBeenCalledOnce()
  expect(input.value).toBe(left)
})

it('messages can be sent without waiting, and only those missing in the log return to the field', async () => {
  const game = useGame()
  const self = { userBase: { nickName: '小明' }, userGame: { seqId: 2 } }
  game.setGameSelf(self as SeatUser)
  const post = vi.spyOn($API.gameD, 'spublic').mockImplementation(async () => {
    await settle()
    throw new Error('lost')
  })
  post.mockClear()
  const { page, talk } = mount()
  await talk.write()
  const tell = (...contents: string[]) =>
    game.setProcessBList(
      contents.map((content, index) => ({
        ...{ mId: index + 1, mType: 11, content, publicSeqId: 2 },
        // The first message is from a player who had this seat before.
        publicName: index ? '小明' : '小红',
      })),
    )
  const input = await write(page, '一')
  await write(page, '二')
  await write(page, '三')
  expect(post).toHaveBeenCalledTimes(3)
  // The log holds 一 from the seat's former player and 二 from this one, so only 二 has arrived.
  tell('一', '二')
  await settle()
  await settle()
  expect(input.value).toBe('一')
  // Now the player's own 一 is in the log too: it leaves the field and makes room for 三.
  tell('一', '二', '一')
  await settle()
  expect(input.value).toBe('三')
})

it('iPhones delete uncommitted text from the field when it is sent', async () => {
  vi.spyOn(navigator, 'vendor', 'get').mockReturnValue('Apple Computer, Inc.')
  followComposing()
  document.execCommand = vi.fn()
  vi.spyOn($API.gameD, 'spublic').mockResolvedValue(reply(200))
  const { page, talk } = mount()
  await talk.write()
  // No `compositionend` follows, so the text is still uncommitted when it is sent.
  page.querySelector('input')!.dispatchEvent(new Event('compositionupdate', { bubbles: true }))
  await write(page, 'hhhh')
  expect(document.execCommand).toHaveBeenCalledExactlyOnceWith('delete')
})

it('the end of a speech is sent once, and again only if the request was lost', async () => {
  vi.useFakeTimers()
  const game = useGame()
  game.setStart(true)
  game.setGameStatus(Phase.speeches)
  game.setGameSelf({ userBase: {}, userGame: { overSpeech: 0 } } as SeatUser)
  const end = vi.spyOn($API.gameD, 'Overspeech').mockRejectedValueOnce(new Error())
  end.mockResolvedValue(reply(200))
  const { page } = mount()
  const tap = async () => {
    page.querySelector<HTMLElement>('.end-speeches')!.click()
    await vi.advanceTimersByTimeAsync(500)
  }
  // The first tap fails, the second is accepted and the third sends nothing: two requests.
  await tap()
  await tap()
  await tap()
  expect(end).toHaveBeenCalledTimes(2)
})
